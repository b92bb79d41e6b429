/*
 * Turns a change made in the family's shopping list into an operation for the outbox, which holds
 * it until it can be sent. Each enqueue call tidies its input, derives a request id and a semantic
 * key, and stores two views of the change: the payload to be sent and the optimistic effect that
 * draws the row meanwhile. The two batch changes share `describeRowChange` and the body builders
 * from `familyBatches`, while a purchase mark takes its body, key and effect from the shopping
 * code. The acting user is read at the moment of queueing.
 */
import { numberOrZero, plannerOf, text } from '../api/fields';
import { actorOf } from '../mutationOutbox/actor';
import type { MutationOperation } from '../mutationOutbox/operation';
import { enqueueMutation } from '../mutationOutbox/runtime';
import { givenOrNewRequestId } from '../mutationRequestId';
import { familyPurchaseKey, type ItemPurchase, itemPurchaseBody, purchaseEffect } from '../shopping/purchase';
import {
  type FamilyBatch,
  type RemovalBatch,
  removalBatchBody,
  type ReplacementBatch,
  replacementBatchBody,
} from './familyBatches';

/** The row of the family's list that the change was made from. */
interface ListRow {
  family_id: string;
  /**
   * Identifies the row in the semantic key and the scope, so it has to stay the same for as long
   * as the row does.
   */
  target_item_key: string;
}

export interface QueuedRemoval extends RemovalBatch, ListRow {
  food_id: string;
  food_name?: string | null;
  removed_visible_grams: number;
  /** What stays in the row: other members' portions, ingredients of dishes. */
  remaining_total_grams: number;
}

export interface QueuedReplacement extends ReplacementBatch, ListRow {
  new_food_name?: string | null;
  old_food_id: string;
  /**
   * Can differ from `old_food_id`: the plan may hold `oats_boiled` where the row shows `oats`.
   */
  old_visible_food_id: string;
}

export async function enqueueFamilyNutritionShoppingListItemPurchased(
  purchase: ItemPurchase & { family_id: string },
): Promise<MutationOperation> {
  const family_id = text(purchase.family_id);
  const body = itemPurchaseBody(purchase);
  // Taken from the tidied body, not from `purchase`: ` row_oats ` and `row_oats` must end in the
  // same key.
  const { week_key, item_key } = body;
  const request_id = givenOrNewRequestId('family_shopping_item', purchase.request_id, [
    family_id,
    week_key,
    item_key,
  ]);
  // The key does not say whether the item is ticked, so an untick replaces a tick still waiting in
  // the queue.
  const key = familyPurchaseKey(family_id, week_key, item_key);

  return enqueueMutation({
    kind: 'shopping.family.item.set-purchased.v1',
    actor: await actorOf(),
    scope: {
      family_id,
      week_key,
      week_index: numberOrZero(body.week_index),
      list_scope: 'family',
      item_id: item_key,
    },
    semantic_key: key,
    request_id,
    payload: { family_id, expected_family_id: family_id, ...body, request_id },
    optimistic_effect: purchaseEffect(key, body.is_purchased),
  });
}

/**
 * The property name goes into the semantic key and its value starts the request id: `remove` gives
 * `plan:family:…:remove:row_oats` and `family_item_remove:…`.
 */
const ROW_ACTIONS = { remove: 'family_item_remove', 'base-food': 'family_base_replace' };

/** What the two batches have in common, by where it goes in the operation. */
function describeRowChange(action: keyof typeof ROW_ACTIONS, change: FamilyBatch & ListRow, foodId: string) {
  const family_id = text(change.family_id);
  const week = { week_key: text(change.week_key), week_index: numberOrZero(change.week_index) };
  const itemKey = text(change.target_item_key);
  const request_id = givenOrNewRequestId(ROW_ACTIONS[action], change.request_id, [
    family_id,
    week.week_key,
    itemKey,
    foodId,
  ]);
  // A missing revision becomes NaN here and the change is refused. `numberOrZero` would pass it
  // off as a real revision 0.
  const base_revision = Number(change.base_revision);
  // The food is part of the request id but not of this key. Picking buckwheat and then rice for
  // one row gives two request ids but one semantic key.
  const key = `plan:family:${family_id}:${week.week_key}:${action}:${itemKey}`;

  // The parts are returned separately because the callers spread each into a different place and
  // add to it; the removal, for one, adds `revision_kind` to the scope.
  return {
    identity: { semantic_key: key, request_id },
    scope: {
      family_id,
      plan_scope: 'family',
      ...week,
      base_revision,
      list_scope: 'family',
      item_id: itemKey,
    },
    payload: {
      request_id,
      mutation_contract_version: 1,
      base_revision,
      family_id,
      expected_family_id: family_id,
      plan_id: change.plan_id || null,
      planner: plannerOf(change.planner),
      ...week,
    },
    effect: { target: 'family_shopping_list_item', entity_key: key, family_id, ...week } as const,
    itemKey,
  };
}

export async function enqueueFamilyShoppingItemRemovalBatch(
  removal: QueuedRemoval,
): Promise<MutationOperation> {
  const food_id = text(removal.food_id);
  const row = describeRowChange('remove', removal, food_id);
  // Only the positions and the reason are taken from this body; the fields the two batches share
  // come from `row`.
  const { targets, reason } = removalBatchBody(removal);
  // A member's id is kept for a restriction food alone. For the shared meals it is dropped even
  // when given, so such a removal never names a person.
  const whose =
    removal.target_scope === 'member_restriction'
      ? ({
          target_scope: 'member_restriction',
          target_user_id: text(removal.target_user_id) || null,
        } as const)
      : ({ target_scope: 'family_base', target_user_id: null } as const);
  // Clamped before the comparison below: -5 becomes 0 and the row counts as emptied, while 60
  // leaves it standing.
  const remainingGrams = Math.max(0, numberOrZero(removal.remaining_total_grams));
  const shown = {
    target_item_key: row.itemKey,
    food_id,
    food_name: text(removal.food_name) || food_id,
    removed_visible_grams: Math.max(0, numberOrZero(removal.removed_visible_grams)),
    remaining_total_grams: remainingGrams,
    removal_all_visible: remainingGrams === 0,
  };
  // Tells which revision `base_revision` is counted in: the shared plan's, or that of the member's
  // own view of it.
  const stream = whose.target_scope === 'family_base' ? 'family_plan' : 'family_member_projection';

  // `shown`, `whose` and `targets` go into both the payload and the effect, so the row is drawn
  // from the same values that are stored for sending.
  return enqueueMutation({
    kind: 'plan.family.shopping_item.remove.v1',
    actor: await actorOf(),
    ...row.identity,
    scope: { ...row.scope, revision_kind: stream },
    payload: { ...row.payload, ...whose, targets, reason, ...shown },
    optimistic_effect: { effect: 'family_shopping_item_removal', ...row.effect, ...shown, ...whose, targets },
  });
}

export async function enqueueFamilyBaseFoodReplacementBatch(
  replacement: QueuedReplacement,
): Promise<MutationOperation> {
  // Comes first because the tidied `new_food_id` is needed for the request id. Using the raw one
  // there could give one change two ids that differ by a space.
  const { new_food_id, targets, reason } = replacementBatchBody(replacement);
  const row = describeRowChange('base-food', replacement, new_food_id);
  // Without a name the row falls back to the new food's id, so there is still something to draw.
  const shown = {
    target_item_key: row.itemKey,
    old_food_id: text(replacement.old_food_id),
    old_visible_food_id: text(replacement.old_visible_food_id),
    new_food_name: text(replacement.new_food_name) || new_food_id,
  };

  return enqueueMutation({
    kind: 'plan.family.base_food.replace.v1',
    actor: await actorOf(),
    ...row.identity,
    scope: row.scope,
    payload: { ...row.payload, new_food_id, targets, reason, ...shown },
    optimistic_effect: {
      effect: 'family_base_food_replacement',
      ...row.effect,
      ...shown,
      new_food_id,
      targets,
    },
  });
}
