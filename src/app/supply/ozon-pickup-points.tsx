import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function OzonPickupPointsRoute() {
  return (
    <ComingSoonScreen
      title="Пункты выдачи Ozon"
      icon="map-search-outline"
      text="Здесь можно будет выбрать пункт выдачи Ozon."
      back="/supply"
    />
  );
}
