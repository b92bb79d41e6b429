import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function BenefitsRoute() {
  return (
    <ComingSoonScreen
      title="Бонусы и льготы"
      icon="gift-outline"
      text="Здесь будут ваш баланс, уровень и приглашения."
      back="/(tabs)"
    />
  );
}
