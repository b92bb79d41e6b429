import { useIsFocused, useLocalSearchParams } from 'expo-router';
import { useDeferredValue } from 'react';
import { loadFoodLibrary } from '@/kitchen/loadFoodLibrary';
import { loadPlanTab } from '@/plan/loadPlanTab';
import { lazyScreen } from '@/shell/lazyScreen';
import { loadShoppingWeek } from '@/shopping/loadShoppingWeek';
import { loadActivityDay } from '@/training/loadActivityDay';
import { Screen } from '@/ui/Screen';
import { useLoadedAhead } from '@/ui/useLoadedLater';

const PlanTab = lazyScreen(loadPlanTab, 'PlanTab');
const likelyScreens = () => [loadFoodLibrary, loadShoppingWeek, loadActivityDay];

export default function PlanRoute() {
  const link = useLocalSearchParams();
  useLoadedAhead(likelyScreens);
  // Beneath a screen that was opened from another tab, the week lets that one be drawn first.
  const isDue = useDeferredValue(true, useIsFocused());
  return isDue ? <PlanTab link={link} /> : <Screen />;
}
