/*
 * Sends changes of the family's meals to the service, each as one POST through `familyRequest`.
 * There are two ways in. The batch calls take a payload as the queue stored it and let the
 * builders in `familyBatches` pick what goes out; the direct calls take a single meal and put the
 * body together here from `changeHead`, the place of the meal and their own fields. Nothing is
 * kept between calls, and the answer is handed back as it came.
 */
import { numberOrZero, plannerOf, text, textOrNull } from '../api/fields';
import {
  type BatchPayload,
  itemPlace,
  mealPlace,
  REMOVAL_REASON,
  type RemovalBatch,
  removalBatchBody,
  type ReplacementBatch,
  replacementBatchBody,
} from './familyBatches';
import {
  type FamilyAnswer,
  type FamilyCallOptions,
  type FamilyRequest,
  familyRequest,
} from './familyRequest';

/** A change of one meal, sent at once and without a revision. */
interface MealChange {
  /**
   * Has to come from the caller. It is tidied by `text` but none is made up here, unlike for the
   * queued changes, which get one when it is left out.
   */
  request_id: string;
  plan_id?: string | null;
  week_key?: string | null;
  week_index: number;
  day_index: number;
  meal_index: number;
}

interface FamilyItemRemoval extends MealChange {
  planner?: string | null;
  meal_slot?: string | null;
  item_index: number;
  food_id: string;
  old_grams?: number | null;
  /** The batch has another word for the second scope. */
  target_scope?: 'family_base' | 'my_family_restriction';
  target_user_id?: string | null;
  /**
   * Left out means true here. A batch target that leaves it out is sent with false, so moving a
   * removal from one way to the other changes what happens to the remaining meals.
   */
  rebalance_other_unconfirmed_meals?: boolean;
  reason?: string;
}

interface BaseFoodReplacement extends MealChange {
  old_food_id: string;
  new_food_id: string;
  reason?: string;
}

interface RestrictionFoodReplacement extends MealChange {
  /** The shared meal's food that the member may not eat. */
  blocked_food_id: string;
  /** What stands in for it now. */
  auto_replacement_food_id?: string | null;
  new_food_id: string;
  reason?: string;
}

interface TrainingPortion extends MealChange {
  planner?: string | null;
  meal_slot?: string | null;
  target_user_id?: string | null;
}

const BATCH_DEADLINE = { timeout_ms: 15_000, timeout_code: 'family_mutation_post_timeout' };

/**
 * `options` is spread last, so it adds the batch deadline to the request, and a `method` or `body`
 * in it would win over the ones set here.
 */
function post(path: string, body: object, options?: FamilyRequest) {
  return familyRequest(path, { method: 'POST', body, ...options });
}

/**
 * `||` turns an empty `plan_id` or `week_key` into null as well as a missing one.
 */
function changeHead(change: MealChange) {
  return {
    request_id: text(change.request_id),
    plan_id: change.plan_id || null,
    week_key: change.week_key || null,
    week_index: numberOrZero(change.week_index),
  };
}

export function applyFamilyShoppingItemRemovalBatch(
  payload: BatchPayload<RemovalBatch>,
  options?: FamilyCallOptions,
): Promise<FamilyAnswer> {
  // The deadline stands after the caller's options, so they cannot lengthen or drop it: both
  // batches give up after 15 seconds under the same timeout code. The direct calls set no deadline
  // of their own.
  return post('/family/nutrition/shopping-list/week/item/remove/batch', removalBatchBody(payload), {
    ...options,
    deadline: BATCH_DEADLINE,
  });
}

export function applyFamilyBaseFoodReplacementBatch(
  payload: BatchPayload<ReplacementBatch>,
  options?: FamilyCallOptions,
): Promise<FamilyAnswer> {
  // The stored payload also carries what draws the row, such as the new food's name; the builder
  // leaves that out of the request.
  return post('/family/nutrition/replace-base-food/batch', replacementBatchBody(payload), {
    ...options,
    deadline: BATCH_DEADLINE,
  });
}

export function applyFamilyShoppingItemRemove(
  removal: FamilyItemRemoval,
  options?: FamilyCallOptions,
): Promise<FamilyAnswer> {
  // Comparing with false, rather than testing for truth, is what makes an undefined flag count as
  // true.
  const body = {
    ...changeHead(removal),
    planner: plannerOf(removal.planner),
    ...itemPlace(removal),
    target_scope: removal.target_scope,
    target_user_id: textOrNull(removal.target_user_id),
    rebalance_other_unconfirmed_meals: removal.rebalance_other_unconfirmed_meals !== false,
    reason: removal.reason || REMOVAL_REASON,
  };
  return post('/family/nutrition/shopping-list/week/item/remove/apply', body, options);
}

/** The next shopping list names the answer's `replacement.replacement_id` on the changed sources. */
export function replaceFamilyBaseFood(
  replacement: BaseFoodReplacement,
  options?: FamilyCallOptions,
): Promise<FamilyAnswer> {
  const body = {
    ...changeHead(replacement),
    ...mealPlace(replacement),
    old_food_id: text(replacement.old_food_id),
    new_food_id: text(replacement.new_food_id),
    reason: replacement.reason || 'family_base_replacement',
  };
  return post('/family/nutrition/replace-base-food', body, options);
}

export function replaceMyFamilyRestrictionFood(
  replacement: RestrictionFoodReplacement,
  options?: FamilyCallOptions,
): Promise<FamilyAnswer> {
  const body = {
    ...changeHead(replacement),
    ...mealPlace(replacement),
    blocked_food_id: text(replacement.blocked_food_id),
    auto_replacement_food_id: textOrNull(replacement.auto_replacement_food_id),
    new_food_id: text(replacement.new_food_id),
    reason: replacement.reason || 'family_member_selected_restriction_replacement',
  };
  return post('/family/nutrition/replace-my-restriction-food', body, options);
}

export function applyFamilyTrainingMemberPortion(
  portion: TrainingPortion,
  options?: FamilyCallOptions,
): Promise<FamilyAnswer> {
  // Names the meal and perhaps the member, but no grams, so the size of the portion is left to the
  // service.
  const body = {
    ...changeHead(portion),
    planner: plannerOf(portion.planner),
    ...mealPlace(portion),
    meal_slot: textOrNull(portion.meal_slot),
    target_user_id: textOrNull(portion.target_user_id),
  };
  return post('/family/nutrition/training/member-portion/apply', body, options);
}
