import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function StrengthAssessmentRoute() {
  return (
    <ComingSoonScreen
      title="Проверка уровня"
      icon="weight-lifter"
      text="Здесь можно будет проверить свой силовой уровень."
      back="/(tabs)"
    />
  );
}
