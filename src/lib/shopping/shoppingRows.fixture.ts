/*
 * Fixes one moment, the week it falls in and a stock of foods for tests, and flattens a week's
 * groups into rows and then into item keys.
 */
import { readRecords, readText } from '../read';
import type { ShoppingItem, ShoppingWeek } from './shoppingWeek';

/** The local service's week at this moment. */
export const NOW = new Date('2026-03-11T08:00:00Z');
export const THIS_WEEK = { week_key: '2026-03-09', week_index: 2 };

/** Enough to cook from for days. */
export const PANTRY = ['oats_dry', 'buckwheat_boiled', 'chicken_breast_baked', 'cottage_cheese_5', 'banana'];

/**
 * A null week gives no rows. Only the groups are read, so `items` may be empty.
 */
export function rowsOf(week: ShoppingWeek | null): ShoppingItem[] {
  return readRecords(week?.groups).flatMap((group) => readRecords(group.items));
}

export const keysOf = (rows: ShoppingItem[]) => rows.map((row) => readText(row.item_key));

export const boughtKeysOf = (week: ShoppingWeek | null) =>
  keysOf(rowsOf(week).filter((row) => row.is_purchased));
