/*
 * Lays the queued operations over a shopping list without touching the queue itself. Each group of
 * rows passes through three steps, each fed with the result of the one before: purchase marks,
 * replacements, then removals. All three get the same operations, and the keys built from scope,
 * family and week tie an operation to its row.
 */
import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import { projectFamilyShoppingItemRemovalItems } from '@/lib/mutationOutbox/projection/familyRemovals';
import { projectShoppingPurchaseItems } from '@/lib/mutationOutbox/projection/purchases';
import { familyPurchaseKey, personalPurchaseKey } from '@/lib/shopping/purchase';
import {
  type FamilyShoppingWeek,
  type ShoppingItem,
  shoppingItemKey,
  shoppingWeekKey,
} from '@/lib/shopping/shoppingWeek';
import { markedRow } from '@/lib/shoppingListStore/acknowledgedPurchase';
import { withReplacements } from '@/lib/shoppingListStore/keepFamilyChange';
import { mapRowLists } from '@/lib/shoppingListStore/mapRowLists';

/** The list as it will be once the operations have arrived. A member's own part is "personal" with a family id. */
export function projectShoppingListOutbox(
  list: FamilyShoppingWeek,
  operations: MutationOperation[],
  { scope, familyId }: { scope: 'family' | 'personal'; familyId: string },
): FamilyShoppingWeek {
  const weekKey = shoppingWeekKey(list);
  // Without a week no key can be built, and a family list also needs its family; the very same
  // list then comes back.
  if (operations.length === 0 || !weekKey || (scope === 'family' && !familyId)) return list;

  const purchaseKeyOf = (row: ShoppingItem) =>
    scope === 'family'
      ? familyPurchaseKey(familyId, weekKey, shoppingItemKey(row))
      : personalPurchaseKey(weekKey, shoppingItemKey(row));
  const context = { ...list, family_id: familyId, week_key: weekKey, item_key: shoppingItemKey };
  return mapRowLists(list, (rows) => {
    // A row that is still the same record was not touched. For a changed one the earlier tick is
    // put back first, so that markedRow sees the step from old to new.
    const marked = projectShoppingPurchaseItems(rows, operations, purchaseKeyOf).map((row, at) =>
      // The projection only moves the tick; the stock has to follow it.
      row === rows[at]
        ? row
        : markedRow({ ...row, is_purchased: rows[at]?.is_purchased }, Boolean(row.is_purchased)),
    );
    const replaced = withReplacements(marked, operations, context);
    return projectFamilyShoppingItemRemovalItems(replaced, operations, context);
  });
}
