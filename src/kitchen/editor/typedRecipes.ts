/** Recipes that are being written: between two ingredients the member looks into the fridge, or answers a call. */
import { DAY_MS } from '@/lib/clock';
import { normalizeNutritionPer100 } from '@/lib/nutrition/per100';
import { isRecord, type JsonRecord, readRecord, readRecords, readText } from '@/lib/read';
import { createTypedForm } from '@/lib/typedForm';
import { macroTextsBy } from '../macroTexts';
import type { RecipeDraft } from './recipeDraft';

interface TypedRecipe {
  draft: RecipeDraft;
  /** The form before anything was typed. */
  untouched: RecipeDraft;
  /** The body that is being changed; a new recipe has none. */
  loaded?: JsonRecord;
  /** Of the draft's own save, if that has begun. Its answer may never have come. */
  requestId: string;
}

function readDraft(stored: unknown): RecipeDraft {
  const { title, servings, method, yieldFactor, rows } = readRecord(stored);
  return {
    title: readText(title),
    servings: readText(servings),
    method: readText(method),
    yieldFactor: readText(yieldFactor),
    rows: readRecords(rows).map((row) => ({
      key: readText(row.key),
      food_id: readText(row.food_id),
      name: readText(row.name),
      grams: readText(row.grams),
      per100: isRecord(row.per100) ? normalizeNutritionPer100(row.per100) : null,
      ...macroTextsBy((macro) => readText(row[macro])),
    })),
  };
}

/** The scope is the recipe's id, empty for a new one. */
export const typedRecipes = createTypedForm<TypedRecipe>('typedRecipe', {
  version: 1,
  maxChars: 200_000,
  maxAgeMs: 21 * DAY_MS,
  maxRecords: 5,
  decode: ({ draft, untouched, loaded, requestId }) => ({
    draft: readDraft(draft),
    untouched: readDraft(untouched),
    loaded: isRecord(loaded) ? loaded : undefined,
    requestId: readText(requestId),
  }),
});
