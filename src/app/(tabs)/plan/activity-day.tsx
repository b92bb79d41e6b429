import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function ActivityDayRoute() {
  return (
    <ComingSoonScreen
      title="Тренировка"
      icon="dumbbell"
      text="Здесь можно будет отмечать подходы и следить за отдыхом."
      back="/plan"
    />
  );
}
