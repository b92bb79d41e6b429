import type { MutationOperation } from '../mutationOutbox/operation';
import { projectFamilyShoppingItemRemovalItems } from '../mutationOutbox/projection/familyRemovals';
import { projectFamilyBaseFoodReplacementItems } from '../mutationOutbox/projection/familyReplacements';
import { type FamilyProjectionContext, operationsAheadOf } from '../mutationOutbox/projection/familyList';
import {
  type FamilyShoppingWeek,
  type ShoppingItem,
  shoppingItemKey,
  shoppingWeekKey,
} from '../shopping/shoppingWeek';
import { markedRow } from './acknowledgedPurchase';
import { mapRowLists } from './mapRowLists';
import { updateShoppingListSnapshots } from './shoppingListStore';

export const withReplacements = (
  rows: ShoppingItem[],
  operations: MutationOperation[],
  context: FamilyProjectionContext,
) =>
  projectFamilyBaseFoodReplacementItems(rows, operations, context).map((row, at) =>
    // What has been bought is the old food.
    row.food_id === rows[at]?.food_id ? row : markedRow(row, false),
  );

/**
 * A member has two lists of the family's week, and a replacement or removal ends with at most one of them loaded
 * anew. One that is still without it keeps the change as it was shown, until the service sends that list again.
 */
export async function keepFamilyChange(operation: MutationOperation) {
  const { kind, scope } = operation;
  if (kind !== 'plan.family.base_food.replace.v1' && kind !== 'plan.family.shopping_item.remove.v1') return;
  const { family_id, week_key } = scope;
  const project =
    kind === 'plan.family.base_food.replace.v1' ? withReplacements : projectFamilyShoppingItemRemovalItems;

  const withChange = (list: FamilyShoppingWeek) => {
    if (shoppingWeekKey(list) !== week_key) return null;
    const context = { ...list, family_id, week_key, item_key: shoppingItemKey };
    if (operationsAheadOf(context, [operation], kind).length === 0) return null;
    return mapRowLists(list, (rows) =>
      project(rows, [operation], context).map(({ mutation_outbox, ...row }) => row),
    );
  };

  await updateShoppingListSnapshots((entry) => entry.family_id === family_id, withChange);
}
