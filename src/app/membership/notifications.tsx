import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function MembershipNotificationsRoute() {
  return (
    <ComingSoonScreen
      title="Уведомления"
      icon="bell-outline"
      text="Здесь будут все сообщения кооператива."
      back="/(tabs)"
    />
  );
}
