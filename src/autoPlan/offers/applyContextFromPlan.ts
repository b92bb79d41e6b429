import { numberOrZero } from '@/lib/api/fields';
import type { RemainingRebalanceApplyContext } from '@/lib/autoPlan/applyContext';
import {
  familyDependencyFenceAtLeast,
  normalizeFamilyDependencyFence,
} from '@/lib/family/familyDependencyFence';
import { firstYmd } from '@/lib/plan/planDay';
import { getProfileUserId, getProfileWeightKg, planGoalToParam } from '@/lib/plan/planQuery';
import { firstText, isRecord, type JsonRecord, readList, readPath, readRecord, readText } from '@/lib/read';

/** What a hand-off has left out is filled in; what it has sent passes unchecked. */
type CompletedApplyContext = Record<keyof RemainingRebalanceApplyContext, unknown>;

export function applyContextFromPlan(
  profile: unknown,
  payload: unknown,
  route: JsonRecord,
): CompletedApplyContext {
  const plan = readRecord(payload);
  return {
    // The hand-off may name the family's head, and the editor acts for nobody but the signed-in member.
    user_id: getProfileUserId(profile),
    ...familyFields(plan, isPlanAhead(plan, route) ? {} : route),
    personal_inventory_mutation_contract: firstRecord(
      route.personal_inventory_mutation_contract,
      plan.personal_inventory_mutation_contract,
    ),
    plan_id: firstText(route.plan_id, plan.plan_id, plan.id) || null,
    base_plan_revision_id:
      firstText(route.base_plan_revision_id, plan.base_plan_revision_id, plan.plan_revision_id) || null,
    week_key: firstYmd(route.week_key, plan.week_key, plan.week_start_ymd),
    week_index: numberOrZero(route.week_index ?? plan.week_index),
    goal: route.goal || plan.goal || planGoalToParam(goalTextOf(profile)),
    weight_kg: Number(route.weight_kg || getProfileWeightKg(profile)),
    auto_week: Number(route.auto_week) || 1,
    planner: route.planner || readPath(plan, 'planner_meta.planner') || 'v2',
    religion:
      route.religion || readPath(profile, 'dietary.religion') || readPath(profile, 'religion') || null,
    food_style: route.food_style || plan.food_style || readPath(profile, 'food_style') || 'standard',
    days_per_week: route.days_per_week ?? null,
    training_style: route.training_style || plan.training_style || null,
    ramp_in_weeks: route.ramp_in_weeks ?? plan.ramp_in_weeks ?? null,
    ...handedOnlyFields(route),
  };
}

/** What neither the plan nor the profile is asked for, in the form that a request carries too. */
export function handedOnlyFields(context: JsonRecord) {
  return {
    allergies: readList(context.allergies),
    avoid_foods: readList(context.avoid_foods),
    experience: context.experience || null,
    equipment: context.equipment || null,
    returning: context.returning || null,
    training_days_pref: context.training_days_pref || null,
    strength_focus_enabled: context.strength_focus_enabled ?? null,
    strength_exercise_id: context.strength_exercise_id || null,
    strength_knows_current_level: context.strength_knows_current_level ?? null,
    strength_current_weight_kg: context.strength_current_weight_kg ?? null,
    strength_current_extra_weight_kg: context.strength_current_extra_weight_kg ?? null,
    strength_current_reps: context.strength_current_reps ?? null,
    strength_goal_weight_kg: context.strength_goal_weight_kg ?? null,
    strength_goal_extra_weight_kg: context.strength_goal_extra_weight_kg ?? null,
    strength_goal_reps: context.strength_goal_reps ?? null,
  };
}

function familyFields(plan: JsonRecord, route: JsonRecord) {
  const revision = Number(route.family_plan_revision ?? plan.family_plan_revision);
  return {
    family_id: firstText(route.family_id, plan.family_id) || null,
    family_plan_revision: Number.isInteger(revision) ? revision : null,
    family_mutation_contract_version: numberOrZero(
      route.family_mutation_contract_version ?? plan.mutation_contract_version,
    ),
    family_dependency_fence: firstRecord(route.family_dependency_fence, plan.family_dependency_fence),
  };
}

/**
 * Whether the family's week has moved on since the hand-off. The offers then come from the newer week, and with
 * the hand-off's revisions the service would refuse every one of them for as long as the editor stays open.
 */
function isPlanAhead(plan: JsonRecord, route: JsonRecord): boolean {
  const loaded = normalizeFamilyDependencyFence(plan.family_dependency_fence);
  const handed = normalizeFamilyDependencyFence(route.family_dependency_fence);
  if (!loaded || !handed || readText(plan.family_id) !== readText(route.family_id)) return false;
  return !familyDependencyFenceAtLeast(handed, loaded);
}

const firstRecord = (...values: unknown[]) => values.find(isRecord) ?? null;

function goalTextOf(profile: unknown): unknown {
  const goals = ['goal.goal', 'goal', 'basic.goal'].map((path) => readPath(profile, path));
  return goals.find((goal) => goal && typeof goal === 'string');
}
