import { loadEditor } from '@/autoPlan/loadEditor';
import { loadNutritionDay } from '@/meals/loadNutritionDay';
import { loadPlanTab } from '@/plan/loadPlanTab';
import { loadProgressScreen } from '@/progress/loadProgressScreen';
import { TabLayout } from '@/shell/tabs/TabLayout';
import { loadStrengthPlan } from '@/strength/loadStrengthPlan';
import { loadSupplyScreen } from '@/supply/loadSupplyScreen';
import { useLoadedAhead } from '@/ui/useLoadedLater';

export { ScreenError as ErrorBoundary } from '@/shell/ErrorScreens';

/** Most members go on to one of these, and should not wait for its code then. */
const likelyScreens = () => [
  loadPlanTab,
  loadEditor,
  loadNutritionDay,
  loadStrengthPlan,
  loadSupplyScreen,
  loadProgressScreen,
];

export default function TabsRoute() {
  useLoadedAhead(likelyScreens);
  return <TabLayout />;
}
