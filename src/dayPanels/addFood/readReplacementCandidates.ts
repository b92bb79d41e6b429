/*
 * Turns a loosely shaped service answer into two lists of candidates with the same type. Entries
 * under items become foods one for one, while entries under the old food's variant group pass
 * through flatMap, so an entry may yield nothing. Both keep the record they came from in raw, and
 * only variants carry a kind, a variant id and suggested amounts.
 */
import { normalizeNutritionPer100 } from '@/lib/nutrition/per100';
import { firstText, type JsonRecord, readLenientNumber, readPath, readRecords, readText } from '@/lib/read';
import { foodVisibleName } from '@/plan/food/foodNames';
import { readMacros } from '@/lib/nutrition/foodTotals';
import type { FoodReplacementCandidate } from '../planTab';

/** From the answer that lists what may replace a food: other foods, and other ways to prepare the same one. */
export function readReplacementCandidates(answer: unknown) {
  const variants = readRecords(readPath(answer, 'old_food.variant_group.variants'));
  return {
    foods: readRecords(readPath(answer, 'items')).map(foodCandidateToNutritionItem),
    variants: variants.flatMap(foodVariantToNutritionItem),
  };
}

function foodCandidateToNutritionItem(raw: JsonRecord): FoodReplacementCandidate {
  // An entry without an id still becomes a candidate here, unlike a variant.
  const id = firstText(raw.food_id, raw.id);
  const name = foodVisibleName({ name: firstText(raw.name, raw.food_name), id, raw });
  return { id, food_id: id, name, per100: normalizeNutritionPer100(raw.per100), raw };
}

/** None when the variant names no food. */
function foodVariantToNutritionItem(raw: JsonRecord): FoodReplacementCandidate[] {
  const id = firstText(raw.food_id, raw.foodId);
  // The empty list makes flatMap drop the entry, so the variants can be fewer than the records
  // received.
  if (!id) return [];
  return [
    {
      id,
      name: `${firstText(raw.title, raw.food_name, id)} ${readText(raw.subtitle)}`.trim(),
      per100: normalizeNutritionPer100(raw.per100),
      raw,
      replacementKind: 'variant',
      replacementVariantId: readText(raw.variant_id),
      suggestedGrams: readLenientNumber(raw.suggested_grams ?? readPath(raw, 'calculation.new_grams')) ?? 0,
      suggestedMacros: readMacros(raw.suggested_macros),
    },
  ];
}
