/** What stands in for a family's menu while it is unresolved: the member's own days, with no food on them. */
import { firstDayList, type PlanDay } from '../plan/planDay';
import type { PlanPayload } from '../planStore/planPayload';
import { isRecord, readRecord } from '../read';

type FamilyPendingReason =
  'family_state_pending' | 'family_snapshot_unavailable' | 'family_resolved_week_mismatch';

export interface FamilyPendingCause {
  reason?: FamilyPendingReason;
  /** Shown to the member. */
  error?: string;
}

export type FamilyPendingPlan = PlanPayload & ReturnType<typeof marksOf>;

export const FAMILY_PENDING = {
  checking: { reason: 'family_state_pending', error: 'Проверяю семейный режим.' },
  unavailable: { reason: 'family_snapshot_unavailable', error: 'Семейный рацион временно недоступен.' },
  mismatch: {
    reason: 'family_resolved_week_mismatch',
    error: 'Семейный рацион для текущей недели ещё не готов.',
  },
} satisfies Record<string, FamilyPendingCause>;

/**
 * The spread order matters: the plan comes first, so the marks and the emptied days override what
 * it held. `week_plan` is handled both as a plain list and as a record with `days`, whose other
 * fields stay; in another shape it passes through as it came.
 */
export function withFamilyNutritionPendingPlan(plan: unknown, cause?: FamilyPendingCause): FamilyPendingPlan {
  const { week_plan, week } = readRecord(plan);
  const pending = (days: unknown) => familyNutritionPendingWeek(days, cause);
  return {
    ...readRecord(plan),
    ...marksOf(cause),
    ...(Array.isArray(week_plan) && { week_plan: pending(week_plan) }),
    ...(isRecord(week_plan) &&
      Array.isArray(week_plan.days) && { week_plan: { ...week_plan, days: pending(week_plan.days) } }),
    ...(Array.isArray(week) && { week: pending(week) }),
  };
}

export function familyNutritionPendingWeek(days: unknown, cause?: FamilyPendingCause): PlanDay[] {
  // The four fields named here are dropped from the day, and `meals: []` has to follow the spread
  // to replace the day's own meals.
  return firstDayList(days).map(({ foods, food, menu, nutrition_plan, ...day }) => ({
    ...day,
    meals: [],
    ...marksOf(cause),
  }));
}

/**
 * A cause without a reason, or no cause, reads as `family_snapshot_unavailable` with an empty
 * error. The plan and each of its listed days get the same marks.
 */
function marksOf({ reason = 'family_snapshot_unavailable', error = '' }: FamilyPendingCause = {}) {
  return {
    family_nutrition_pending: true as const,
    family_nutrition_pending_reason: reason,
    family_nutrition_error: error,
  };
}
