import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function MealDetailRoute() {
  return (
    <ComingSoonScreen
      title="Приём пищи"
      icon="silverware-fork-knife"
      text="Здесь будет подробный состав приёма пищи."
      back="/plan"
    />
  );
}
