/*
 * Opens the screens behind the header's shortcuts. Each function gathers its route parameters from
 * the plan, the profile and the family data, then pushes one route; weekParams supplies the part
 * that the two food screens share.
 */
import { router } from 'expo-router';
import type { FamilyWeekPlan } from '@/lib/family/familyWeekClient';
import { hasActiveNutritionFamilyFromState } from '@/lib/family/nutritionFamily';
import { firstYmd } from '@/lib/plan/planDay';
import type { FoodLibraryRouteParams, ShoppingWeekRouteParams } from '@/lib/plan/planRouteParams';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { firstText, readLenientNumber, readPath, readText } from '@/lib/read';
import type { StrengthGoalQuickAction } from '@/lib/strength/strengthEntry';
import { profileWeightKg, resolveBackendGoal } from '../../profileParams';

/**
 * Numbers travel as strings. A week index that cannot be read becomes '0', and an unknown weight
 * becomes an empty string rather than 'null' or '0'.
 */
function weekParams(plan: PlanPayload | null, profile: unknown) {
  return {
    user_id: readText(plan?.user_id),
    week_index: String(readLenientNumber(plan?.week_index) ?? 0),
    planner: firstText(readPath(plan, 'planner_meta.planner'), 'v2'),
    weight_kg: String(profileWeightKg(profile) || ''),
    goal: resolveBackendGoal(profile, plan),
  };
}

/** A soup is for the week that the tab shows: in a family, the family's, which may begin on another day. */
export function openFoodLibrary(
  plan: PlanPayload | null,
  profile: unknown,
  familyWeek: FamilyWeekPlan | null,
) {
  const week = familyWeek ?? plan;
  // The spread has to come first, so that the index of the family's week replaces the one from the
  // member's plan. The user, planner, weight and goal still come from the member's own plan and
  // profile.
  const params: FoodLibraryRouteParams = {
    ...weekParams(plan, profile),
    week_index: String(readLenientNumber(week?.week_index) ?? 0),
    week_key: firstYmd(week?.week_key, week?.week_start_ymd),
  };
  router.push({ pathname: '/plan/food-library', params });
}

export function openShoppingWeek(plan: PlanPayload | null, profile: unknown, familyState: unknown) {
  const params: ShoppingWeekRouteParams = {
    ...weekParams(plan, profile),
    family_id: readText(readPath(familyState, 'family.group.id')),
    family_active: hasActiveNutritionFamilyFromState(familyState) ? '1' : '0',
    shopping_mode: 'mine',
  };
  router.push({ pathname: '/plan/shopping-week', params });
}

/**
 * A kind without a branch, such as loading, opens nothing.
 */
export function openStrength({ kind }: StrengthGoalQuickAction) {
  if (kind === 'setup') router.push({ pathname: '/strength-setup', params: { return_to: 'plan' } });
  if (kind === 'assessment') router.push('/strength-assessment');
  if (kind === 'goal') router.push('/plan/strength');
}
