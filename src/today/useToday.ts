/*
 * Joins the shared day state to the screen's life and adds the values derived from it. Gaining
 * focus loads the day, losing it calls leaveToday, and a return to the foreground resumes it.
 * Results come back through the store, not from the loading calls, so each change redraws the
 * screen.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { resolveNutritionTargets } from '@/lib/nutrition/targets';
import { displayPlanDayNumber, todayDayOf, todayYmdOf } from '@/lib/plan/todayDay';
import { useOnForeground } from '@/ui/useOnForeground';
import { leaveToday, loadToday, resumeToday } from './loadToday';
import type { ShownDay } from './shownDay';
import { todayNutritionSummary } from './todayNutrition';
import { getTodayState, subscribeTodayState, type TodayState } from './todayState';

export type Today = TodayState & ShownDay & { refresh: () => Promise<void> };

/** For the one screen that draws the day: it also loads it. */
export function useToday({ eveningPreview = false } = {}): Today {
  // The snapshot must stay the same object until something changes; comingTodayState builds a new
  // one on every call and would not do here.
  const state = useSyncExternalStore(subscribeTodayState, getTodayState);
  const { plan, profile, localToday, localHour } = state;

  useFocusEffect(
    useCallback(() => {
      // The callback has to be memoized, or the focus effect would run again on every render.
      void loadToday({ eveningPreview });
      return leaveToday;
    }, [eveningPreview]),
  );
  useOnForeground(() => resumeToday({ eveningPreview }));
  const refresh = useCallback(() => loadToday({ forcePlanFresh: true, eveningPreview }), [eveningPreview]);

  // Memoized because the nutrition summary below depends on this object.
  const todayDay = useMemo(() => todayDayOf(plan), [plan]);
  const ymd = todayYmdOf(plan, localToday);
  return {
    ...state,
    todayDay,
    ymd,
    planDayNumber: displayPlanDayNumber(plan, todayDay),
    nutritionSummary: useMemo(() => todayNutritionSummary(todayDay, localHour), [todayDay, localHour]),
    macroTargets: useTodayTargets(profile, plan, ymd),
    refresh,
  };
}

function useTodayTargets(profile: unknown, plan: unknown, ymd: string) {
  return useMemo(() => resolveNutritionTargets(profile ?? {}, plan, undefined, ymd), [profile, plan, ymd]);
}
