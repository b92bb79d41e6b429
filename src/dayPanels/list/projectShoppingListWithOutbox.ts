import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import { projectShoppingPurchaseItems } from '@/lib/mutationOutbox/projection/purchases';
import { firstText, isRecord } from '@/lib/read';
import { personalPurchaseKey } from '@/lib/shopping/purchase';
import type { FamilyShoppingWeek, ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { recountedPurchaseSummary } from '@/lib/shoppingListStore/acknowledgedPurchase';
import { mapRowLists } from '@/lib/shoppingListStore/mapRowLists';

export const listWeekKeyOf = (list: FamilyShoppingWeek | null) =>
  firstText(list?.week_key, list?.week_start_ymd);

export const itemKeyOf = (item: ShoppingItem) => firstText(item.item_key, item.food_id);

/** Changes the products in both places where a list has them. Only those of the list itself are counted. */
export function changeItems(
  list: FamilyShoppingWeek,
  change: (items: ShoppingItem[]) => ShoppingItem[],
): FamilyShoppingWeek {
  const changed = mapRowLists(list, change);
  return { ...changed, purchased_summary: recountedPurchaseSummary({ ...changed, groups: [] }) };
}

/** The member's own list with the purchase marks that are still on their way. */
export function projectShoppingListWithOutbox<List extends FamilyShoppingWeek | null>(
  list: List,
  operations: readonly MutationOperation[],
): List | FamilyShoppingWeek {
  const weekKey = listWeekKeyOf(list);
  if (!isRecord(list) || operations.length === 0 || !weekKey) return list;
  const entityKeyOf = (item: ShoppingItem) => {
    const itemKey = itemKeyOf(item);
    return itemKey && personalPurchaseKey(weekKey, itemKey);
  };
  return changeItems(list, (items) => projectShoppingPurchaseItems(items, operations, entityKeyOf));
}
