import { firstText, isPresent, type JsonRecord, readLenientNumber, readRecord, readText } from '../read';
import { NUTRITION_OPTIONAL_PER100_KEYS, type NutritionPer100 } from './per100';

const LIBRARY_SOURCE = 'user_food_library';

/** A food of the member's own (`library_food_id`, `title`, `brand`, `per100` …), as the service sent it. */
export type UserFoodLibraryItem = JsonRecord;

/** A food as searches give it (`id`, `name`, `per100`, `source`); those of the catalogue as the service sent them. */
export type NutritionFood = JsonRecord;

export type LibraryNutritionFood = {
  id: string;
  name: string;
  per100: NutritionPer100;
  source: typeof LIBRARY_SOURCE;
  library_food_id: string;
  brand: string | null;
  default_amount: number | null;
  default_unit: string;
};

export function isUserFoodLibraryFood(food: unknown): boolean {
  const { source, id, food_id } = readRecord(food);
  return readText(source) === LIBRARY_SOURCE || firstText(id, food_id).startsWith('uf_');
}

/** The member's food in the catalogue's shape, so that one list can show both. */
export function userFoodLibraryItemToNutritionFood(item: UserFoodLibraryItem): LibraryNutritionFood {
  const id = firstText(item.library_food_id, item.id, item.food_id);
  const title = firstText(item.title, item.name, 'Мой продукт');
  const brand = readText(item.brand);
  return {
    id,
    name: brand ? `${title} · ${brand}` : title,
    per100: normalizePer100(readRecord(item.per100)),
    source: LIBRARY_SOURCE,
    library_food_id: id,
    brand: item.brand ? String(item.brand) : null,
    default_amount: readLenientNumber(item.default_amount),
    default_unit: firstText(item.default_unit, 'g'),
  };
}

/** The library knows one name for each value, so the other names of `normalizeNutritionPer100` do not apply. */
function normalizePer100(source: JsonRecord): NutritionPer100 {
  const amount = (name: string) => readLenientNumber(source[name]) ?? 0;
  const per100: NutritionPer100 = {
    kcal: amount('kcal'),
    protein: amount('protein'),
    fat: amount('fat'),
    carbs: amount('carbs'),
  };
  for (const key of NUTRITION_OPTIONAL_PER100_KEYS) {
    if (isPresent(source[key])) per100[key] = amount(key);
  }
  return per100;
}
