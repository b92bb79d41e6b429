import { familyNutritionPendingWeek } from '@/lib/family/familyPendingPlan';
import { isConservativeNextWeekPlan } from '@/lib/plan/nextWeekPlan';
import { readLenientNumber, readRecord } from '@/lib/read';
import { normalizeWeekMealOrder } from '../mealOrder';
import type { DayRow } from '../state/planTabState';

/** The days of the member's own next week. While they may turn out to eat with a family, the days have no meals. */
export function nextWeekRowsOf(nextWeek: unknown, planWeekIndex: unknown, mayBeInFamily: boolean): DayRow[] {
  const { week_plan, week_index } = readRecord(nextWeek);
  const rows = normalizeWeekMealOrder(week_plan).map((day, position) => ({
    ...day,
    day_index: readLenientNumber(day.day_index ?? position) ?? 0,
    week_index: readLenientNumber(week_index ?? Number(planWeekIndex) + 1) ?? 0,
    scheduled_next_week: true,
    conservative_strategy_preview: isConservativeNextWeekPlan(nextWeek),
  }));
  return mayBeInFamily ? familyNutritionPendingWeek(rows, { reason: 'family_state_pending' }) : rows;
}
