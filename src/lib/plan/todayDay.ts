import { type LocalDay, localToday } from '../localDay';
import type { PlanPayload } from '../planStore/planPayload';
import { type JsonRecord, readLenientNumber, readRecord } from '../read';
import { firstYmd, type PlanDay, planDayYmd, todayGetWeek } from './planDay';

/** The plan's day for today; for a plan that is still to begin, its first. Null when its week is over. */
export function todayDayOf(plan: PlanPayload | null, today: LocalDay): PlanDay | null {
  return todayGetWeek(plan).find((day) => planDayYmd(day) >= today) ?? null;
}

/** Counted from 0 over the whole plan. */
export function displayPlanDayNumber(plan: PlanPayload | null, day: PlanDay | null): number | null {
  const dayIndex = day?.day_index;
  if (typeof dayIndex !== 'number' || !Number.isFinite(dayIndex)) return null;
  return (readLenientNumber(plan?.week_index ?? plan?.weekIndex) ?? 0) * 7 + dayIndex;
}

/**
 * What the service offers for the rest of the day. Empty once the phone has another day: the plan is from before
 * midnight, or the service lies further west.
 */
export function remainingDayOffersOf(plan: unknown): JsonRecord {
  const { remaining_day_plan_shadow, server_today_ymd } = readRecord(plan);
  const offers = readRecord(remaining_day_plan_shadow);
  return firstYmd(offers.server_today_ymd, server_today_ymd) === localToday() ? offers : {};
}
