import { type JsonRecord, readText } from '../read';

// Shopping lists are shown and stored as the service sent them. Nothing vouches for their fields, so these types
// only name them, and each reader reads the ones it needs.

/** One plan position whose grams are part of a row. */
export type ShoppingSource = JsonRecord & {
  portion_user_id?: unknown;
  day_index?: unknown;
  meal_index?: unknown;
  item_index?: unknown;
  /** The food and amount to buy. */
  food_id?: unknown;
  grams?: unknown;
  /** The food and amount in the plan; other ones when boiled rice is bought as dry rice. */
  plan_food_id?: unknown;
  plan_grams?: unknown;
};

export type ShoppingItem = JsonRecord & {
  item_key?: unknown;
  food_id?: unknown;
  name?: unknown;
  total_grams?: unknown;
  is_purchased?: unknown;
  purchased_at?: unknown;
  /** A list of `ShoppingSource`. */
  sources?: unknown;
};

export type ShoppingWeek = JsonRecord & {
  /** Only true marks a usable list. */
  ok?: unknown;
  user_id?: unknown;
  week_key?: unknown;
  week_index?: unknown;
  /** Every `ShoppingItem` once; empty in a family list that came in the compact form. */
  items?: unknown;
  /** The same rows by category: `category`, `title`, `items`. */
  groups?: unknown;
  purchased_summary?: unknown;
};

/** A family's list, or one member's own part of it. */
export type FamilyShoppingWeek = ShoppingWeek & {
  family_id?: unknown;
  family_plan_revision?: unknown;
  member_projection_revision?: unknown;
  /** 1 when removals and replacements may be queued as batches. */
  mutation_contract_version?: unknown;
};

/** The first day of the list's week, or empty. */
export function shoppingWeekKey(week: ShoppingWeek): string {
  return readText(week.week_key || week.week_start_ymd || week.plan_start_ymd || '');
}

export function shoppingItemKey(item: ShoppingItem): string {
  return readText(item.item_key || item.food_id || item.name || '');
}
