import type { NutritionPer100 } from '@/lib/nutrition/per100';
import { firstText, type JsonRecord, readLenientNumber, readRecord, readText, readTexts } from '@/lib/read';

/** A recipe of the catalogue or of the soup list, or the body of an own one. */
export interface RecipeBody {
  id: string;
  title: string;
  family: string;
  method: string;
  servings: number | null;
  storageDays: number | null;
  isOwn: boolean;
  description: string;
  steps: string[];
  tips: string[];
  /** As the service sent it: what the editor doesn't know has to travel back unchanged. */
  sent: JsonRecord;
}

export interface RecipeIngredient {
  food_id: string;
  name: string;
  /** Raw, for all the servings. */
  grams: number;
  per100?: NutritionPer100;
}

export interface UserRecipe {
  id: string;
  title: string;
  family: string;
  /** The catalogue recipe that it is a copy of, or empty. */
  sourceId: string;
  body: RecipeBody;
}

const recipeIdOf = (entry: JsonRecord) => readText(entry.recipe_id);

export function readRecipeBody(value: unknown): RecipeBody {
  const sent = readRecord(value);
  return {
    id: recipeIdOf(sent),
    title: firstText(sent.title, sent.title_ru),
    family: readText(sent.recipe_family),
    method: readText(sent.cooking_method),
    servings: readLenientNumber(sent.base_servings),
    storageDays: readLenientNumber(sent.storage_days),
    isOwn: Boolean(sent.is_user_recipe),
    description: readText(sent.short_description),
    steps: readTexts(sent.cooking_steps),
    tips: [...readTexts(sent.serving_tips), ...readTexts(sent.nutrition_tips)],
    sent,
  };
}

export function readUserRecipe(value: unknown): UserRecipe {
  const sent = readRecord(value);
  return {
    id: recipeIdOf(sent),
    title: readText(sent.title),
    family: readText(sent.recipe_family),
    sourceId: readText(sent.source_recipe_id),
    body: readRecipeBody(sent.recipe),
  };
}
