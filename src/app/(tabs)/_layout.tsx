import { loadEditor } from '@/autoPlan/loadEditor';
import { loadPlanScreens } from '@/plan/loadPlanScreens';
import { TabLayout } from '@/shell/tabs/TabLayout';
import { useLoadedAhead } from '@/shell/useLoadedLater';

export default function TabsRoute() {
  // Most members go on to one of the two, and should not wait for its code then.
  useLoadedAhead(loadPlanScreens);
  useLoadedAhead(loadEditor);
  return <TabLayout />;
}
