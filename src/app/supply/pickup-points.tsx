import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function FivepostPickupPointsRoute() {
  return (
    <ComingSoonScreen
      title="Пункты выдачи 5Post"
      icon="map-search-outline"
      text="Здесь можно будет выбрать пункт выдачи 5Post."
      back="/supply"
    />
  );
}
