import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function CoachingRoute() {
  return (
    <ComingSoonScreen
      title="Тренерская"
      icon="dumbbell"
      text="Здесь будет работа с тренером и подопечными."
      back="/(tabs)"
    />
  );
}
