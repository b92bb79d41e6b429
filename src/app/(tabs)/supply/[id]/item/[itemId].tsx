import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function SupplyItemRoute() {
  return (
    <ComingSoonScreen
      title="Позиция снабжения"
      icon="cube-outline"
      text="Здесь можно будет выбрать объём и вкус и оформить участие."
      back="/supply"
    />
  );
}
