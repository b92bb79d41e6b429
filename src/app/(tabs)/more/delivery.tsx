import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function DeliveryRoute() {
  return (
    <ComingSoonScreen
      title="Доставки"
      icon="truck-delivery-outline"
      text="Здесь будут ваши отправления, их треки и статусы."
      back="/(tabs)"
    />
  );
}
