import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function SupportRoute() {
  return (
    <ComingSoonScreen
      title="Поддержка"
      icon="lifebuoy"
      text="Здесь можно будет задать вопрос кооперативу."
      back="/(tabs)"
    />
  );
}
