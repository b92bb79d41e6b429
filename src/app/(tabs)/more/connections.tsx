import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function ConnectionsRoute() {
  return (
    <ComingSoonScreen
      title="Мои подключения"
      icon="connection"
      text="Здесь будут ваши модули, история участия и документы."
      back="/(tabs)"
    />
  );
}
