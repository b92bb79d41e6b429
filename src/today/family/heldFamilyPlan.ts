import type { PlanPayload } from '@/lib/planStore/planPayload';
import { hydratePlanStore } from '@/lib/planStore/planStore';
import { buildFamilyEffectivePlan } from '@/lib/family/familyEffectivePlan';
import { FAMILY_PENDING, withFamilyNutritionPendingPlan } from '@/lib/family/familyPendingPlan';
import { familyPlanMatchesResolvedPersonalWeek } from '@/lib/family/familyWeekGuards';
import { getKnownFamily } from '@/lib/family/knownFamily';
import {
  familyPlanStoreQuery,
  familyWeekExpectations,
  hasActiveNutritionFamilyFromState,
} from '@/lib/family/nutritionFamily';

/**
 * What `todayApplyFamilyEffectivePlan` would give if nothing had changed since the service last answered, from the
 * phone alone. Null when the phone does not know whether there is a family.
 */
export async function heldFamilyEffectivePlan(
  userId: string,
  plan: PlanPayload,
): Promise<PlanPayload | null> {
  const state = await getKnownFamily(userId);
  if (!hasActiveNutritionFamilyFromState(state)) return state && plan;

  const expected = familyWeekExpectations(state, userId);
  const { plan: week } = await hydratePlanStore(familyPlanStoreQuery(userId, expected.expectedFamilyId));
  const effective =
    week && familyPlanMatchesResolvedPersonalWeek(week, plan, expected)
      ? buildFamilyEffectivePlan(plan, week, expected.expectedViewerUserId)
      : null;
  return effective ?? withFamilyNutritionPendingPlan(plan, FAMILY_PENDING.checking);
}
