/** Which day of a plan is today. */
import { localDayAt, type LocalDay } from '../localDay';
import type { PlanPayload } from '../planStore/planPayload';
import { readLenientNumber } from '../read';
import { firstCalendarDay, type PlanDay, planDayIndex, planDayYmd, todayGetWeek } from './planDay';

export function todayDayOf(plan: PlanPayload | null): PlanDay | null {
  const days = todayGetWeek(plan);
  const { server_today_ymd: ymd, plan_today_day_index: index } = plan ?? {};
  return (
    days.find((day) => ymd && day.ymd === ymd) ??
    (typeof index === 'number' ? days[index] : undefined) ??
    days[0] ??
    null
  );
}

/** The date on screen; the food log and the water are those of this day. */
export function todayYmdOf(plan: PlanPayload | null, localToday: LocalDay): string {
  return firstCalendarDay(todayDayOf(plan)?.ymd, plan?.server_today_ymd, localToday);
}

/** Counted from 0 over the whole plan. */
export function displayPlanDayNumber(plan: PlanPayload | null, day: PlanDay | null): number | null {
  const dayIndex = [day?.day_index, plan?.plan_today_day_index].find((index) => typeof index === 'number');
  if (dayIndex === undefined || !Number.isFinite(dayIndex)) return null;
  return (readLenientNumber(plan?.week_index ?? plan?.weekIndex) ?? 0) * 7 + dayIndex;
}

/**
 * A plan names as today the day on which it was answered. The service's word holds for the rest of that day,
 * whatever the phone's calendar says; after midnight the plan is moved on to the phone's date, without what it
 * said of the old day alone. Null when its week is over.
 */
export function planAsOf(plan: PlanPayload, answeredAtMs: number, localToday: LocalDay): PlanPayload | null {
  if (localDayAt(answeredAtMs) >= localToday || todayYmdOf(plan, localToday) >= localToday) return plan;

  const days = todayGetWeek(plan);
  const position = days.findIndex((day) => planDayYmd(day) === localToday);
  if (position < 0) return null;
  return {
    ...plan,
    server_today_ymd: localToday,
    plan_today_day_index: planDayIndex(days[position]) ?? position,
    daily_checkin_context: null,
    remaining_day_plan_shadow: null,
  };
}
