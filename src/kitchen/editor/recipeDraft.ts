/*
 * Turns a stored recipe into the strings that a form edits, and those strings back into the body
 * to save. The draft keeps numbers as typed text, so a half-written value survives; they are
 * parsed only when the preview or the payload is made. Both take the yield from the same helper,
 * so the factor previewed is the one saved.
 */
import { clock } from '@/lib/clock';
import { clamp, formatNumber } from '@/lib/numbers';
import { macrosBy } from '@/lib/nutrition/macros';
import { normalizeNutritionPer100, type NutritionPer100 } from '@/lib/nutrition/per100';
import { randomDigits } from '@/lib/random';
import { firstText, type JsonRecord, readLenientNumber, readRecords, readText } from '@/lib/read';
import { type MacroTexts, macroTextsBy } from '../macroTexts';
import type { RecipeIngredient, UserRecipe } from '../recipes/recipe';
import { COOKING_METHODS } from '../recipes/recipeWords';
import { numInput } from '../numInput';

const USUAL_YIELD = 0.9;

/** One ingredient as the member sees and types it. */
export interface IngredientDraft extends MacroTexts {
  key: string;
  /** Empty until a food is chosen from the base. */
  food_id: string;
  name: string;
  grams: string;
  /** The chosen food's own values, of which the macros may be typed over. */
  per100: NutritionPer100 | null;
}

export interface RecipeDraft {
  title: string;
  servings: string;
  method: string;
  yieldFactor: string;
  rows: IngredientDraft[];
}

/**
 * Spread over a row, this drops its food and macros but leaves the key, name and grams alone.
 */
export const NO_FOOD = { food_id: '', per100: null, ...macroTextsBy(() => '') };

/**
 * The random part keeps keys apart when two rows are made in the same millisecond, as in a new
 * form.
 */
export const emptyRow = (): IngredientDraft => ({
  key: `ing_${clock.now()}_${randomDigits(12, 16)}`,
  name: '',
  grams: '',
  ...NO_FOOD,
});

const typed = (value: number) => formatNumber(value, 4);

/**
 * Has no key and no grams, so spreading it over a row leaves the weight already typed.
 */
export function chosenFood(food_id: string, name: unknown, values: unknown) {
  const per100 = normalizeNutritionPer100(values);
  return { food_id, name: readText(name), per100, ...macroTextsBy((macro) => typed(per100[macro])) };
}

/**
 * The index keeps the keys apart when one food is listed twice. A weight that can't be read
 * becomes an empty field, not a zero.
 */
function draftFromIngredient(item: JsonRecord, index: number): IngredientDraft {
  const grams = readLenientNumber(item.grams ?? item.amount_g);
  return {
    key: `ing_${index}_${firstText(item.food_id, item.id, item.name)}`,
    ...chosenFood(firstText(item.food_id, item.id), item.name, item.per100 ?? item.per_100),
    grams: grams === null ? '' : typed(grams),
  };
}

/** Without a recipe, the form of a new one. */
export function draftOf(recipe?: UserRecipe): RecipeDraft {
  const body = recipe?.body;
  const rows = readRecords(body?.sent.ingredients).map(draftFromIngredient);
  // Zero counts as missing here: 0 servings open as 3, and a yield of 0 as 0.9.
  return {
    title: firstText(recipe?.title, body?.title),
    servings: typed(body?.servings || 3),
    method: body?.method || 'mix',
    yieldFactor: typed(readLenientNumber(body?.sent.estimated_yield_factor) || USUAL_YIELD),
    rows: rows.length > 0 ? rows : [emptyRow(), emptyRow()],
  };
}

/**
 * Typing 5 gives 1.3, and typing 0.1 gives 0.2.
 */
const yieldOf = (draft: RecipeDraft) => clamp(numInput(draft.yieldFactor, USUAL_YIELD), 0.2, 1.3);

/** Only such rows are saved. */
export const isFinished = (row: IngredientDraft) => row.food_id !== '' && numInput(row.grams) > 0;

/**
 * With one row of 200 g at 250 kcal per 100 g and a yield of 0.9, this shows 180 g ready and 500
 * kcal. The yield changes the weight only, and negative grams count as zero.
 */
export function previewLine(draft: RecipeDraft): string {
  const sum = (perGram: (row: IngredientDraft) => number) =>
    draft.rows.reduce((total, row) => total + Math.max(0, numInput(row.grams)) * perGram(row), 0);
  const fmt = (value: number) => formatNumber(value, Math.abs(value) >= 100 ? 0 : 1);
  const readyGrams = fmt(sum(() => yieldOf(draft)));
  const kcal = fmt(sum((row) => numInput(row.kcal) / 100));
  const method =
    COOKING_METHODS.find(({ value }) => value === draft.method)?.label ?? (draft.method || 'способ');
  return `Предпросмотр: ${readyGrams} г готового · примерно ${kcal} ккал на весь рецепт · ${method}`;
}

/**
 * Typed macros go over the food's own values, and the rest of per100 stays. With no macro above
 * zero, per100 is left out altogether.
 */
function ingredientOf(row: IngredientDraft): RecipeIngredient {
  const macros = macrosBy((name) => numInput(row[name]));
  return {
    food_id: row.food_id,
    name: row.name.trim() || row.food_id,
    grams: numInput(row.grams),
    ...(Object.values(macros).some((value) => value > 0) && { per100: { ...row.per100, ...macros } }),
  };
}

/** The body to save: what the form doesn't know of the `loaded` one stays. */
export function buildRecipePayload(draft: RecipeDraft, loaded: JsonRecord = {}) {
  // The loaded body comes first so that the form's fields win over it. Servings are whole and at
  // least 1: 2.6 becomes 3, and 0.3 becomes 1.
  return {
    ...loaded,
    title: draft.title.trim(),
    base_servings: Math.max(1, Math.round(numInput(draft.servings, 1))),
    cooking_method: draft.method,
    estimated_yield_factor: yieldOf(draft),
    ingredients: draft.rows.filter(isFinished).map(ingredientOf),
    tags: Array.isArray(loaded.tags) ? loaded.tags : ['user_recipe'],
  };
}
