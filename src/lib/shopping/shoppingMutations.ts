/*
 * Turns a mark on a personal shopping row into a queued mutation instead of sending it. One key
 * serves both the queue and the optimistic effect, so the two name the same row.
 */
import { numberOrZero, text } from '../api/fields';
import { actorOf } from '../mutationOutbox/actor';
import type { MutationOperation } from '../mutationOutbox/operation';
import { enqueueMutation } from '../mutationOutbox/runtime';
import { givenOrNewRequestId } from '../mutationRequestId';
import { itemPurchaseBody, personalPurchaseKey, purchaseEffect } from './purchase';
import type { PersonalItemPurchase } from './shoppingListClient';

export async function enqueueNutritionShoppingListItemPurchased(
  purchase: PersonalItemPurchase,
): Promise<MutationOperation> {
  const user_id = text(purchase.user_id);
  const body = itemPurchaseBody(purchase);
  const { week_key, item_key } = body;
  const request_id = givenOrNewRequestId('shopping_item', purchase.request_id, [week_key, item_key]);
  const key = personalPurchaseKey(week_key, item_key);

  // The payload's request id overrides the body's, which may be null; a repeated send of the
  // payload then carries the same id.
  return enqueueMutation({
    kind: 'shopping.personal.item.set-purchased.v1',
    actor: await actorOf(user_id),
    scope: { week_key, week_index: numberOrZero(body.week_index), list_scope: 'personal', item_id: item_key },
    semantic_key: key,
    request_id,
    payload: { user_id, ...body, request_id },
    optimistic_effect: purchaseEffect(key, body.is_purchased),
  });
}
