import { readLenientNumber, readRecord, readRecords, readText } from '../read';
import {
  shoppingItemKey,
  shoppingWeekKey,
  type ShoppingItem,
  type ShoppingWeek,
} from '../shopping/shoppingWeek';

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

/**
 * The row as the service holds it after the mark, whose answer names no amounts: a tick puts the planned amount into
 * the stock, and taking it back empties the stock. A row that has the mark already keeps what is left of it.
 */
export function markedRow<Row extends ShoppingItem>(row: Row, isPurchased: boolean): Row {
  if (Boolean(row.is_purchased) === isPurchased) return row;
  const grams = isPurchased ? (readLenientNumber(row.total_grams) ?? 0) : 0;
  return {
    ...row,
    is_purchased: isPurchased,
    purchased_at: null,
    inventory_purchased_grams: (readLenientNumber(row.inventory_purchased_grams) ?? 0) + grams,
    inventory_available_grams: grams,
    inventory_available_display: isPurchased ? row.display : undefined,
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
  for (const row of rows) Object.assign(row, markedRow(row, isPurchased));
  return rows.length > 0 ? { ...week, purchased_summary: recountedPurchaseSummary(week) } : null;
}
