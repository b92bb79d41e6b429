/*
 * Writes the request bodies that remove or replace a food in the family's meals. Both start from
 * `batchHead`, which says what the change is based on, then add the week and a list of targets
 * located by `mealPlace` or `itemPlace`. The input counts as unchecked, so each body is rebuilt
 * field by field and carries nothing but the fields named here.
 */
import { gramsOrNull, numberOrZero, plannerOf, text, textOrNull, type Unchecked } from '../api/fields';
import type { FamilyRemovalTarget, FamilyReplacementTarget } from '../mutationOutbox/optimisticEffect';
import { readList, readRecord } from '../read';

// The two changes of the family's meals that are made from a row of the shopping list, each for all of the row's
// plan positions at once. A body is written the same way when it is queued and when it is sent.

export interface FamilyBatch {
  request_id?: string | null;
  /** Of the stream that the change is on. */
  base_revision: number;
  plan_id?: string | null;
  planner?: string | null;
  week_key: string;
  week_index: number;
  reason?: string;
}

/**
 * `target_scope` tells the family's shared food from a restriction of one member, whom
 * `target_user_id` can name.
 */
export interface RemovalBatch extends FamilyBatch {
  target_scope: 'family_base' | 'member_restriction';
  target_user_id?: string | null;
  /**
   * Only the position and the food are required of a target; the other fields may be absent and
   * are filled in by `itemPlace`.
   */
  targets: readonly (Partial<FamilyRemovalTarget> &
    Pick<FamilyRemovalTarget, 'day_index' | 'meal_index' | 'item_index' | 'food_id'>)[];
}

/**
 * One new food takes the place of the old one at every target.
 */
export interface ReplacementBatch extends FamilyBatch {
  new_food_id: string;
  targets: readonly FamilyReplacementTarget[];
}

/**
 * The family is added to the payload and isn't part of a batch, so whoever makes the payload has
 * to supply it.
 */
export type BatchPayload<Batch> = Unchecked<Batch & { expected_family_id: string }>;

export const REMOVAL_REASON = 'family_shopping_item_remove';

/**
 * Shared so that both changes name their request, revision and family alike. An empty `plan_id`
 * becomes null.
 */
function batchHead(batch: BatchPayload<FamilyBatch>) {
  return {
    request_id: text(batch.request_id),
    mutation_contract_version: 1,
    base_revision: Number(batch.base_revision),
    expected_family_id: textOrNull(batch.expected_family_id),
    plan_id: batch.plan_id || null,
  };
}

/**
 * Takes just the two indexes, so targets of both kinds fit, whatever else they hold.
 */
export function mealPlace({ day_index, meal_index }: { day_index?: unknown; meal_index?: unknown }) {
  return { day_index: numberOrZero(day_index), meal_index: numberOrZero(meal_index) };
}

/**
 * Adds to the meal's place the row within the meal, its food and its former grams.
 */
export function itemPlace(item: Unchecked<FamilyRemovalTarget>) {
  return {
    ...mealPlace(item),
    meal_slot: textOrNull(item.meal_slot),
    item_index: numberOrZero(item.item_index),
    food_id: text(item.food_id),
    old_grams: gramsOrNull(item.old_grams),
  };
}

/**
 * Targets keep their order. `rebalance_other_unconfirmed_meals` is sent as true only for a literal
 * true, so a missing flag or the text "true" gives false. A missing or empty reason becomes
 * `REMOVAL_REASON`.
 */
export function removalBatchBody(batch: BatchPayload<RemovalBatch>) {
  return {
    ...batchHead(batch),
    week_key: text(batch.week_key),
    week_index: numberOrZero(batch.week_index),
    planner: plannerOf(batch.planner),
    target_scope: batch.target_scope,
    target_user_id: textOrNull(batch.target_user_id),
    targets: readList(batch.targets)
      .map(readRecord)
      .map((target) => ({
        ...itemPlace(target),
        rebalance_other_unconfirmed_meals: target.rebalance_other_unconfirmed_meals === true,
      })),
    reason: batch.reason || REMOVAL_REASON,
  };
}

/**
 * A target is cut down to its meal's place and the old food; an item index isn't sent. A missing
 * or empty reason gets this change's own default, not the one for removals.
 */
export function replacementBatchBody(batch: BatchPayload<ReplacementBatch>) {
  return {
    ...batchHead(batch),
    week_key: textOrNull(batch.week_key),
    week_index: numberOrZero(batch.week_index),
    new_food_id: text(batch.new_food_id),
    targets: readList(batch.targets)
      .map(readRecord)
      .map((target) => ({ ...mealPlace(target), old_food_id: text(target.old_food_id) })),
    reason: batch.reason || 'family_owner_selected_base_replacement',
  };
}
