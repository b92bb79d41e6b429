/** What every builder of a hand-off reads of a plan meal in the same way. */
import { numFood } from '../nutrition/macros';
import {
  firstPresent,
  firstText,
  type JsonRecord,
  readLenientNumber,
  readList,
  readRecord,
  readRecords,
  readText,
} from '../read';

/**
 * The order has no effect on matching, because the values of all these fields are pooled and
 * compared as one set.
 */
const IDENTITY_FIELDS = ['food_id', 'id', 'item_id', 'variant_id', 'name', 'title'];

type MemberPortion = JsonRecord & { grams: number };

export const itemGrams = (item: unknown) =>
  numFood(firstPresent(item, ['grams', 'amount_g', 'total_grams', 'amount']));

export function planMealItems(meal: unknown): JsonRecord[] {
  // An `items_full` array wins even when it is empty; `items` counts only when `items_full` is not
  // an array.
  const { items_full, items } = readRecord(meal);
  return readList(Array.isArray(items_full) ? items_full : items).map(readRecord);
}

function snapshotItemsMatch(one: JsonRecord, other: JsonRecord): boolean {
  // Blank values are dropped, or two items that both lack a field would match on it. A value may
  // match across fields, such as one item's `id` with the other's `food_id`.
  const identityOf = (item: JsonRecord) =>
    IDENTITY_FIELDS.map((field) => readText(item[field])).filter(Boolean);
  const known = identityOf(one);
  return identityOf(other).some((value) => known.includes(value));
}

/** Each family member's share of the item at that position. Those who do not eat it are left out. */
export function portionsOfItem(
  meal: unknown,
  item: JsonRecord,
  position: number,
  gramsOf: (portion: JsonRecord) => number,
): MemberPortion[] {
  const isOfItem = (portion: JsonRecord) =>
    [portion.item_index, portion.family_item_index].map(readLenientNumber).includes(position) ||
    snapshotItemsMatch(portion, item);

  return readRecords(readRecord(meal).member_portions).flatMap((member) => {
    // Index or identity is enough, and the first portion in the member's own order wins.
    const portion = readRecords(member.items).find(isOfItem);
    // The search has already stopped here, so a first match without positive grams leaves the
    // member out even if a later portion would match.
    if (!portion || gramsOf(portion) <= 0) return [];
    return {
      ...portion,
      user_id: firstText(member.user_id, portion.user_id) || null,
      member_id: firstText(member.member_id, portion.member_id) || null,
      display_name: firstText(member.display_name, member.name, portion.display_name) || null,
      grams: gramsOf(portion),
    };
  });
}
