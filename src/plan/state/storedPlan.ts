import type { PlanPayload } from '@/lib/planStore/planPayload';
import type { PlanStoreState } from '@/lib/planStore/planStoreState';

export function withoutActionableRemainingDayContracts(plan: PlanPayload): PlanPayload {
  return plan.remaining_day_plan_shadow ? { ...plan, remaining_day_plan_shadow: null } : plan;
}

/** Offers for the rest of the day are shown only with a plan that the service has just vouched for. */
export function planStorePayloadForDisplay({ plan, metadata, error }: PlanStoreState): PlanPayload | null {
  if (!plan) return null;
  const isFromService = !error && ['snapshot_endpoint', 'legacy_plan'].includes(metadata.source);
  return isFromService ? plan : withoutActionableRemainingDayContracts(plan);
}
