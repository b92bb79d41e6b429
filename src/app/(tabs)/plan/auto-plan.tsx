import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function AutoPlanRoute() {
  return (
    <ComingSoonScreen
      title="AI план"
      icon="creation-outline"
      text="Здесь можно будет изменить состав и порции приёма пищи."
      back="/plan"
    />
  );
}
