/*
 * Finds one day in a loaded plan and derives from it the rebalance contract, the hint and the
 * context in which they are applied. Contract and hint are given the same day shadow, so they
 * cannot speak of different days; if the plan does not have the day, both are given null.
 */
import { remainingMealRebalanceContractFromShadow } from '@/lib/autoPlan/rebalanceContract';
import { firstYmd } from '@/lib/plan/planDay';
import { type JsonRecord, readPath, readRecords } from '@/lib/read';
import { applyContextFromPlan } from './applyContextFromPlan';
import { remainingDayHintPayloadFromShadow } from './remainingDayHint';

interface LoadedDay {
  plan: unknown;
  ymd: string;
  profile: unknown;
  /** As it came with the hand-off. */
  routeContext: JsonRecord | null;
}

/** What a loaded plan puts in place of the offers that came with the hand-off. */
export function offersFromPlan({ plan, ymd, profile, routeContext }: LoadedDay) {
  const dayShadow = remainingDayShadowForYmd(plan, ymd);
  return {
    dayShadow,
    contract: remainingMealRebalanceContractFromShadow(dayShadow),
    hint: remainingDayHintPayloadFromShadow(dayShadow, ymd, serverTodayYmdFromPlan(plan)),
    applyContext: applyContextFromPlan(profile, plan, routeContext ?? {}),
  };
}

function remainingDayShadowForYmd(plan: unknown, ymd: string): JsonRecord | null {
  // Without a date no day is looked for, as an empty one could match a day whose own date cannot
  // be read.
  const days = ymd ? readRecords(readPath(plan, 'remaining_day_plan_shadow.days')) : [];
  return days.find((day) => firstYmd(day.ymd) === firstYmd(ymd)) ?? null;
}

function serverTodayYmdFromPlan(plan: unknown): string {
  return firstYmd(
    readPath(plan, 'remaining_day_plan_shadow.server_today_ymd'),
    readPath(plan, 'server_today_ymd'),
  );
}
