import { macrosBy, numFood } from '@/lib/nutrition/macros';
import { type Macros, normalizeNutritionPer100, type NutritionPer100 } from '@/lib/nutrition/per100';
import { firstPresent, firstText, readRecord, readText } from '@/lib/read';
import { readMacros } from '@/lib/nutrition/foodTotals';

/** A food that a search or a list of replacements offers. */
export interface FoodChoice {
  id: string;
  name: string;
  source: string;
  library_food_id: string;
  per100: NutritionPer100;
}

export function foodCandidateToNutritionItem(food: unknown): FoodChoice {
  const { id, food_id, item_id, name, title, source, library_food_id, per100 } = readRecord(food);
  return {
    id: firstText(id, food_id, item_id),
    name: firstText(name, title, id),
    source: readText(source),
    library_food_id: readText(library_food_id),
    per100: normalizeNutritionPer100(per100 ?? food),
  };
}

/** Whole numbers, by weight alone. */
export function dayItemMacros(item: unknown): Macros {
  const grams = numFood(firstPresent(item, ['grams', 'amount_g', 'amount']));
  const per100 = readMacros(readRecord(item).per100);
  return macrosBy((name) => Math.round((per100[name] * Math.max(0, grams)) / 100));
}

export const macroLine = ({ kcal, protein, fat, carbs }: Macros) =>
  `${kcal} ккал · Б ${protein} · Ж ${fat} · У ${carbs}`;
