import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function PlanRoute() {
  return <ComingSoonScreen title="План" icon="dumbbell" text="Здесь будет неделя питания и тренировок." />;
}
