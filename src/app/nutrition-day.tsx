import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function NutritionDayRoute() {
  return (
    <ComingSoonScreen
      title="Питание за день"
      icon="chart-donut"
      text="Здесь будет подробный разбор съеденного за день."
      back="/(tabs)"
    />
  );
}
