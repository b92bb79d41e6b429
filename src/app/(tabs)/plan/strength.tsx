import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function StrengthRoute() {
  return (
    <ComingSoonScreen
      title="Силовая цель"
      icon="weight-lifter"
      text="Здесь будут силовая цель и журнал результатов."
      back="/plan"
    />
  );
}
