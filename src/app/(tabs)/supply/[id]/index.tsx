import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function SupplyProgrammeRoute() {
  return (
    <ComingSoonScreen
      title="Программа снабжения"
      icon="cube-outline"
      text="Здесь будут позиции программы и условия участия."
      back="/supply"
    />
  );
}
