import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function CoachingFundRoute() {
  return (
    <ComingSoonScreen
      title="Паевой фонд"
      icon="database-outline"
      text="Здесь будет ваш паевой счёт и заявления на возврат."
      back="/(tabs)"
    />
  );
}
