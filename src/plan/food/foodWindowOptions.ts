import type { RemainingRebalanceApplyContext } from '@/lib/autoPlan/applyContext';
import { planDayYmd } from '@/lib/plan/planDay';
import {
  firstPresentAt,
  firstText,
  readLenientNumber,
  readList,
  readPath,
  readRecord,
  readText,
} from '@/lib/read';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import {
  avoidFoodsFromProfile,
  planTrainingParamsFromProfile,
  profileWeightKg,
  resolveBackendGoal,
} from '../profileParams';
import { logOfDay } from '../state/dayLogs';
import type { DayRow, PlanTabState } from '../state/planTabState';
import { bestRemainingDayShadowForDay } from './dayShadow';
import type { DayFoodWindowOptions } from './foodWindow';

const NEXT_WEEK_DAY = {
  readOnly: true,
  familyNutritionPending: false,
  familyNutritionError: '',
  actualNutritionLog: null,
  dayTargets: null,
  remainingDayShadow: null,
  remainingRebalanceApplyContext: null,
};

export function foodWindowOptionsOf(state: PlanTabState, day: DayRow): DayFoodWindowOptions {
  const anyDay = {
    requireFamilyMealSnapshot: state.isFamilyView,
    focusMealSlot: state.openDay?.focusMealSlot ?? null,
    focusMealIndex: state.openDay?.focusMealIndex ?? null,
  };
  if (day.scheduled_next_week === true) return { ...anyDay, ...NEXT_WEEK_DAY };

  return {
    ...anyDay,
    readOnly: false,
    familyNutritionPending: state.familyStatus !== null,
    familyNutritionError: state.familyStatus?.errorText ?? '',
    actualNutritionLog: logOfDay(state, planDayYmd(day)),
    dayTargets: state.daySummary.target,
    remainingDayShadow: bestRemainingDayShadowForDay({
      personalPlan: state.apiPlan,
      familyPlan: state.familyWeek,
      useFamilyPlan: state.isFamilyView && state.isFamilyWeekUsable,
      day,
    }),
    remainingRebalanceApplyContext: applyContextOf(state),
  };
}

/** In a family the revisions and the week are the family's; all else stays the member's own. */
function applyContextOf(state: PlanTabState): RemainingRebalanceApplyContext {
  const plan = readRecord(state.apiPlan);
  const family = readRecord(state.isFamilyView ? state.familyWeek : null);
  const profile = readRecord(state.profile);
  return {
    user_id: state.activeUserIdForNutrition,
    family_id: readText(family.family_id) || null,
    family_plan_revision: readLenientNumber(family.family_plan_revision),
    family_mutation_contract_version: readLenientNumber(family.mutation_contract_version) ?? 0,
    family_dependency_fence: family.family_dependency_fence ?? null,
    plan_id: firstText(plan.plan_id, plan.id) || null,
    week_key: firstText(family.week_key, family.week_start_ymd, plan.week_key, plan.week_start_ymd).slice(
      0,
      10,
    ),
    week_index: readLenientNumber(family.week_index ?? plan.week_index) ?? 0,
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
  return readList(allergies).map(readText).filter(Boolean);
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
