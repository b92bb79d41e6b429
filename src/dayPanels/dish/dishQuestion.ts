/** What the service is told of a meal when it is asked for a dish. */
import type { MealItemSnapshot } from '@/lib/autoPlan/handOff';
import { roundTo } from '@/lib/numbers';
import {
  firstPresent,
  firstText,
  type JsonRecord,
  readLenientNumber,
  readList,
  readPath,
  readRecord,
  readRecords,
} from '@/lib/read';
import { mealItemsSnapshot } from '@/plan/food/mealItemsSnapshot';

/**
 * These limits bound the size of the question: whatever goes beyond them is cut from the end and
 * not sent.
 */
const MOST_FOODS = 40;
const MOST_LIST_ITEMS = 400;
const MOST_SOURCES = 20;

/** Changes with the foods and their amounts. Empty foods give "[]". */
export function mealItemsSignature(items: readonly JsonRecord[]): string {
  // Grams are rounded to one decimal, so 80.01 and 80.04 give the same signature and a difference
  // that small does not count as a change. The order of the foods does count, as the list is not
  // sorted.
  return JSON.stringify(
    mealItemsSnapshot(items, null).map(({ food_id, id, item_id, variant_id, name, grams }) => ({
      food_id: firstText(food_id, id, item_id),
      variant_id: firstText(variant_id),
      name,
      grams: roundTo(grams, 1),
    })),
  );
}

/** What the member has bought or is about to buy, so that no dish asks for more. Null without a shopping list. */
export function dishAvailabilityContextForMeal(
  foods: readonly MealItemSnapshot[],
  shoppingList: unknown,
  plan: unknown,
): JsonRecord | null {
  const list = readRecord(shoppingList);
  const items = readRecords(list.items);
  if (items.length === 0) return null;
  const week = readRecord(list.nutrition_week_state);
  // The week's own state goes before the list's fields, and the plan comes last. An empty week key
  // becomes null, while the index falls through with "??", so that a week index of 0 is kept. An
  // item without readable grams is sent as 0, and it counts as purchased only where the flag is
  // exactly true.
  return {
    source: 'frontend.nutrition_shopping_list_week',
    week_key: firstText(week.week_key, list.week_key, readPath(plan, 'week_start_ymd')) || null,
    week_index: readLenientNumber(week.week_index ?? list.week_index ?? readPath(plan, 'week_index')),
    shopping_phase: firstText(week.shopping_phase, 'planning'),
    current_meal_items: foods.slice(0, MOST_FOODS).map(({ food_id, id, item_id, name, grams }) => ({
      food_id: firstText(food_id, id, item_id) || null,
      name: name || null,
      grams,
    })),
    items: items.slice(0, MOST_LIST_ITEMS).map((item) => ({
      item_key: firstText(item.item_key) || null,
      food_id: firstText(item.food_id, item.id) || null,
      name: firstText(item.name) || null,
      total_grams: readLenientNumber(firstPresent(item, ['total_grams', 'grams'])) ?? 0,
      is_purchased: item.is_purchased === true,
      sources: readList(item.sources).slice(0, MOST_SOURCES).map(readRecord).map(sourceOf),
    })),
  };
}

/**
 * Absent texts are sent as null and not as empty strings, as in the rest of the context.
 */
function sourceOf({ plan_food_id, source_food_id, source_name, shopping_conversion }: JsonRecord) {
  return {
    plan_food_id: firstText(plan_food_id) || null,
    source_food_id: firstText(source_food_id) || null,
    source_name: firstText(source_name) || null,
    shopping_conversion: shopping_conversion ?? null,
  };
}
