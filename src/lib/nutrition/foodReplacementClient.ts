/*
 * Asks for foods that can replace another and sends the chosen replacement, for one meal or for a
 * whole week. The sending methods add no id of their own: the caller makes one with the matching
 * id maker and puts it into the body. Both makers fill gaps with fixed words and share the
 * cleaning and joining.
 */
import { labelled } from '../api/apiError';
import { requestJson } from '../api/requestJson';
import { type JsonRecord, readText } from '../read';

const MAX_REQUEST_ID_LENGTH = 220;

interface ReplacementRequest {
  request_id: string;
  plan_id: string | null;
  week_key: string | null;
  old_food_id: string;
  new_food_id: string;
}

interface FoodReplacementRequest extends ReplacementRequest {
  day_index: number;
  meal_id: string;
  old_grams: number | null;
  selected_variant_id: string | null;
  reason: 'user_selected_replacement' | 'user_selected_preparation_variant';
}

/** Some screens add the member's restrictions and training settings. */
interface FoodReplacementWeekRequest extends ReplacementRequest, JsonRecord {
  goal: string;
  weight_kg: string;
  week_index: number;
  auto_week: 1;
  planner: string;
  reason: 'user_selected_week_replacement';
}

type IdParts<Own extends string> = Partial<
  Record<'plan_id' | 'week_key' | 'old_food_id' | 'new_food_id' | Own, string | number | null>
>;

/** The reply has `items` and, in `old_food`, the other ways to prepare the same food. */
export async function getFoodReplacementCandidates(
  oldFoodId: string,
  oldGrams?: number | string | null,
): Promise<JsonRecord> {
  const id = readText(oldFoodId);
  if (!id) throw new Error('replacement candidates: old_food_id is empty');
  // `Number` turns null into 0 and undefined into NaN; neither passes the check on the next line,
  // so the query goes without grams.
  const grams = Number(oldGrams);
  const query = { old_food_id: id, old_grams: Number.isFinite(grams) && grams > 0 ? grams : undefined };
  return requestJson('/nutrition/replacement-candidates', {
    query,
    refusal: labelled('replacement candidates'),
  });
}

export function replaceFood(body: FoodReplacementRequest): Promise<JsonRecord> {
  return requestJson('/nutrition/replace-food', { body, refusal: labelled('replace food') });
}

export function replaceFoodWeek(body: FoodReplacementWeekRequest): Promise<JsonRecord> {
  return requestJson('/nutrition/replace-food-week', { body, refusal: labelled('replace food week') });
}

/** The same change gives the same id. The reverse does not hold: Cyrillic parts drop out. */
export function makeFoodReplacementRequestId(parts: IdParts<'day_index' | 'meal_id' | 'old_grams'>): string {
  // `??` keeps day 0, where `||` would turn it into `day` and give it the id of a change without a
  // day.
  return joinRequestIdParts('food_replace', [
    parts.plan_id || 'plan',
    parts.week_key || 'week',
    parts.day_index ?? 'day',
    parts.meal_id || 'meal',
    parts.old_food_id || 'old',
    parts.new_food_id || 'new',
    cleanNumberPart(parts.old_grams),
  ]);
}

export function makeFoodReplacementWeekRequestId(
  parts: IdParts<'week_index' | 'auto_week' | 'goal' | 'weight_kg'>,
): string {
  // The week index counts even when it is 0; `auto_week` stands in only for a missing one.
  return joinRequestIdParts('food_replace_week', [
    parts.plan_id || 'plan',
    parts.week_key || 'week',
    parts.week_index ?? parts.auto_week ?? 'week_index',
    parts.old_food_id || 'old',
    parts.new_food_id || 'new',
    parts.goal || 'goal',
    cleanNumberPart(parts.weight_kg),
  ]);
}

function joinRequestIdParts(prefix: string, parts: (string | number)[]): string {
  // Parts left empty by the cleaning go before the join, so a part has no fixed position in the
  // id. The cut falls on the end, so the length of the early parts decides how much of the later
  // ones stays.
  return [prefix, ...parts.map(cleanPart).filter(Boolean)].join(':').slice(0, MAX_REQUEST_ID_LENGTH);
}

function cleanPart(part: string | number): string {
  // Lower case must come first, since the pattern knows no capitals: 'Buckwheat Dry' becomes
  // `buckwheat_dry`. A run of other characters, underscores included, shrinks to one, so there is
  // at most one to strip at each end.
  return String(part)
    .toLowerCase()
    .replace(/[^a-z0-9.-]+/g, '_')
    .replace(/^_|_$/g, '');
}

function cleanNumberPart(value: unknown): string {
  // Rounds to two decimals and writes the point as an underscore: 152.456 becomes 152.46 and then
  // `152_46`. Null counts as 0.
  const number = Number(value);
  return Number.isFinite(number) ? String(Math.round(number * 100) / 100).replace('.', '_') : '0';
}
