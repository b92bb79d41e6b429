/*
 * Talks to the soup endpoints and turns loose JSON into typed settings and applications. One
 * normalizer fills in the defaults for a setting in both directions, so what is sent and what is
 * read have the same shape. Saving stores the choice and applying rebuilds the plan from it; the
 * application that comes back decides whether the week is locked.
 */
import type { Sender } from '@/lib/api/memberRequest';
import { requestJson } from '@/lib/api/requestJson';
import { clamp } from '@/lib/numbers';
import { isRecord, type JsonRecord, readLenientNumber, readRecords, readText, readTexts } from '@/lib/read';
import { readRecipeBody, type RecipeBody } from '../recipes/recipe';
import { coded } from '../recipes/recipesClient';
import type { trainingFields } from './trainingFields';

const SOUP_MODE = '/nutrition/soup-mode';

export const USUAL_PORTIONS = 2;
export const MOST_PORTIONS = 7;

export interface NamedWeek {
  week_key: string;
  week_index: number;
}

export type SoupModeRecipe = RecipeBody;
/**
 * Derived from the normalizer, so a field added there appears in the type as well.
 */
export type SoupModeWeekSetting = ReturnType<typeof settingOf>;

export interface SoupModeWeekApplication {
  apply_id: string;
  actual_week_plan_changed: boolean;
}

/**
 * The training fields are optional here and take their types from the function that builds them.
 */
export type SoupModeApplyRequest = Partial<ReturnType<typeof trainingFields>> & {
  user_id: string;
  week_index?: number;
  weight_kg?: number;
  auto_week?: number;
  planner?: string;
  request_id?: string;
};

/**
 * Zero and unreadable values become 2 before clamping, so 0 gives 2, while -1 gives 1 and 9 gives
 * 7.
 */
const perWeek = (value: unknown) => clamp(readLenientNumber(value) || USUAL_PORTIONS, 1, MOST_PORTIONS);

/** With the defaults filled in, on its way to the service or back. */
function settingOf(given: JsonRecord) {
  const meals = readTexts(given.allowed_meals);
  // The flags are strict in opposite directions: `enabled` needs a literal true, while the two
  // `respect_` flags stay on unless given a literal false. A key such as 2025-03-19T00:00 is cut
  // to 2025-03-19.
  return {
    week_key: readText(given.week_key).slice(0, 10),
    week_index: readLenientNumber(given.week_index) ?? 0,
    enabled: given.enabled === true,
    meals_per_week: perWeek(given.meals_per_week),
    batch_days: perWeek(given.batch_days),
    selected_recipe_ids: readTexts(given.selected_recipe_ids),
    allowed_meals: meals.length > 0 ? meals : ['Обед', 'Ужин'],
    family_mode: readText(given.family_mode) || 'auto',
    respect_macro_targets: given.respect_macro_targets !== false,
    respect_shopping_lock: given.respect_shopping_lock !== false,
    request_id: readText(given.request_id) || null,
  };
}

/**
 * Null means that no setting is stored; passing it to the normalizer would invent one made of
 * defaults.
 */
const readSetting = (value: unknown) => (isRecord(value) ? settingOf(value) : null);

function readApplication(value: unknown): SoupModeWeekApplication | null {
  if (!isRecord(value)) return null;
  return {
    apply_id: readText(value.apply_id),
    actual_week_plan_changed: value.actual_week_plan_changed === true,
  };
}

/**
 * Either sign is enough: an id without the flag locks, and so does the flag without an id. Null or
 * an empty application doesn't.
 */
export const locksWeek = (application: SoupModeWeekApplication | null) =>
  !!application?.apply_id || !!application?.actual_week_plan_changed;

export async function listSoupModeRecipes(sender: Sender): Promise<SoupModeRecipe[]> {
  const { items } = await requestJson(`${SOUP_MODE}/recipes`, { ...sender, refusal: coded('soup recipes') });
  return readRecords(items).map(readRecipeBody);
}

export async function getSoupModeWeek({ week_key, week_index }: NamedWeek, sender: Sender) {
  const { setting, application } = await requestJson(`${SOUP_MODE}/week`, {
    ...sender,
    query: { week_key, week_index },
    refusal: coded('soup week'),
  });
  return { setting: readSetting(setting), application: readApplication(application) };
}

/** Leaves the plan as it is. */
export async function saveSoupModeWeek(setting: Partial<SoupModeWeekSetting>, sender: Sender) {
  // A partial setting goes out complete: with no meals named, lunch and dinner are sent, and the
  // family mode is `auto`.
  const answer = await requestJson(`${SOUP_MODE}/week`, {
    ...sender,
    method: 'PUT',
    body: settingOf(setting),
    refusal: coded('soup week save'),
  });
  return readSetting(answer.setting);
}

/** Rebuilds the week with the saved soup. */
export async function applySoupModeWeek(request: SoupModeApplyRequest, sender: Sender) {
  // `??` keeps a meaningful zero: 0 training days go out as 0, and only a missing value becomes
  // null. `||` is used where zero or empty text should give way to the default, as with
  // `auto_week`, where 0 becomes 1.
  const body = {
    user_id: request.user_id.trim(),
    week_index: request.week_index || 0,
    goal: request.goal ?? null,
    weight_kg: request.weight_kg || 0,
    auto_week: request.auto_week || 1,
    planner: request.planner || 'v2',
    days_per_week: request.days_per_week ?? null,
    experience: request.experience ?? null,
    equipment: request.equipment ?? null,
    returning: request.returning || 'none',
    request_id: request.request_id || null,
  };
  const answer = await requestJson(`${SOUP_MODE}/week/apply`, {
    ...sender,
    body,
    refusal: coded('soup apply'),
  });
  return readApplication(answer.application);
}
