import { remainingMealRebalanceContractFromShadow } from '@/lib/autoPlan/rebalanceContract';
import { firstYmd } from '@/lib/plan/planDay';
import { remainingDayOffersOf } from '@/lib/plan/todayDay';
import { type JsonRecord, readRecords } from '@/lib/read';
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
    hint: remainingDayHintPayloadFromShadow(dayShadow, ymd),
    applyContext: applyContextFromPlan(profile, plan, routeContext ?? {}),
  };
}

function remainingDayShadowForYmd(plan: unknown, ymd: string): JsonRecord | null {
  const { days } = remainingDayOffersOf(plan);
  return readRecords(days).find((day) => ymd !== '' && firstYmd(day.ymd) === firstYmd(ymd)) ?? null;
}
