import { useState, useSyncExternalStore } from 'react';
import { getPlanStoreState, hydratePlanStore, subscribePlanStore } from '@/lib/planStore/planStore';
import { useOnFocus } from '@/ui/useOnFocus';
import { type DayRoute, findPlanDay } from './activityDay';

/** Follows the held plan for as long as it has the day: when the week turns in mid-workout, the last one stays. */
export function useDayPlan(route: DayRoute) {
  const { userId } = route;
  const { plan, hydrated } = useSyncExternalStore(
    (onChange) => subscribePlanStore({ userId }, onChange),
    () => getPlanStoreState({ userId }),
  );
  useOnFocus(() => hydratePlanStore({ userId }));

  const [followed, setFollowed] = useState(plan);
  if (plan !== followed && findPlanDay(route, plan)) setFollowed(plan);
  return { plan: followed, loading: userId !== '' && !hydrated };
}
