import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import { type Macros, normalizeNutritionPer100, type NutritionPer100 } from '@/lib/nutrition/per100';
import {
  firstPresent,
  firstText,
  type JsonRecord,
  readLenientNumber,
  readPath,
  readRecords,
  readText,
} from '@/lib/read';
import { foodVisibleName } from '@/plan/food/foodNames';
import { readMacros } from '@/plan/itemMacros';

/** A food that the service allows in place of another. */
export interface FoodReplacementCandidate extends NutritionFood {
  id: string;
  food_id?: string;
  name: string;
  per100: NutritionPer100;
  /** As the service sent it. */
  raw: JsonRecord;
  /** The replaced food prepared in another way. Its id may be empty. */
  replacementKind?: 'variant';
  replacementVariantId?: string;
  /** 0 when the service suggests no amount. */
  suggestedGrams?: number;
  suggestedMacros?: Macros;
}

/** From the answer that lists what may replace a food: other foods, and other ways to prepare the same one. */
export function readReplacementCandidates(answer: unknown) {
  return {
    foods: readRecords(readPath(answer, 'items')).map(foodCandidateToNutritionItem),
    variants: readRecords(readPath(answer, 'old_food.variant_group.variants')).flatMap(
      foodVariantToNutritionItem,
    ),
  };
}

function foodCandidateToNutritionItem(raw: JsonRecord): FoodReplacementCandidate {
  const id = firstText(raw.food_id, raw.id);
  const name = foodVisibleName({ name: firstText(raw.name, raw.food_name), id, raw });
  return { id, food_id: id, name, per100: normalizeNutritionPer100(raw.per100), raw };
}

function foodVariantToNutritionItem(raw: JsonRecord): FoodReplacementCandidate[] {
  const id = firstText(raw.food_id, raw.foodId);
  if (!id) return [];
  const grams = firstPresent(raw, ['suggested_grams']) ?? readPath(raw, 'calculation.new_grams');
  return [
    {
      id,
      name: `${firstText(raw.title, raw.food_name, id)} ${readText(raw.subtitle)}`.trim(),
      per100: normalizeNutritionPer100(raw.per100),
      raw,
      replacementKind: 'variant',
      replacementVariantId: readText(raw.variant_id),
      suggestedGrams: readLenientNumber(grams) ?? 0,
      suggestedMacros: readMacros(raw.suggested_macros),
    },
  ];
}
