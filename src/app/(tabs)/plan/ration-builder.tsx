import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function RationBuilderRoute() {
  return (
    <ComingSoonScreen
      title="Конструктор рациона"
      icon="silverware-fork-knife"
      text="Здесь можно будет собрать рацион дня вручную."
      back="/plan"
    />
  );
}
