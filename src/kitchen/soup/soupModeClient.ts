import type { Sender } from '@/lib/api/memberRequest';
import { requestJson } from '@/lib/api/requestJson';
import { clamp } from '@/lib/numbers';
import { readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';
import { readRecipeBody, readTexts } from '../recipes/recipe';
import { coded } from '../recipes/recipesClient';
import type { trainingFields } from './trainingFields';

const SOUP_MODE = '/nutrition/soup-mode';

export const USUAL_PORTIONS = 2;
export const MOST_PORTIONS = 7;

export interface NamedWeek {
  week_key: string;
  week_index: number;
}

export type SoupModeApplyRequest = ReturnType<typeof trainingFields> & {
  user_id: string;
  week_index: number;
  weight_kg: number;
  planner: string;
  request_id: string;
};

function readSetting(value: unknown) {
  const setting = readRecord(value);
  return {
    isEnabled: setting.enabled === true,
    soupId: readTexts(setting.selected_recipe_ids)[0] ?? '',
    portions: clamp(readLenientNumber(setting.meals_per_week) || USUAL_PORTIONS, 1, MOST_PORTIONS),
  };
}

function locksWeek(application: unknown): boolean {
  const { apply_id, actual_week_plan_changed } = readRecord(application);
  return readText(apply_id) !== '' || actual_week_plan_changed === true;
}

export async function listSoupModeRecipes(sender: Sender) {
  const { items } = await requestJson(`${SOUP_MODE}/recipes`, { ...sender, refusal: coded('soup recipes') });
  return readRecords(items).map(readRecipeBody);
}

export async function getSoupModeWeek({ week_key, week_index }: NamedWeek, sender: Sender) {
  const { setting, application } = await requestJson(`${SOUP_MODE}/week`, {
    ...sender,
    query: { week_key, week_index },
    refusal: coded('soup week'),
  });
  return { ...readSetting(setting), isLocked: locksWeek(application) };
}

/** Leaves the plan as it is. */
export async function saveSoupModeWeek(
  { soupId, portions, ...week }: NamedWeek & { soupId: string; portions: number; request_id: string },
  sender: Sender,
) {
  const body = {
    ...week,
    enabled: true,
    meals_per_week: portions,
    batch_days: Math.min(2, portions),
    selected_recipe_ids: [soupId],
    allowed_meals: ['Обед', 'Ужин'],
    family_mode: 'auto',
    respect_macro_targets: true,
    respect_shopping_lock: true,
  };
  const answer = await requestJson(`${SOUP_MODE}/week`, {
    ...sender,
    method: 'PUT',
    body,
    refusal: coded('soup week save'),
  });
  return readSetting(answer.setting);
}

/** Rebuilds the week with the saved soup. An answer that doesn't lock the week is a failure. */
export async function applySoupModeWeek(request: SoupModeApplyRequest, sender: Sender): Promise<void> {
  await requestJson(`${SOUP_MODE}/week/apply`, {
    ...sender,
    body: { ...request, auto_week: 1 },
    accept: ({ application }) => locksWeek(application),
    refusal: coded('soup apply'),
  });
}
