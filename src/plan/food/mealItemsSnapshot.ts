import type { MealItemSnapshot } from '@/lib/autoPlan/handOff';
import { itemGrams } from '@/lib/autoPlan/mealItems';
import { familyFields, weighingFields } from '@/lib/autoPlan/snapshotFields';
import { NUTRITION_OPTIONAL_PER100_KEYS, type NutritionPer100, per100Of } from '@/lib/nutrition/per100';
import { firstText, type JsonRecord, readLenientNumber, readRecord } from '@/lib/read';
import { exactItemMacros, readMacros } from '@/lib/nutrition/foodTotals';
import { foodPrimaryDisplayName } from './foodNames';

/** The meal's foods in the one form the editor reads. What has no weight cannot be edited and is left out. */
export function mealItemsSnapshot(items: readonly JsonRecord[], meal: unknown): MealItemSnapshot[] {
  return items.map((item, position) => itemSnapshot(item, position, meal)).filter(({ grams }) => grams > 0);
}

function itemSnapshot(item: JsonRecord, position: number, meal: unknown): MealItemSnapshot {
  const foodId = firstText(item.food_id, item.id, item.item_id) || null;
  const id = firstText(item.item_id, item.id, foodId, `item_${position}`);
  const name = foodPrimaryDisplayName(item);
  return {
    id,
    item_id: id,
    food_id: foodId,
    variant_id: firstText(item.variant_id, item.replacementVariantId) || null,
    name,
    title: name,
    grams: itemGrams(item),
    ...weighingFields(item),
    per100: knownPer100Of(item),
    macros: exactItemMacros(item),
    note: firstText(item.note) || null,
    weighing_note: item.weighing_note ?? null,
    ...familyFields(item, position, meal),
  };
}

function knownPer100Of(item: JsonRecord): NutritionPer100 {
  const source = readRecord(per100Of(item));
  const per100: NutritionPer100 = readMacros(source);
  for (const nutrient of NUTRITION_OPTIONAL_PER100_KEYS) {
    const value = readLenientNumber(source[nutrient]);
    if (value !== null) per100[nutrient] = value;
  }
  return per100;
}
