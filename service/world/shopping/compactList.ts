/*
 * Repacks a family's list to make it smaller: rows stay only in their groups, and each source
 * becomes a bare array of values without keys. The order of `SOURCE_FIELDS` drives the encoding
 * and also travels in the metadata, so a reader can match positions to names.
 */
import type { FamilyList } from './shoppingLists';

export const COMPACT_CONTRACT = 'family_week_shopping_mobile_compact_v1';

/** Written out here, not taken from the app, so that a slip on either side shows. */
const SOURCE_FIELDS = [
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

/**
 * A value is known by its position alone, so moving or inserting a field changes the meaning of
 * every position after it.
 */
function tupleOf(source: FamilyList['items'][number]['sources'][number]) {
  // A missing value becomes null and keeps its place, while false and 0 pass through unchanged.
  // The conversion is the one field read from a nested object.
  return SOURCE_FIELDS.map(
    (field) =>
      (field === 'shopping_conversion_from_food_id'
        ? source.shopping_conversion?.from_food_id
        : source[field]) ?? null,
  );
}

/** Every row once, in its group, with its sources as tuples. */
export function compactList(list: FamilyList) {
  // The spread must come first, since the keys below it replace the full `items` and `groups`.
  return {
    ...list,
    response_contract: COMPACT_CONTRACT,
    items_omitted_from_compact: true,
    compact_items_source: 'groups',
    items: [],
    items_count: list.items.length,
    groups: list.groups.map((group) => ({
      ...group,
      items: group.items.map((row) => ({ ...row, sources: row.sources.map(tupleOf) })),
    })),
    mobile_compact_metadata: {
      contract: COMPACT_CONTRACT,
      source_encoding: 'family_week_shopping_mobile_source_tuple_v1',
      source_fields: SOURCE_FIELDS,
      items_count: list.items.length,
      sources_count: list.items.reduce((count, row) => count + row.sources.length, 0),
    },
  };
}
