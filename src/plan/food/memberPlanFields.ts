import { firstPresentAt, firstText, readPath, readRecord, readTexts } from '@/lib/read';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import {
  avoidFoodsFromProfile,
  planTrainingParamsFromProfile,
  profileWeightKg,
  resolveBackendGoal,
} from '../profileParams';
import type { PlanTabState } from '../state/planTabState';

/** The member's own plan and profile, as every accepted offer has to repeat them to the service. */
export function memberPlanFields(state: Pick<PlanTabState, 'apiPlan' | 'profile' | 'strengthGoal'>) {
  const plan = readRecord(state.apiPlan);
  const profile = readRecord(state.profile);
  return {
    plan_id: firstText(plan.plan_id, plan.id) || null,
    goal: resolveBackendGoal(profile, plan),
    weight_kg: profileWeightKg(profile),
    auto_week: 1,
    planner: firstText(readPath(plan, 'planner_meta.planner'), 'v2'),
    allergies: allergiesFromProfile(profile),
    religion: firstText(readPath(profile, 'dietary.religion'), profile.religion) || null,
    avoid_foods: avoidFoodsFromProfile(profile),
    food_style: firstText(plan.food_style, profile.food_style, 'standard'),
    ...planTrainingParamsFromProfile(profile, plan),
    training_style: plan.training_style ?? null,
    ramp_in_weeks: plan.ramp_in_weeks ?? null,
    ...strengthFields(state.strengthGoal),
  };
}

function allergiesFromProfile(profile: unknown): string[] {
  const allergies = firstPresentAt(profile, ['dietary.allergies', 'allergies', 'nutrition.allergies']);
  return readTexts(allergies);
}

function strengthFields(goal: StrengthGoal | null) {
  return {
    strength_focus_enabled: goal?.enabled ?? null,
    strength_exercise_id: goal?.exercise_id ?? null,
    strength_knows_current_level: goal?.knows_current_level ?? null,
    strength_current_weight_kg: goal?.current_weight_kg ?? null,
    strength_current_extra_weight_kg: goal?.current_extra_weight_kg ?? null,
    strength_current_reps: goal?.current_reps ?? null,
    strength_goal_weight_kg: goal?.goal_weight_kg ?? null,
    strength_goal_extra_weight_kg: goal?.goal_extra_weight_kg ?? null,
    strength_goal_reps: goal?.goal_reps ?? null,
  };
}
