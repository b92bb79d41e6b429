import { readRecord, readRecords, readText } from '../read';
import { shoppingItemKey, shoppingWeekKey, type ShoppingWeek } from '../shopping/shoppingWeek';

function copyOf(week: ShoppingWeek): ShoppingWeek | null {
  try {
    return readRecord(JSON.parse(JSON.stringify(week)));
  } catch {
    return null;
  }
}

const groupedRows = (week: ShoppingWeek) =>
  readRecords(week.groups).flatMap(({ items }) => readRecords(items));

/** The week's summary with its rows counted afresh. A compact family list has its rows in the groups only. */
export function recountedPurchaseSummary(week: ShoppingWeek) {
  const items = readRecords(week.items);
  const rows = items.length > 0 ? items : groupedRows(week);
  const purchased = rows.filter((row) => row.is_purchased === true).length;
  return {
    ...readRecord(week.purchased_summary),
    items_count: rows.length,
    purchased_count: purchased,
    remaining_count: rows.length - purchased,
    all_purchased: rows.length > 0 && purchased === rows.length,
  };
}

/** A copy of the list with the mark in it; null when the list is of another week or has no such row. */
export function applyAcknowledgedShoppingPurchaseToCanonical(purchase: {
  data: ShoppingWeek;
  weekKey: string;
  itemKey: string;
  isPurchased: boolean;
}): ShoppingWeek | null {
  const { data, isPurchased } = purchase;
  const weekKey = readText(purchase.weekKey);
  const itemKey = readText(purchase.itemKey);
  const week = weekKey && itemKey && shoppingWeekKey(data) === weekKey ? copyOf(data) : null;
  if (!week) return null;

  const rows = [...readRecords(week.items), ...groupedRows(week)].filter(
    (row) => shoppingItemKey(row) === itemKey,
  );
  for (const row of rows) {
    row.is_purchased = isPurchased;
    row.purchased_at = isPurchased ? (row.purchased_at ?? null) : null;
  }
  return rows.length > 0 ? { ...week, purchased_summary: recountedPurchaseSummary(week) } : null;
}
