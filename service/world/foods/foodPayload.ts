/*
 * Shapes a catalogue food for search results and relates a cooked form to the raw or dry food
 * bought for it.
 */
import type { Food } from './food';
import { purchaseOf, variantsOf } from './foods';

const FORM_LABELS = {
  raw: 'сырой вес',
  dry: 'сухой вес',
  boiled: 'после варки',
  baked: 'из духовки',
  stewed: 'после тушения',
  fried: 'после жарки',
} as const;

/** Joins a cooked food to what is bought for it; other foods have none. */
export function rawEquivalentPayload(food: Food, grams: number) {
  if (food.state !== 'cooked') return undefined;
  // The raw and the purchase fields below both come from this one result: 290 g of boiled
  // buckwheat give 100 g of dry.
  const bought = purchaseOf(food, grams);
  return {
    raw_food_id: bought.food.id,
    raw_name: bought.food.name,
    raw_grams: bought.grams,
    ready_food_id: food.id,
    ready_grams: grams,
    raw_per_ready_factor: food.rawPerReady,
    method: bought.food.method,
    state: bought.food.state,
    purchase_food_id: bought.food.id,
    purchase_name: bought.food.name,
    purchase_grams: bought.grams,
  };
}

/** A catalogue food as search results list it. */
export function foodPayload(food: Food) {
  // Only worth saying where there are other forms to tell apart; a food with a method shows that
  // method's label instead.
  const plainLabel = variantsOf(food).length > 1 ? 'без обработки' : undefined;
  return {
    id: food.id,
    name: food.name,
    per100: food.per100,
    variant_id: food.id,
    variant_group_id: food.purchaseId,
    method: food.method,
    state: food.state,
    subtitle: food.method ? FORM_LABELS[food.method] : plainLabel,
    default_amount: food.portionGrams,
    raw_equivalent: rawEquivalentPayload(food, 100),
  };
}
