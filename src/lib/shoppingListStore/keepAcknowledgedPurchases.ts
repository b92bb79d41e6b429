/*
 * Carries a purchase mark from the outbox into the kept lists once the service has confirmed it.
 * The operation is first compared with the answer, and only a full match yields a mark. That mark
 * then goes through the store's update, where a list of another week or without the row declines
 * it.
 */
import type { MutationOperation } from '../mutationOutbox/operation';
import { firstText, readRecord, readText } from '../read';
import { applyAcknowledgedShoppingPurchaseToCanonical } from './acknowledgedPurchase';
import type { IndexEntry } from './listIndex';
import { updateShoppingListSnapshots } from './shoppingListStore';

const isFamilyMark = ({ kind }: MutationOperation) => kind === 'shopping.family.item.set-purchased.v1';

/** The mark, when the service's answer repeats it exactly. */
export function acknowledgedShoppingPurchaseDelta(operation: MutationOperation, response: unknown) {
  const { kind, actor, scope, payload } = operation;
  const answer = readRecord(response);
  const weekKey = readText(payload.week_key);
  const itemKey = readText(payload.item_key);
  const isPurchased = payload.is_purchased === true;
  const owner = isFamilyMark(operation)
    ? { family_id: firstText(scope.family_id, payload.family_id) }
    : { user_id: actor.user_id };
  // An empty field fails as well, so an operation without an owner, week or item is not taken as
  // confirmed by an answer that lacks the same field.
  const isRepeated = Object.entries({ ...owner, week_key: weekKey, item_key: itemKey }).every(
    ([field, text]) => text && readText(answer[field]) === text,
  );
  return kind.startsWith('shopping.') &&
    answer.ok === true &&
    answer.is_purchased === isPurchased &&
    isRepeated
    ? { weekKey, itemKey, isPurchased }
    : null;
}

/** Writes a confirmed mark into the kept lists, whether or not a screen shows them. */
export async function keepAcknowledgedPurchase(operation: MutationOperation, response: unknown) {
  const mark = acknowledgedShoppingPurchaseDelta(operation, response);
  if (!mark) return;
  // The week is not compared here, because an index entry can name an older week than the list
  // stored under its key.
  const isMarked = ({ context, family_id }: Pick<IndexEntry, 'context' | 'family_id'>) =>
    isFamilyMark(operation)
      ? context === 'family' && family_id === operation.scope.family_id
      : context !== 'family';
  await updateShoppingListSnapshots(isMarked, (data) =>
    applyAcknowledgedShoppingPurchaseToCanonical({ data, ...mark }),
  );
}
