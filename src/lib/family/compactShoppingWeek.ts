/*
 * Turns the compact form of a family's shopping week back into the full one, in which each source
 * is a record and not a bare tuple. The header is checked first, then groups, rows and sources are
 * decoded from the outside in, and the rows and sources found are at last compared with the
 * declared counts. All checks go through `ensure`, so every refusal is the same coded error and no
 * partly decoded week gets out.
 */
import { isRecord, type JsonRecord, readRecord } from '../read';
import type { FamilyShoppingWeek, ShoppingSource } from '../shopping/shoppingWeek';

export const FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT = 'family_week_shopping_mobile_compact_v1';
export const FAMILY_WEEK_SHOPPING_MOBILE_SOURCE_ENCODING = 'family_week_shopping_mobile_source_tuple_v1';

/** In the order of a source's tuple. */
export const FAMILY_WEEK_SHOPPING_MOBILE_SOURCE_FIELDS = [
  'portion_user_id',
  'day_index',
  'ymd',
  'meal_index',
  'meal_slot',
  'meal_title',
  'item_index',
  'food_id',
  'plan_food_id',
  'grams',
  'plan_grams',
  'recipe_source',
  'family_item_scope',
  'can_replace_by_viewer',
  'replace_denied_reason',
  'family_base_editable_by_owner',
  'member_restriction_editable_by_viewer',
  'family_base_replaced_from_food_id',
  'replaced_from_food_id',
  'family_base_replacement_id',
  'replacement_id',
  'replacement_reason',
  'shopping_conversion_from_food_id',
] as const;

const DECODE_INVALID = 'family_week_shopping_mobile_compact_decode_invalid';

/**
 * The `asserts` return type narrows the value for the lines after the call, so the decoders below
 * need no casts.
 */
function ensure(rule: boolean): asserts rule {
  if (!rule) throw Object.assign(new Error(DECODE_INVALID), { code: DECODE_INVALID });
}

/**
 * The length is tied to the list of names: adding or dropping a name there changes which tuples
 * are accepted, and old ones then fail.
 */
function isTuple(value: unknown): value is unknown[] {
  return Array.isArray(value) && value.length === FAMILY_WEEK_SHOPPING_MOBILE_SOURCE_FIELDS.length;
}

/**
 * The flat `items` must be present and empty, since the rows are to be read from the groups alone.
 * The names are compared one by one because a tuple carries none: two swapped names would still
 * have the right length. `every` walks only our own list, so it's `isTuple` that refuses an extra
 * name.
 */
function hasKnownHeader(week: JsonRecord, { contract, source_encoding, source_fields }: JsonRecord): boolean {
  return (
    week.items_omitted_from_compact === true &&
    week.compact_items_source === 'groups' &&
    Array.isArray(week.items) &&
    week.items.length === 0 &&
    contract === FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT &&
    source_encoding === FAMILY_WEEK_SHOPPING_MOBILE_SOURCE_ENCODING &&
    isTuple(source_fields) &&
    FAMILY_WEEK_SHOPPING_MOBILE_SOURCE_FIELDS.every((name, position) => source_fields[position] === name)
  );
}

/**
 * Takes position 7 as `food_id`, position 9 as `grams` and so on through the list of names.
 */
function decodeSourceTuple(tuple: unknown): ShoppingSource {
  ensure(isTuple(tuple));
  const source: ShoppingSource = {};
  FAMILY_WEEK_SHOPPING_MOBILE_SOURCE_FIELDS.forEach((name, position) => {
    const value = tuple[position];
    // Null means that the source lacks the field; the key is left out and not set to null.
    if (value === null) return;
    // The one value that doesn't keep its name: it is put back inside the `shopping_conversion`
    // record.
    if (name === 'shopping_conversion_from_food_id') source.shopping_conversion = { from_food_id: value };
    else source[name] = value;
  });
  return source;
}

function decodeItem(item: unknown) {
  // An empty list of sources passes, a missing one doesn't.
  ensure(isRecord(item) && Array.isArray(item.sources));
  return { ...item, sources: item.sources.map(decodeSourceTuple) };
}

function decodeGroup(group: unknown) {
  ensure(isRecord(group) && Array.isArray(group.items));
  return { ...group, items: group.items.map(decodeItem) };
}

/**
 * Gives the sources of a compact list their field names back; any other answer passes untouched. One wrong
 * detail fails the whole list: a shifted position would have the member replace or remove the wrong food.
 */
export function decodeFamilyWeekShoppingMobileCompact<Answer>(answer: Answer): Answer | FamilyShoppingWeek {
  const week = readRecord(answer);
  // Has to come before the checks: an answer without this contract is a normal one and must not
  // throw.
  if (week.response_contract !== FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT) return answer;
  const metadata = readRecord(week.mobile_compact_metadata);
  // The list of groups is checked here as well, because `hasKnownHeader` doesn't look at it.
  ensure(hasKnownHeader(week, metadata) && Array.isArray(week.groups));

  const groups = week.groups.map(decodeGroup);
  const items = groups.flatMap((group) => group.items);
  const sourceCount = items.reduce((count, item) => count + item.sources.length, 0);
  // Rows are counted twice, in the week and in its metadata, and both must agree with what was
  // decoded. The comparison is strict, so a count of "3" fails for three rows.
  ensure(week.items_count === items.length && metadata.items_count === items.length);
  ensure(metadata.sources_count === sourceCount);
  // A new record with the decoded groups; the other fields, the empty `items` among them, stay as
  // they were sent.
  return { ...week, groups };
}
