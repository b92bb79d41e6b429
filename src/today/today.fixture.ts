import { planMealItems } from '@/lib/autoPlan/mealItems';
import { restartApp } from '@testing/restartApp';
import { todayActualNutritionTotals } from '@/lib/nutrition/foodTotals';
import { displayPlanDayNumber, todayDayOf, todayYmdOf } from '@/lib/plan/todayDay';
import { todayNutritionSummary } from './todayNutrition';
import type { TodayState } from './todayState';

/** A Wednesday, the third day of the local service's third week. */
export const NOON = new Date('2026-03-11T12:00:00+01:00');
export const TODAY = '2026-03-11';

/** Long enough for a failed read to be tried again. */
export const settle = () => jest.advanceTimersByTimeAsync(1000);

/** What the member would read off the screen. */
export function glanceAt(state: TodayState) {
  const day = todayDayOf(state.plan);
  const { meals, focusMeal, focusTitle } = todayNutritionSummary(day, state.localHour);
  return {
    isSpinning: state.loading && !state.plan,
    error: state.loadError,
    ymd: todayYmdOf(state.plan, state.localToday),
    dayNumber: displayPlanDayNumber(state.plan, day),
    familyNote: state.plan?.family_nutrition_error,
    mealCount: meals.length,
    meal: focusTitle,
    grams: planMealItems(focusMeal).map((item) => item.grams),
    eatenKcal: todayActualNutritionTotals(state.log).kcal,
    waterMl: state.waterMl,
  };
}

/** Starts the app afresh on the same phone. `frames` collects every state that the screen is given. */
export async function startToday() {
  restartApp();
  const loader = await import('./loadToday');
  const { getTodayState, subscribeTodayState } = await import('./todayState');
  const frames: TodayState[] = [];
  subscribeTodayState(() => frames.push(getTodayState()));

  const finished = async (load: Promise<void>) => void (await Promise.all([load, settle()]));
  return {
    ...loader,
    ...(await import('./todayWater')),
    frames,
    state: getTodayState,
    glance: () => glanceAt(getTodayState()),
    focus: () => finished(loader.loadToday()),
    pull: () => finished(loader.loadToday({ forcePlanFresh: true })),
    resume: () => finished(loader.resumeToday()),
  };
}
