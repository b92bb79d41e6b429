/*
 * Turns a route parameter into a record of apply-context fields that have the expected form. The
 * text is parsed as a JSON object, then the walk goes over CHECKS and not over the input, so a
 * name without a check never gets through. Text that gives no object ends as null.
 */
import { addressId } from '@/lib/addressValues';
import type { RemainingRebalanceApplyContext } from '@/lib/autoPlan/applyContext';
import { parseJsonObjectParam } from '@/lib/autoPlan/routeValues';
import { isLocalDay } from '@/lib/localDay';
import { LAST_WEEK_INDEX, PLANNERS } from '@/lib/plan/planRouteParams';
import { isRecord, type JsonRecord } from '@/lib/read';

type Check = (value: unknown) => boolean;

const isText: Check = (value) => typeof value === 'string';
const isTexts: Check = (value) => Array.isArray(value) && value.every(isText);
const isFlag: Check = (value) => typeof value === 'boolean';
/**
 * An id passes only when addressId gives back the very same value; one that it would alter is
 * refused.
 */
const isId: Check = (value) => value === addressId(value);
/**
 * NaN fails both comparisons and Infinity fails the upper one, while fractions such as 72.5 pass.
 */
const isFigure: Check = (value) =>
  typeof value === 'number' && value >= 0 && value <= Number.MAX_SAFE_INTEGER;
/**
 * Whole numbers only: isCountTo(1) takes 0 and 1, and refuses 0.5, 2 and -1.
 */
const isCountTo =
  (highest: number): Check =>
  (value) =>
    Number.isInteger(value) && isFigure(value) && Number(value) <= highest;

/**
 * The Record type demands a check for each key of the context, so a field added there does not
 * compile until it has one here.
 */
const CHECKS: Record<keyof RemainingRebalanceApplyContext, Check> = {
  user_id: isId,
  family_id: isId,
  family_plan_revision: isFigure,
  family_mutation_contract_version: isFigure,
  family_dependency_fence: isRecord,
  personal_inventory_mutation_contract: isRecord,
  plan_id: isText,
  base_plan_revision_id: isText,
  // An empty text is a valid answer here, beside a real local day.
  week_key: (value) => value === '' || isLocalDay(value),
  week_index: isCountTo(LAST_WEEK_INDEX),
  goal: isText,
  weight_kg: isFigure,
  auto_week: isCountTo(1),
  planner: (value) => PLANNERS.some((planner) => planner === value),
  allergies: isTexts,
  religion: isText,
  avoid_foods: isTexts,
  food_style: isText,
  days_per_week: isFigure,
  experience: isText,
  equipment: isText,
  returning: isText,
  training_days_pref: isText,
  training_style: isText,
  ramp_in_weeks: isFigure,
  strength_focus_enabled: isFlag,
  strength_exercise_id: isText,
  strength_knows_current_level: isFlag,
  strength_current_weight_kg: isFigure,
  strength_current_extra_weight_kg: isFigure,
  strength_current_reps: isFigure,
  strength_goal_weight_kg: isFigure,
  strength_goal_extra_weight_kg: isFigure,
  strength_goal_reps: isFigure,
};

/** These values go into requests. One that is not what it must be is left out, for the editor to fill in. */
export function parseHandedContext(param: unknown): JsonRecord | null {
  const context = parseJsonObjectParam(param);
  if (!context) return null;
  // A null skips its check and stays null: { goal: null, weight_kg: -3 } keeps goal and loses
  // weight_kg.
  const sound = Object.entries(CHECKS).filter(
    ([name, isSound]) => context[name] === null || isSound(context[name]),
  );
  return Object.fromEntries(sound.map(([name]) => [name, context[name]]));
}
