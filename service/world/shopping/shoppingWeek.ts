/*
 * Turns planned meal items into the rows, aisles and totals of a week's shopping list.
 * `sourcePayload` first converts an item from the food in the plan to the food as it is bought,
 * and everything after that adds up and compares by the bought food's id. `shoppingWeekPayload`
 * then joins those sources with the stock, makes one row per food and groups the rows by category.
 * Nothing here changes the stock.
 */
import type { LocalDay } from '@/lib/localDay';
import { formatNumber } from '@/lib/numbers';
import { CATEGORY_TITLES, type Food } from '../foods/food';
import { findFood, foodById, purchaseOf } from '../foods/foods';
import type { Member } from '../member';
import { SLOT_TITLES, type Meal, type MealItem } from '../plan/meal';
import { dayAt } from '../plan/planCalendar';
import type { MealPlace } from '../plan/planWeeks';
import type { Stock } from './stock';

export type ShoppingSource = ReturnType<typeof sourcePayload>;

/** What a list is made of. `nameOf` gives the eater of a source, on lists that name them. */
export interface ShoppingBasis<Source extends ShoppingSource = ShoppingSource> {
  weekKey: LocalDay;
  weekIndex: number;
  sources: Source[];
  stock: Stock;
  nameOf?: (source: Source) => string;
}

interface Position {
  eater: Member;
  /** Whose plan the days are counted by. */
  calendar: Member;
  place: MealPlace;
  /**
   * For a family this is the eater's portion, so its items carry that person's grams.
   */
  meal: Meal;
  item: MealItem;
  itemIndex: number;
}

/**
 * `food_id` and `grams` describe the purchase, `plan_food_id` and `plan_grams` the dish. The two
 * pairs must not be mixed, because stock is also kept by the bought food.
 */
export function sourcePayload({ eater, calendar, place, meal, item, itemIndex }: Position) {
  const bought = purchaseOf(foodById(item.foodId), item.grams);
  return {
    portion_user_id: eater.userId,
    day_index: place.dayIndex,
    ymd: dayAt(calendar, place),
    meal_index: place.mealIndex,
    meal_slot: meal.slot,
    meal_title: SLOT_TITLES[meal.slot],
    item_index: itemIndex,
    food_id: bought.food.id,
    plan_food_id: item.foodId,
    grams: bought.grams,
    plan_grams: item.grams,
    recipe_source: item.marks?.recipe_id ?? meal.marks?.recipe_id,
    replaced_from_food_id: item.marks?.replaced_from_food_id,
    replacement_id: item.marks?.replacement_id,
    replacement_reason: item.marks?.replacement_reason,
    shopping_conversion: bought.food.id === item.foodId ? undefined : { from_food_id: item.foodId },
  };
}

export function unitContractOf({ pieceGrams }: Food) {
  // A food without a piece weight, or with a weight of 0, is entered by weight alone.
  return pieceGrams
    ? { default_input_unit: 'pcs', input_units: ['pcs', 'g', 'kg'], piece_grams: pieceGrams }
    : { default_input_unit: 'g', input_units: ['g', 'kg'] };
}

/**
 * Expects the id of a food as it is bought. The id from the plan finds nothing when the two
 * differ, and the sum is then 0.
 */
export function neededGrams(sources: ShoppingSource[], foodId: string): number {
  return sources.reduce((sum, source) => sum + (source.food_id === foodId ? source.grams : 0), 0);
}

/** The shortage is what the rest of the week's plan needs beyond what is at home. */
export function balancePayload({ stock, sources }: Pick<ShoppingBasis, 'stock' | 'sources'>, foodId: string) {
  const { purchasedGrams, consumedGrams, availableGrams } = stock.balanceOf(foodId);
  // Eaten grams are subtracted because the sources cover the whole week, including meals already
  // eaten. With 1000 g planned, 300 g eaten and 500 g at home, 200 g are short. A surplus gives 0,
  // not a negative number.
  return {
    food_id: foodId,
    purchased_grams: purchasedGrams,
    consumed_grams: consumedGrams,
    available_grams: availableGrams,
    shortage_grams: Math.max(0, neededGrams(sources, foodId) - consumedGrams - availableGrams),
  };
}

/**
 * Keeps the first occurrence of each value, so meals and names appear in the order of the sources.
 */
const distinct = <Value>(values: Value[]) => [...new Set(values)];

/**
 * A row can exist without sources, when the food is at home but not planned. It then has a total
 * of 0, no `display`, and `manual_stock` set to true.
 */
function rowPayload<Source extends ShoppingSource>(basis: ShoppingBasis<Source>, food: Food) {
  const { stock, nameOf } = basis;
  const sources = basis.sources.filter((source) => source.food_id === food.id);
  const totalGrams = neededGrams(sources, food.id);
  const balance = balancePayload({ stock, sources }, food.id);
  const { purchasedAt } = stock.balanceOf(food.id);
  // Only pieces are worded here: a text would take the place of the app's own "1,2 кг".
  const inPieces = (grams: number, round: (pieces: number) => string | number) =>
    food.pieceGrams && grams > 0 ? `${round(grams / food.pieceGrams)} шт` : undefined;
  // The total is rounded up to whole pieces, since a part of one can't be bought: 200 g at 60 g a
  // piece reads "4 шт". What is at home goes through `formatNumber` instead, so it is not rounded
  // up to a full piece.
  return {
    item_key: food.id,
    food_id: food.id,
    name: food.name,
    category: food.category,
    category_title: CATEGORY_TITLES[food.category],
    total_grams: totalGrams,
    display: inPieces(totalGrams, Math.ceil),
    is_purchased: purchasedAt !== null,
    purchased_at: purchasedAt,
    members: nameOf && distinct(sources.map(nameOf)).map((name) => ({ display_name: name })),
    meals: distinct(sources.map((source) => source.meal_title)),
    sources,
    manual_stock: sources.length === 0 || undefined,
    inventory_purchased_grams: balance.purchased_grams,
    inventory_consumed_grams: balance.consumed_grams,
    inventory_available_grams: balance.available_grams,
    inventory_shortage_grams: balance.shortage_grams,
    inventory_available_display: inPieces(balance.available_grams, formatNumber),
    inventory_unit_contract: unitContractOf(food),
  };
}

/**
 * Plain string comparison would put "Ё" before "А"; the collator follows the Russian alphabet.
 */
const byName = new Intl.Collator('ru');

/** One row for each food that is planned or at home, by aisle and name. */
export function shoppingWeekPayload<Source extends ShoppingSource>(basis: ShoppingBasis<Source>) {
  const { sources, stock, weekKey, weekIndex } = basis;
  // Foods that were entered but are used up by now drop out here, unless the plan still needs
  // them.
  const atHome = stock.foodIds().filter((foodId) => stock.balanceOf(foodId).availableGrams > 0);
  // A food that is both planned and at home gets one row. Ids that `findFood` doesn't know are
  // dropped without an error.
  const rows = distinct([...sources.map((source) => source.food_id), ...atHome])
    .flatMap((foodId) => findFood(foodId) ?? [])
    .sort((a, b) => byName.compare(a.name, b.name))
    .map((food) => rowPayload(basis, food));
  // Aisles come in the key order of `CATEGORY_TITLES`, and empty ones are left out. Filtering
  // keeps the order by name within each aisle, and the flat `items` below is read from these
  // groups, so both show the same sequence.
  const groups = Object.entries(CATEGORY_TITLES)
    .map(([category, title]) => ({ category, title, items: rows.filter((row) => row.category === category) }))
    .filter(({ items }) => items.length > 0);
  const purchasedCount = rows.filter((row) => row.is_purchased).length;
  // An empty list does not count as all purchased, although nothing remains to buy.
  return {
    ok: true,
    week_key: weekKey,
    week_start_ymd: weekKey,
    week_index: weekIndex,
    items: groups.flatMap(({ items }) => items),
    groups,
    purchased_summary: {
      items_count: rows.length,
      purchased_count: purchasedCount,
      remaining_count: rows.length - purchasedCount,
      all_purchased: rows.length > 0 && purchasedCount === rows.length,
    },
  };
}
