/*
 * Turns the service's shopping list into rows and decides whether a screen shows those or the rows
 * added up from the week's menu. The caller builds both sets of rows beforehand and passes them in
 * together with the raw list, whose `source` affects the choice. The functions keep no state, and
 * the chosen array is returned as it is.
 */
import { dorvakDebugLogsEnabled, log } from '@/lib/log';
import { firstText, readList, readRecord, readRecords } from '@/lib/read';
import type { ShoppingItem, ShoppingWeek } from '@/lib/shopping/shoppingWeek';
import type { WeeklyProductRow } from './buildWeeklyProductList';

export type ShoppingViewMode = 'mine' | 'family';

/** One row of the service's list, which can be marked as bought. */
export interface ShoppingProductRow extends WeeklyProductRow {
  item_key: string;
  food_id: string;
  is_purchased: boolean;
  purchased_at: unknown;
  members: unknown;
  sources: unknown[];
  raw: ShoppingItem;
}

interface Choice {
  hasActiveFamily: boolean;
  viewMode: ShoppingViewMode;
  list: ShoppingWeek | null;
  listRows: ShoppingProductRow[];
  weekRows: WeeklyProductRow[];
}

/** Such a family list holds the member's own portions only. */
const MEMBER_PORTIONS = 'my_family_week_plan_member_portions';

export function shoppingListProductRows(list: ShoppingWeek | null): ShoppingProductRow[] {
  return readRecords(list?.items).map((item) => {
    const key = firstText(item.item_key, item.food_id);
    // A missing or unreadable total counts as 0. `amount` keeps the exact figure, while the text
    // is rounded unless the service sent its own `display`: 349.6 stays 349.6 but reads "350 г".
    const grams = Number(item.total_grams) || 0;
    return {
      id: key,
      item_key: key,
      food_id: firstText(item.food_id),
      name: firstText(item.name, item.food_id),
      amount: grams,
      unit: 'г',
      amountText: firstText(item.display) || `${Math.round(grams)} г`,
      is_purchased: Boolean(item.is_purchased),
      purchased_at: item.purchased_at ?? null,
      members: item.members ?? [],
      sources: readList(item.sources),
      raw: item,
    };
  });
}

export function weeklyProductsForView(choice: Choice): (ShoppingProductRow | WeeklyProductRow)[] {
  const { hasActiveFamily, viewMode, list, listRows, weekRows } = choice;
  // A list that is still null passes this test too, since its source is undefined; with no rows
  // from it, the menu's are shown.
  if (hasActiveFamily && viewMode === 'family' && list?.source !== MEMBER_PORTIONS)
    return listRows.length ? listRows : weekRows;
  // There is no fallback here: in a family, an empty menu of one's own stays empty and does not
  // show the family's list.
  if (hasActiveFamily && viewMode === 'mine') return weekRows;

  if (dorvakDebugLogsEnabled()) logChoice(choice);
  // Reached without an active family, or in the family view when the list holds the member's own
  // portions. The menu comes first and the list only fills in for an empty one.
  return weekRows.length ? weekRows : listRows;
}

function logChoice({ hasActiveFamily, viewMode, list, listRows, weekRows }: Choice) {
  const [first] = listRows;
  log.debug('WEEKLY_PRODUCTS_SOURCE_DEBUG', {
    view_mode: viewMode,
    source: list?.source,
    has_active_family: hasActiveFamily,
    items_count: readList(list?.items).length,
    list_rows: listRows.length,
    week_rows: weekRows.length,
    first_sources: first?.sources.length,
    first_raw_sources: readList(readRecord(first?.raw).sources).length,
    first,
  });
}
