import { localToday } from '@/lib/localDay';
import { planAsOf } from '@/lib/plan/todayDay';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import type { PlanStoreState } from '@/lib/planStore/planStoreState';

export function withoutActionableRemainingDayContracts(plan: PlanPayload): PlanPayload {
  return plan.remaining_day_plan_shadow ? { ...plan, remaining_day_plan_shadow: null } : plan;
}

/**
 * Offers for the rest of the day are shown only with a plan that the service has just vouched for. A plan from before
 * midnight is moved on to the new day, or a breakfast eaten without a network would be logged for yesterday.
 */
export function planStorePayloadForDisplay({ plan, metadata, error }: PlanStoreState): PlanPayload | null {
  if (!plan) return null;
  const isFromService = !error && ['snapshot_endpoint', 'legacy_plan'].includes(metadata.source);
  const today = localToday();
  const shown = planAsOf(plan, metadata.validatedAt || metadata.generatedAt, today) ?? {
    ...plan,
    server_today_ymd: today,
    plan_today_day_index: null,
  };
  return isFromService ? shown : withoutActionableRemainingDayContracts(shown);
}
