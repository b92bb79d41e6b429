import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function ProgressRoute() {
  return (
    <ComingSoonScreen
      title="Прогресс"
      icon="chart-box-outline"
      text="Здесь будут вес, замеры и сила — неделя за неделей."
    />
  );
}
