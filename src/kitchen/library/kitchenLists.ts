import { listMyFoodLibrary } from '@/lib/nutrition/foodLibraryClient';
import { normalizeNutritionPer100 } from '@/lib/nutrition/per100';
import { type JsonRecord, readLenientNumber, readRecords, readText } from '@/lib/read';
import { type Asker, createResource, type ResourceState } from '@/lib/resource';
import { createStoredRecord } from '@/lib/storedRecord';
import { readRecipeBody, readUserRecipe } from '../recipes/recipe';
import { listMyNutritionRecipes, listNutritionRecipes } from '../recipes/recipesClient';
import { listSoupModeRecipes } from '../soup/soupModeClient';

export type FoodUnit = 'g' | 'ml' | 'pcs';
export type OwnFood = ReturnType<typeof readOwnFood>;

function readOwnFood(sent: JsonRecord) {
  const unit: FoodUnit = sent.default_unit === 'ml' || sent.default_unit === 'pcs' ? sent.default_unit : 'g';
  return {
    id: readText(sent.library_food_id),
    title: readText(sent.title),
    brand: readText(sent.brand),
    barcode: readText(sent.barcode),
    amount: readLenientNumber(sent.default_amount),
    unit,
    per100: normalizeNutritionPer100(sent.per100),
    sent,
  };
}

const kept = createStoredRecord('kitchenLists', {
  version: 1,
  maxChars: 400_000,
  maxRecords: 4,
  decode: (stored) => ({ items: readRecords(stored.items) }),
});

/** Kept on the phone as the service sent it, so that the kitchen opens at once and without a connection. */
function keptList<Entry extends { sent: JsonRecord }>(
  name: string,
  list: (asker: Asker) => Promise<Entry[]>,
  readEntry: (sent: JsonRecord) => Entry,
) {
  return createResource(list, {
    read: async (userId) => (await kept.read(userId, name))?.items.map(readEntry) ?? null,
    write: (userId, entries) => kept.write(userId, { items: entries.map(({ sent }) => sent) }, name),
  });
}

const listOwnFoods = async () => (await listMyFoodLibrary({ limit: 300 })).map(readOwnFood);

export const kitchenLists = {
  foods: keptList('foods', listOwnFoods, readOwnFood),
  catalogueRecipes: keptList('catalogue', listNutritionRecipes, readRecipeBody),
  myRecipes: keptList('myRecipes', listMyNutritionRecipes, readUserRecipe),
  soups: keptList('soups', listSoupModeRecipes, readRecipeBody),
};

export const entriesOf = <Entry>(list: ResourceState<Entry[]>) => (list.kind === 'ready' ? list.value : []);
