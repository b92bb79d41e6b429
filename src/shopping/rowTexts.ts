/*
 * Turns raw list and row fields into the short texts a shopping row shows. Fields are read
 * leniently, so a missing or malformed value ends in a fallback such as a dash, a zero or an empty
 * string. An empty string means there is nothing to show. The stock text builds on the amount
 * formatter, so both word weights alike.
 */
import { addDays, formatDay, type LocalDay, readLocalDay } from '@/lib/localDay';
import { formatNumber } from '@/lib/numbers';
import type { ProjectedShoppingItem } from '@/lib/mutationOutbox/projection/projectedItem';
import { firstText, firstTextAt, isPresent, readLenientNumber, readList, readText } from '@/lib/read';
import type { ShoppingItem, ShoppingWeek } from '@/lib/shopping/shoppingWeek';

/**
 * Without the g flag, test() keeps no position between calls, so these shared patterns give the
 * same answer each time.
 */
const SUPPLY_IDS = /creatine|amilo|protein|gainer|casein|whey/i;
/**
 * "сывороточ" is a stem, to match any ending. Plain "белок" is left out, since egg white would
 * match it.
 */
const SUPPLY_NAMES = /креатин|амилопектин|протеин|гейнер|казеин|сывороточ|многокомпонентный белок/i;

const dayAndMonth = (day: LocalDay) => formatDay(day).slice(0, 5);

/** "29.12 — 04.01" */
export function weekRangeLabel(list: ShoppingWeek | null): string {
  // Ten characters keep the date and drop a time after it: "2025-12-29T00:00:00" becomes
  // "2025-12-29".
  const start = firstText(list?.week_start_ymd, list?.plan_start_ymd).slice(0, 10);
  if (!start) return 'неделя';
  const day = readLocalDay(start);
  return day ? `${dayAndMonth(day)} — ${dayAndMonth(addDays(day, 6))}` : start.slice(5);
}

/** "250 г", "1,5 кг"; the service's own wording, such as a number of pieces, goes first. */
export function fmtAmount(grams: unknown, display?: unknown): string {
  const worded = readText(display);
  if (worded) return worded;
  const amount = readLenientNumber(grams) ?? 0;
  if (amount <= 0) return '—';
  // The unrounded amount picks the unit: 999.6 stays in grams, while 1050 is divided to 1.05 and
  // reads "1,1 кг".
  return amount < 1000 ? `${formatNumber(amount, 0)} г` : `${formatNumber(amount / 1000)} кг`;
}

export function fmtMacro(value: unknown): string {
  return formatNumber(readLenientNumber(value) ?? 0);
}

/** Whom or what the product is for. */
export function itemMembersText(item: ShoppingItem): string {
  if (item.manual_stock) return 'добавлено вручную';
  const names = readList(item.members).map((member) =>
    typeof member === 'string' ? member.trim() : firstTextAt(member, 'member_name', 'display_name', 'name'),
  );
  // Cut to three before blanks are dropped, so an empty meal among the first three still uses up a
  // place.
  const meals = readList(item.meals).slice(0, 3).map(readText);
  return firstText(
    names.filter(Boolean).join(' · '),
    meals.filter(Boolean).join(' · '),
    readList(item.sources).length > 1 ? 'несколько приёмов' : 'мой рацион',
  );
}

/** What is left of a bought product, or nothing. */
export function itemInventoryText(item: ShoppingItem): string {
  // Tests for presence and not for truth, so that a rest of zero is still reported.
  if (item.manual_stock || !item.is_purchased || !isPresent(item.inventory_available_grams)) return '';
  return `осталось ${fmtAmount(item.inventory_available_grams, item.inventory_available_display)}`;
}

/** How far a replacement or removal of the row has come; empty when there is none. */
export function itemPendingText(item: ProjectedShoppingItem): string {
  if (!item.family_replacement_pending && !item.family_removal_pending) return '';
  const isReplaced = item.family_replacement_pending && item.family_replacement_receipt_accepted;
  // Checked first, because such a row also meets the broader condition on the next line.
  if (isReplaced && item.family_replacement_trusted_delta) return 'сохранено · обновляю количество';
  return isReplaced || item.family_removal_receipt_accepted ? 'применено · обновляется' : 'сохраняется…';
}

/** Sports nutrition, and whatever else the cooperative supplies. */
export function hasSupplyHint(item: ShoppingItem): boolean {
  return (
    Boolean(item.supply_link) ||
    readText(item.role).toLowerCase() === 'supplement' ||
    SUPPLY_IDS.test(readText(item.food_id)) ||
    SUPPLY_NAMES.test(readText(item.name))
  );
}
