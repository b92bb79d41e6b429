import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function CoachedRationRoute() {
  return (
    <ComingSoonScreen
      title="Рацион"
      icon="silverware-fork-knife"
      text="Здесь будет дневник питания с целями от тренера."
      back="/(tabs)"
    />
  );
}
