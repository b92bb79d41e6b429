import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function SupplyRoute() {
  return (
    <ComingSoonScreen
      title="Снабжение"
      icon="cube-outline"
      text="Здесь будут программы кооператива и заказ с доставкой в пункт выдачи."
    />
  );
}
