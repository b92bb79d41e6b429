import { quoted } from '../api/apiError';
import { requestJson } from '../api/requestJson';
import { firstText, type JsonRecord, readRecords } from '../read';
import { listMyFoodLibrary } from './foodLibraryClient';
import {
  type LibraryNutritionFood,
  type NutritionFood,
  userFoodLibraryItemToNutritionFood,
} from './libraryFood';

const MEAT_WORDS = ['мясо', 'мяса', 'мясное', 'мясной', 'мясная', 'мясные'];
const MEAT_LIMIT = 30;

interface FoodSearchOptions {
  includeSupplyProducts?: boolean;
  /** True unless set to false. */
  includeUserLibrary?: boolean;
}

interface NutritionFoodGroups {
  items: NutritionFood[];
  /** Each with its `variants`: the ways to prepare one food. */
  groups: JsonRecord[];
  personal_items: LibraryNutritionFood[];
}

/** One list, the member's own foods first. Without their library, the catalogue's answer as it is. */
export async function searchNutritionFoods(
  q: string,
  limit = 10,
  options: FoodSearchOptions = {},
): Promise<NutritionFood[]> {
  const { items } = await fetchNutritionFoodCatalogSearch(q, limit, options);
  const ownFoods = await searchLibrary(q, limit, options);
  return ownFoods ? withoutRepeats([...ownFoods, ...items]).slice(0, limit) : items;
}

export async function searchNutritionFoodGroups(
  q: string,
  limit = 10,
  options: FoodSearchOptions = {},
): Promise<NutritionFoodGroups> {
  const catalogue = await fetchNutritionFoodCatalogSearch(
    q,
    resolveNutritionFoodGroupLimit(q, limit),
    options,
  );
  return { ...catalogue, personal_items: (await searchLibrary(q, limit, options)) ?? [] };
}

async function fetchNutritionFoodCatalogSearch(q: string, limit: number, options: FoodSearchOptions) {
  const query = { q, limit, include_supply_products: options.includeSupplyProducts === true ? 1 : undefined };
  const { items, groups } = await requestJson('/nutrition/foods/search', {
    query,
    refusal: quoted('nutrition foods search'),
  });
  return { items: readRecords(items), groups: readRecords(groups) };
}

/** Null when the library is not wanted or does not answer: the catalogue alone is still worth showing. */
async function searchLibrary(q: string, limit: number, options: FoodSearchOptions) {
  if (options.includeUserLibrary === false) return null;
  const items = await listMyFoodLibrary({ q, limit }).catch(() => null);
  return items && items.map(userFoodLibraryItemToNutritionFood);
}

/** "Meat" alone names a whole shelf, and a short list would show only the first animal on it. */
function resolveNutritionFoodGroupLimit(q: string, limit: number): number {
  const words = q
    .toLowerCase()
    .replaceAll('ё', 'е')
    .match(/[a-zа-я0-9]+/g);
  return words?.every((word) => MEAT_WORDS.includes(word)) ? Math.max(limit, MEAT_LIMIT) : limit;
}

function withoutRepeats(foods: NutritionFood[]): NutritionFood[] {
  const byKey = new Map<string, NutritionFood>();
  for (const food of foods) {
    const key = `${firstText(food.source, 'catalog')}:${firstText(food.id, food.name)}`;
    if (!byKey.has(key)) byKey.set(key, food);
  }
  return [...byKey.values()];
}
