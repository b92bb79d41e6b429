/*
 * Talks to the service about recipes: the catalogue, the member's own ones, their calculation and
 * the advice of a dish for a meal. Each call builds a path and, where needed, a body, hands them
 * to `requestJson` together with the caller's `sender`, and reads the answer into the app's types.
 * Own recipes live under the catalogue's path, so both share `below` for ids and `calculateIn` for
 * calculations. Refusals are worded per call, either by `coded` here or by the imported `quoted`.
 */
import { quoted } from '@/lib/api/apiError';
import type { Sender } from '@/lib/api/memberRequest';
import { pathSegment } from '@/lib/api/pathSegment';
import type { Answer } from '@/lib/api/readAnswer';
import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import { randomDigits } from '@/lib/random';
import { firstText, isRecord, type JsonRecord, readList, readRecord, readRecords } from '@/lib/read';
import { readCalculation } from './calculation';
import { readRecipeBody, readUserRecipe } from './recipe';

const CATALOGUE = '/nutrition/recipes';
const MINE = `${CATALOGUE}/mine`;

interface RecipeInput {
  title?: string;
  /** Left out for a copy of a catalogue recipe. */
  recipe?: JsonRecord;
  visibility?: 'private';
  source_recipe_id?: string;
  request_id?: string;
}

export interface RecipeCalculationRequest {
  selected_servings?: number;
  meal_occurrences?: number;
  family_members?: unknown;
  use_active_group?: boolean;
}

/**
 * Picks the most telling part of a refusal: raw text if the body was no JSON, otherwise the code
 * within `detail`, `detail` itself or `message`. If all are empty the status stands in, so "{}"
 * with status 400 reads "label 400: 400".
 */
function parseError({ status, json, payload: { detail, message }, text }: Answer) {
  return (json === undefined ? text : firstText(isRecord(detail) ? detail.code : detail, message)) || status;
}

/** A refusal worded "label 409: code". */
export const coded = (label: string) => (answer: Answer) =>
  `${label} ${answer.status}: ${parseError(answer)}`;

/** An empty id is sent, and names nothing. */
const below = (collection: string, id: string) => `${collection}/${id.trim() && pathSegment(id)}`;

/**
 * Joins the prefix, the current time and random digits, so two ids made in the same millisecond
 * still differ in their last part.
 */
export function makeNutritionRecipeRequestId(prefix = 'nutrition_recipe'): string {
  return `${prefix}_${clock.now()}_${randomDigits(12, 16)}`;
}

export async function listNutritionRecipes(sender: Sender) {
  const { items } = await requestJson(CATALOGUE, { ...sender, refusal: coded('nutrition recipes') });
  return readRecords(items).map(readRecipeBody);
}

export async function getNutritionRecipe(id: string, sender: Sender) {
  const { recipe } = await requestJson(below(CATALOGUE, id), {
    ...sender,
    refusal: quoted('nutrition recipe'),
  });
  return readRecipeBody(recipe);
}

export async function listMyNutritionRecipes(sender: Sender) {
  const { items } = await requestJson(MINE, { ...sender, refusal: coded('my nutrition recipes') });
  return readRecords(items).map(readUserRecipe);
}

/** An answer without the recipe is a failure: an editor would take it for an empty one. */
export async function getMyNutritionRecipe(id: string, sender: Sender) {
  const { recipe } = await requestJson(below(MINE, id), {
    ...sender,
    // Makes a successful answer without a recipe record count as refused, which is why `refusal`
    // below has to tell two cases apart by `answer.ok`.
    accept: (payload) => isRecord(payload.recipe),
    refusal: (answer) => (answer.ok ? new Error('recipe_missing') : coded('my nutrition recipe')(answer)),
  });
  return readUserRecipe(recipe);
}

/**
 * Fields that were left out are sent as null, since JSON would drop an undefined one. A copy sends
 * a title and `source_recipe_id` with a null `recipe`; a new recipe sends its body. Nothing is
 * returned, so callers load the list again to see the result.
 */
export async function createMyNutritionRecipe(input: RecipeInput, sender: Sender): Promise<void> {
  const body = {
    title: input.title ?? null,
    source_recipe_id: input.source_recipe_id ?? null,
    recipe: input.recipe ?? null,
    visibility: input.visibility || 'private',
    request_id: input.request_id || null,
  };
  await requestJson(MINE, { ...sender, body, refusal: coded('my nutrition recipe create') });
}

/**
 * Unlike on creation, a missing `visibility` goes out as null and not as "private".
 * `source_recipe_id` and `request_id` are not sent, even if the input has them.
 */
export async function updateMyNutritionRecipe(id: string, input: RecipeInput, sender: Sender): Promise<void> {
  const body = {
    title: input.title ?? null,
    recipe: input.recipe ?? null,
    visibility: input.visibility ?? null,
  };
  await requestJson(below(MINE, id), {
    ...sender,
    method: 'PUT',
    body,
    refusal: coded('my nutrition recipe update'),
  });
}

/**
 * A 404 is a failure here like any other; a caller that repeats a deletion has to decide for
 * itself that "gone" is good enough.
 */
export async function deleteMyNutritionRecipe(id: string, sender: Sender): Promise<void> {
  await requestJson(below(MINE, id), {
    ...sender,
    method: 'DELETE',
    refusal: coded('my nutrition recipe delete'),
  });
}

/**
 * Makes the calculating function for one collection, so that catalogue and own recipes send the
 * same body and differ only in path and label.
 */
const calculateIn =
  (collection: string, label: string) =>
  async (id: string, request: RecipeCalculationRequest, sender: Sender) => {
    // Without a choice the servings are null, the meal is counted once and the active group is
    // left out; only a literal `true` brings it in.
    const body = {
      selected_servings: request.selected_servings ?? null,
      meal_occurrences: request.meal_occurrences ?? 1,
      family_members: request.family_members ?? null,
      use_active_group: request.use_active_group === true,
    };
    const answer = await requestJson(`${below(collection, id)}/calculate`, {
      ...sender,
      body,
      refusal: quoted(label),
    });
    return readCalculation(answer.calculation);
  };

export const calculateNutritionRecipe = calculateIn(CATALOGUE, 'nutrition recipe calculate');
export const calculateMyNutritionRecipe = calculateIn(MINE, 'my nutrition recipe calculate');

/**
 * The request is passed on untouched, so its field names have to be the service's own.
 */
export async function suggestDishForMeal(request: JsonRecord, sender: Sender): Promise<JsonRecord> {
  const { advice } = await requestJson(`${CATALOGUE}/suggest-for-meal`, {
    ...sender,
    body: request,
    refusal: quoted('meal dish suggestion'),
  });
  return readRecord(advice);
}

/** The result is not for us to read: it goes back inside a request for dish advice. */
export async function getCookedBatchMemoryPreview(
  input: { week_plan?: unknown },
  sender: Sender,
): Promise<unknown> {
  // `readList` puts a list in the body even if the input has no week plan.
  const answer = await requestJson(`${CATALOGUE}/cooked-batch-memory/preview`, {
    ...sender,
    body: { week_plan: readList(input.week_plan) },
    refusal: quoted('cooked batch memory preview'),
  });
  // Null and not undefined, so that the field survives when the value goes back inside a JSON
  // body.
  return answer.cooked_batch_memory_shadow ?? null;
}
