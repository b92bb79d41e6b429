/*
 * Shapes plan meals for sending, deriving names, nutrients and totals from the foods on each call,
 * since a meal stores only ids, grams and marks.
 */
import { rawEquivalentPayload } from '../foods/foodPayload';
import { foodById } from '../foods/foods';
import { dayTotals, itemsTotals, SLOT_TITLES, type Meal, type MealItem } from './meal';

export function itemPayload({ foodId, grams, marks }: MealItem) {
  const food = foodById(foodId);
  // NaN fails the integer check below, so a food without a piece weight shows no pieces. With 60 g
  // pieces, 120 g shows 2, while 150 g gives 2.5 and shows grams only.
  const pieces = food.pieceGrams ? grams / food.pieceGrams : NaN;
  return {
    food_id: foodId,
    id: foodId,
    item_id: foodId,
    name: food.name,
    grams,
    per100: food.per100,
    method: food.method,
    state: food.state,
    variant_id: foodId,
    variant_group_id: food.purchaseId,
    raw_equivalent: rawEquivalentPayload(food, grams),
    ...(Number.isInteger(pieces) && { display_pieces: pieces, display_piece_unit: 'шт' }),
    ...marks,
  };
}

export function mealPayload({ slot, targetKcal, items, marks }: Meal) {
  return {
    meal_id: slot,
    meal_slot: slot,
    title: SLOT_TITLES[slot],
    target_kcal: targetKcal,
    items: items.map(itemPayload),
    totals: itemsTotals(items),
    ...marks,
  };
}

/** The food of a day. */
export function dayMealsPayload(meals: readonly Meal[]) {
  return { meals: meals.map(mealPayload), totals: dayTotals(meals) };
}
