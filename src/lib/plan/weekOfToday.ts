/** Which week today is in: the plan's, or the next one. */
import { localToday } from '../localDay';
import type { PlanPayload } from '../planStore/planPayload';
import { readRecord, readWholeNumber } from '../read';
import { familyWeekDays, type PlanDay, planDayYmd } from './planDay';

export function hasDayForToday(plan: unknown): boolean {
  return familyWeekDays(plan).some(isToday);
}

const isToday = (day: PlanDay) => planDayYmd(day) === localToday();

/**
 * The index of the week that today is in, when the service has answered with the one before or after it: its own
 * midnight comes hours earlier or later than the phone's. Null when the answer is of the right week.
 */
export function otherWeekOfToday(plan: unknown): number | null {
  const days = familyWeekDays(plan).map(planDayYmd);
  const weekIndex = readWholeNumber(readRecord(plan).week_index);
  if (weekIndex === null || days.length === 0 || days.includes('') || hasDayForToday(plan)) return null;
  const index = days.every((day) => day < localToday()) ? weekIndex + 1 : weekIndex - 1;
  return index < 0 ? null : index;
}

/**
 * On the first morning of a week, a plan of the week before goes on with the next week that was loaded into it. What
 * the service had said of the old week alone is left out.
 */
export function withNextWeekBegun(plan: PlanPayload): PlanPayload {
  const { week_plan, week_index, week_start_ymd } = readRecord(plan.next_week_plan);
  if (hasDayForToday(plan) || !hasDayForToday({ week_plan })) return plan;
  return {
    ...plan,
    week_plan,
    week_index,
    week_start_ymd,
    week_key: week_start_ymd,
    next_week_plan: null,
    week_transition: null,
    training_state: null,
    daily_checkin_context: null,
    remaining_day_plan_shadow: null,
  };
}
