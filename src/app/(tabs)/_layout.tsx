import { loadEditor } from '@/autoPlan/loadEditor';
import { loadNutritionDay } from '@/meals/loadNutritionDay';
import { loadPlanTab } from '@/plan/loadPlanTab';
import { loadProgressScreen } from '@/progress/loadProgressScreen';
import { TabLayout } from '@/shell/tabs/TabLayout';
import { useLoadedAhead } from '@/shell/useLoadedLater';
import { loadSupplyScreen } from '@/supply/loadSupplyScreen';

export { ScreenError as ErrorBoundary } from '@/shell/ErrorScreens';

export default function TabsRoute() {
  // Most members go on to one of these, and should not wait for its code then.
  useLoadedAhead(loadPlanTab);
  useLoadedAhead(loadEditor);
  useLoadedAhead(loadNutritionDay);
  useLoadedAhead(loadSupplyScreen);
  useLoadedAhead(loadProgressScreen);
  return <TabLayout />;
}
