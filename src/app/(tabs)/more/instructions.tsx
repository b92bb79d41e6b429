import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function InstructionsRoute() {
  return (
    <ComingSoonScreen
      title="Инструкции"
      icon="book-open-variant-outline"
      text="Здесь будут ответы на вопросы о том, как работает система."
      back="/(tabs)"
    />
  );
}
