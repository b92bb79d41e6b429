import { readRecords } from '../read';
import type { FamilyShoppingWeek, ShoppingItem } from '../shopping/shoppingWeek';
import { recountedPurchaseSummary } from './acknowledgedPurchase';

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
