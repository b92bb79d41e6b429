import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function DayReviewRoute() {
  return (
    <ComingSoonScreen
      title="Разбор дня"
      icon="weather-night"
      text="Здесь можно будет вечером подвести итоги дня."
      back="/(tabs)"
    />
  );
}
