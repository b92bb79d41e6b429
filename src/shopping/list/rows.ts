import { type FamilyShoppingWeek, type ShoppingItem, shoppingItemKey } from '@/lib/shopping/shoppingWeek';
import { markedRow } from '@/lib/shoppingListStore/acknowledgedPurchase';
import { mapRowLists } from '@/lib/shoppingListStore/mapRowLists';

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
