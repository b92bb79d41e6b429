/*
 * Gathers from the plan tab's state what the food window and the meal editor need for one day.
 * Days of the coming week get fixed, read-only values, while days of this week get their log,
 * targets, shadow and the context for applying an offer. Whether the family's plan or the member's
 * own supplies the shadow and the context depends on the view.
 */
import type { RemainingRebalanceApplyContext } from '@/lib/autoPlan/applyContext';
import { planDayYmd } from '@/lib/plan/planDay';
import { firstText, readLenientNumber, readRecord, readText } from '@/lib/read';
import { logOfDay } from '../state/dayLogs';
import type { DayRow, PlanTabState } from '../state/planTabState';
import { bestRemainingDayShadowForDay } from './dayShadow';
import type { DayFoodWindowOptions } from './foodWindow';
import { memberPlanFields } from './memberPlanFields';

/**
 * The log, targets and shadow in the state concern this week, so they are blanked and not looked
 * up for a later day.
 */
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
  // Focus and the family requirement hold for either week; neither branch overrides them.
  const anyDay = {
    requireFamilyMealSnapshot: state.isFamilyView,
    focusMealSlot: state.openDay?.focusMealSlot ?? null,
    focusMealIndex: state.openDay?.focusMealIndex ?? null,
  };
  // This has to come before the shadow lookup, which also accepts a matching day index and would
  // find this week's entry for a day of the next.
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
  // Outside the family view this reads as an empty record, so the family id and revision become
  // null, the contract version 0, and the week comes from the member's own plan.
  const family = readRecord(state.isFamilyView ? state.familyWeek : null);
  return {
    user_id: state.activeUserIdForNutrition,
    family_id: readText(family.family_id) || null,
    family_plan_revision: readLenientNumber(family.family_plan_revision),
    family_mutation_contract_version: readLenientNumber(family.mutation_contract_version) ?? 0,
    family_dependency_fence: family.family_dependency_fence ?? null,
    week_key: firstText(family.week_key, family.week_start_ymd, plan.week_key, plan.week_start_ymd).slice(
      0,
      10,
    ),
    week_index: readLenientNumber(family.week_index ?? plan.week_index) ?? 0,
    ...memberPlanFields(state),
  };
}
