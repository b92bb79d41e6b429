import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function StrengthSetupRoute() {
  return (
    <ComingSoonScreen
      title="Силовая цель"
      icon="weight-lifter"
      text="Здесь можно будет выбрать упражнение и поставить цель."
      back="/(tabs)"
    />
  );
}
