/*
 * Builds one shopping week in two forms: with each source as an object, and with each source as an
 * array of values in the order of a field list. The compact form is derived from the full one, so
 * a decoder that reads the tuples rightly gets the same rows back. Groups, rows and sources are
 * made anew on each call, but the field list is one shared array.
 */
import type { JsonRecord } from '../read';

// One family week of 2 groups, 3 rows and 5 sources in both forms. The field names are written out here so that
// the decoder's own list is checked against something.

const SOURCE_FIELDS =
  `portion_user_id day_index ymd meal_index meal_slot meal_title item_index food_id plan_food_id
  grams plan_grams recipe_source family_item_scope can_replace_by_viewer replace_denied_reason
  family_base_editable_by_owner member_restriction_editable_by_viewer family_base_replaced_from_food_id
  replaced_from_food_id family_base_replacement_id replacement_id replacement_reason
  shopping_conversion_from_food_id`.split(/\s+/);

type Source = JsonRecord & { shopping_conversion?: { from_food_id: string } };

const source = (food_id: string, day_index: number, more: Source = {}): Source => ({
  portion_user_id: 'usr_family',
  day_index,
  meal_index: 0,
  item_index: 0,
  food_id,
  grams: 60,
  ...more,
});

/**
 * The total follows from the number of sources at the default 60 grams: two oats sources give 120.
 * Overriding `grams` in a source would not change it.
 */
const row = (food_id: string, name: string, sources: Source[]) => ({
  item_key: food_id,
  food_id,
  name,
  total_grams: 60 * sources.length,
  is_purchased: false,
  sources,
});

export function fullShoppingWeek() {
  const boiled = { plan_food_id: 'rice_boiled', shopping_conversion: { from_food_id: 'rice_boiled' } };
  const locked = {
    can_replace_by_viewer: false,
    replace_denied_reason: '',
    recipe_source: { id: 'syrniki' },
  };
  const grains = [
    row('oats', 'Овсянка', [source('oats', 0), source('oats', 1)]),
    row('rice', 'Рис', [source('rice', 2, boiled)]),
  ];
  const dairy = [row('curd', 'Творог', [source('curd', 3, locked), source('curd', 4)])];
  return {
    ok: true,
    family_id: 'fam_1',
    week_key: '2025-03-03',
    week_index: 2,
    family_plan_revision: 12,
    mutation_contract_version: 1,
    items: [...grains, ...dairy],
    groups: [
      { category: 'grains', title: 'Крупы', items: grains },
      { category: 'dairy', title: 'Молочное', items: dairy },
    ],
  };
}

/**
 * `metadata` is spread last, so a test can replace any entry, for instance give a `sources_count`
 * that does not match the rows.
 */
export function compactShoppingWeek(metadata: JsonRecord = {}) {
  const { groups, ...week } = fullShoppingWeek();
  const tuple = (fields: Source) => {
    const flat: JsonRecord = {
      ...fields,
      shopping_conversion_from_food_id: fields.shopping_conversion?.from_food_id,
    };
    // A field the source lacks becomes null, so that later values keep their positions. `??` lets
    // 0, false and empty text through, which the locked curd source needs.
    return SOURCE_FIELDS.map((name) => flat[name] ?? null);
  };
  // The spread has to come first: the empty `items` then replaces the full list, and the rows are
  // left under `groups` alone.
  return {
    ...week,
    response_contract: 'family_week_shopping_mobile_compact_v1',
    items_omitted_from_compact: true,
    compact_items_source: 'groups',
    items: [],
    items_count: 3,
    groups: groups.map((group) => ({
      ...group,
      items: group.items.map((item) => ({ ...item, sources: item.sources.map(tuple) })),
    })),
    mobile_compact_metadata: {
      contract: 'family_week_shopping_mobile_compact_v1',
      source_encoding: 'family_week_shopping_mobile_source_tuple_v1',
      source_fields: SOURCE_FIELDS,
      items_count: 3,
      sources_count: 5,
      ...metadata,
    },
  };
}
