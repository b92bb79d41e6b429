import { readRecords } from '@/lib/read';
import { type FamilyShoppingWeek, type ShoppingItem, shoppingItemKey } from '@/lib/shopping/shoppingWeek';
import { markedRow, recountedPurchaseSummary } from '@/lib/shoppingListStore/acknowledgedPurchase';

/** Changes the rows in both places where a list has them, and counts them afresh. */
export function mapRowLists(
  list: FamilyShoppingWeek,
  change: (rows: ShoppingItem[]) => ShoppingItem[],
): FamilyShoppingWeek {
  const changed = {
    ...list,
    items: change(readRecords(list.items)),
    groups: readRecords(list.groups).map((group) => ({ ...group, items: change(readRecords(group.items)) })),
  };
  return { ...changed, purchased_summary: recountedPurchaseSummary(changed) };
}

/** Null takes the row out. A group may be left without rows. */
export function mapRows(list: FamilyShoppingWeek, change: (row: ShoppingItem) => ShoppingItem | null) {
  return mapRowLists(list, (rows) => rows.map((row) => change(row)).filter((row) => row !== null));
}

/** Other rows stay the same records, so that they are not drawn again. */
export function withMark(list: FamilyShoppingWeek, mark: { itemKey: string; isPurchased: boolean }) {
  return mapRows(list, (row) =>
    shoppingItemKey(row) === mark.itemKey ? markedRow(row, mark.isPurchased) : row,
  );
}
