import { useIsFocused, useLocalSearchParams } from 'expo-router';
import { useDeferredValue } from 'react';
import { loadPlanScreens } from '@/plan/loadPlanScreens';
import { useLoadedLater } from '@/shell/useLoadedLater';
import { Screen } from '@/ui/Screen';

export default function PlanRoute() {
  const link = useLocalSearchParams();
  const screens = useLoadedLater(loadPlanScreens);
  // Beneath a screen that was opened from another tab, the week lets that one be drawn first.
  const isDue = useDeferredValue(true, useIsFocused());
  return screens && isDue ? <screens.PlanTab link={link} /> : <Screen />;
}
