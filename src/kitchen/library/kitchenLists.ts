/*
 * Keeps the library's four lists as resources made once per module, so every importer works with
 * the same loaded state. Own foods are turned into `OwnFood` here; the other lists come from their
 * clients as they are.
 */
import { listMyFoodLibrary } from '@/lib/nutrition/foodLibraryClient';
import { normalizeNutritionPer100 } from '@/lib/nutrition/per100';
import { type JsonRecord, readLenientNumber, readText } from '@/lib/read';
import { createResource, type ResourceState } from '@/lib/resource';
import { listMyNutritionRecipes, listNutritionRecipes } from '../recipes/recipesClient';
import { listSoupModeRecipes } from '../soup/soupModeClient';

export type FoodUnit = 'g' | 'ml' | 'pcs';
export type OwnFood = ReturnType<typeof readOwnFood>;

function readOwnFood(sent: JsonRecord) {
  // A missing or unknown unit counts as grams.
  const unit: FoodUnit = sent.default_unit === 'ml' || sent.default_unit === 'pcs' ? sent.default_unit : 'g';
  return {
    id: readText(sent.library_food_id),
    title: readText(sent.title),
    brand: readText(sent.brand),
    barcode: readText(sent.barcode),
    amount: readLenientNumber(sent.default_amount),
    unit,
    per100: normalizeNutritionPer100(sent.per100),
  };
}

export const kitchenLists = {
  foods: createResource(async () => (await listMyFoodLibrary({ limit: 300 })).map(readOwnFood)),
  catalogueRecipes: createResource(listNutritionRecipes),
  myRecipes: createResource(listMyNutritionRecipes),
  soups: createResource(listSoupModeRecipes),
};

/**
 * Any state but `ready` gives an empty array, so a caller that must tell "none" from "not loaded"
 * has to check `kind` itself.
 */
export const entriesOf = <Entry>(list: ResourceState<Entry[]>) => (list.kind === 'ready' ? list.value : []);
