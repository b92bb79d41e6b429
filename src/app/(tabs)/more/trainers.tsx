import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function TrainerDirectoryRoute() {
  return (
    <ComingSoonScreen
      title="Рейтинг тренеров"
      icon="star-circle-outline"
      text="Здесь можно будет выбрать тренера по отзывам и результатам."
      back="/(tabs)"
    />
  );
}
