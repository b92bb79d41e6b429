import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function SupplyConfirmRoute() {
  return (
    <ComingSoonScreen
      title="Подтверждение участия"
      icon="clipboard-text-outline"
      text="Здесь можно будет проверить участие и оплатить его."
      back="/supply"
    />
  );
}
