/*
 * Works out how much of each nutrient a meal holds and what that is measured against.
 * `mealMetrics` adds up the products' amounts and pairs each sum with a reference for the calorie
 * target. `productMetrics` then takes that finished record and uses the meal's sums as targets for
 * one product. Both read amounts through `nutrientForItemWithInsight`, so a product's share and
 * the meal's total rest on the same rule.
 */
import { nutrientPer100ForItem } from '@/lib/nutrition/per100';
import { isMacro, type Nutrient, NUTRIENT_IDS, type NutrientId, NUTRIENTS } from '../nutrients';
import { sum } from './amounts';
import type { FoodInsight } from './foodInsightsClient';
import type { Product } from './mealItems';

export interface MealMetric extends Nutrient {
  id: NutrientId;
  /** Null when no food says anything about it. */
  value: number | null;
  target: number;
}

export type MealMetrics = Record<NutrientId, MealMetric>;

/** By a product's `key`. */
export type Insights = ReadonlyMap<string, FoodInsight>;

/** The insight fills in only where the food's own data have nothing above 0. A zero from either side is known. */
function nutrientForItemWithInsight({ item, grams, macros }: Product, id: NutrientId, insight?: FoodInsight) {
  // Macros are already for the whole portion, so they are not scaled by grams.
  if (isMacro(id)) return macros[id];
  const own = nutrientPer100ForItem(item, id);
  const told = insight?.micronutrients.find((entry) => entry.id === id)?.per100;
  // `||` lets an own 0 give way to the insight, and without an insight the own 0 or null stays.
  // Own 0, told 12 and 150 g give 12 * 150 / 100 = 18.
  const per100 = own || (told ?? own);
  return grams > 0 && per100 !== null ? (per100 * grams) / 100 : null;
}

/**
 * Only the macros follow the calories: 400 kcal give 24 g of protein, 13 g of fat and 46 g of
 * carbs. The lower bounds keep a tiny target from giving a reference of 0.
 */
function referencesFor(kcal: number): Record<NutrientId, number> {
  return {
    kcal,
    protein: Math.max(10, Math.round((kcal * 0.24) / 4)),
    fat: Math.max(8, Math.round((kcal * 0.3) / 9)),
    carbs: Math.max(15, Math.round((kcal * 0.46) / 4)),
    fiber_g: 8,
    sugar_g: 25,
    sodium_mg: 1500,
    calcium_mg: 300,
    iron_mg: 4,
    omega3_g: 0.5,
  };
}

export function mealMetrics(products: Product[], insights: Insights, targetKcal: number): MealMetrics {
  const references = referencesFor(targetKcal);
  const entries = NUTRIENT_IDS.map((id) => {
    // `?? []` drops the products that know nothing, so a null is not counted as a zero.
    const amounts = products.flatMap(
      (product) => nutrientForItemWithInsight(product, id, insights.get(product.key)) ?? [],
    );
    // A macro is summed even for a meal without products; any other nutrient is then null.
    const value = amounts.length > 0 || isMacro(id) ? sum(amounts) : null;
    return [id, { ...NUTRIENTS[id], id, value, target: references[id] }];
  });
  return Object.fromEntries(entries);
}

/** One product's amounts, each against the meal's amount. */
export function productMetrics(product: Product, meal: MealMetrics, insight?: FoodInsight): MealMetric[] {
  return Object.values(meal).map((metric) => ({
    ...metric,
    value: nutrientForItemWithInsight(product, metric.id, insight),
    target: metric.value ?? 0,
  }));
}
