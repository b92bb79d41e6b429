/*
 * Finds the portion changes that the service has prepared for the viewer in one meal, joins them
 * into a single preview and words it for the panel. The search narrows from the family week to the
 * viewer's entry, then to the day's overlay, and last to the candidates of that meal which can be
 * adjusted. Where a step finds nothing, the later ones work on empty lists and the result is null.
 * Both texts are made from the preview alone.
 */
import { mealSlotFromMeal } from '@/lib/nutrition/mealSchedule';
import { roundTo } from '@/lib/numbers';
import { firstYmd, planDayIndex, planDayYmd } from '@/lib/plan/planDay';
import { firstText, type JsonRecord, readLenientNumber, readPath, readRecords, readText } from '@/lib/read';
import type { MealPlace } from '../planTab';

const MOST_NAMES = 2;

/** A change that the service has ready for the viewer's own share of a family meal, on a day with training. */
export type FamilyTrainingPortionPreview = {
  member_user_id: string;
  day_index: number;
  ymd: string;
  meal_index: number;
  meal_slot: string;
  meal_title: string;
  training_nutrition_intent: unknown;
  candidates: JsonRecord[];
  /** In grams; 0 when the foods make up for one another. */
  delta_grams_total: number;
  item_names: string[];
};

export function familyTrainingMemberPortionPreviewForMeal(
  familyWeek: unknown,
  viewerUserId: string,
  { day, meal, mealIndex }: MealPlace,
): FamilyTrainingPortionPreview | null {
  const members = readRecords(readPath(familyWeek, 'family_training_nutrition_overlay_shadow.members'));
  // The check for an empty id matters: a member without ids reads as an empty text, which would
  // otherwise match a viewer who is not known yet.
  const viewer = members.find(
    ({ member_user_id, user_id }) =>
      viewerUserId !== '' && firstText(member_user_id, user_id) === viewerUserId,
  );
  const overlay = readRecords(viewer?.days).find((candidate) => isSameDay(candidate, day));
  const candidates = readRecords(overlay?.portion_adjustment_candidates).filter(
    (candidate) => readLenientNumber(candidate.meal_index) === mealIndex && canAdjust(candidate),
  );
  const [first] = candidates;
  if (!overlay || !first) return null;

  // An amount that cannot be read counts as 0, so one bad candidate does not spoil the total.
  const deltas = candidates.map(({ delta_grams }) => readLenientNumber(delta_grams) ?? 0);
  // The day's own date and the overlay's own index come first; the other source is used where
  // these are absent.
  return {
    member_user_id: viewerUserId,
    day_index: readLenientNumber(overlay.day_index) ?? planDayIndex(day) ?? 0,
    ymd: planDayYmd(day) || firstYmd(overlay.ymd),
    meal_index: mealIndex,
    meal_slot: mealSlotFromMeal(meal, mealIndex),
    meal_title: readText(first.meal_title),
    training_nutrition_intent: overlay.training_nutrition_intent ?? null,
    candidates,
    delta_grams_total: roundTo(
      deltas.reduce((total, delta) => total + delta, 0),
      1,
    ),
    item_names: candidates
      .map(({ name }) => readText(name))
      .filter(Boolean)
      .slice(0, MOST_NAMES),
  };
}

/**
 * Either the date or the index is enough. Both are checked for presence first, because two missing
 * values would compare as equal and match the wrong day.
 */
function isSameDay(overlay: JsonRecord, day: unknown): boolean {
  const ymd = planDayYmd(day);
  const index = planDayIndex(day);
  return (
    (ymd !== '' && firstYmd(overlay.ymd, overlay.date) === ymd) ||
    (index !== null && readLenientNumber(overlay.day_index) === index)
  );
}

/**
 * The flags must be exactly true, and both amounts above 0: a food the member has none of, or
 * would be left with none of, is not a change of portion.
 */
function canAdjust(candidate: JsonRecord): boolean {
  const { preview_available, can_adjust_member_portion, old_member_grams, new_member_grams } = candidate;
  const isPositive = (grams: unknown) => (readLenientNumber(grams) ?? 0) > 0;
  return (
    preview_available === true &&
    can_adjust_member_portion === true &&
    isPositive(old_member_grams) &&
    isPositive(new_member_grams)
  );
}

/**
 * The direction is in the verb, so the amount is told without its sign: -32.3 becomes "снизить
 * примерно 32 г".
 */
export function familyPortionText({ delta_grams_total: delta, item_names }: FamilyTrainingPortionPreview) {
  const change =
    delta === 0
      ? 'Backend подготовил персональную подстройку этого приёма.'
      : `Можно ${delta > 0 ? 'добавить' : 'снизить'} примерно ${Math.round(Math.abs(delta))} г в этом приёме.`;
  return item_names.length > 0 ? `${change} Затронет: ${item_names.join(', ')}.` : change;
}

/**
 * Here the sign stays in the number, so -32.3 is asked as "-32 г". A total of 0 gets a question
 * without an amount, as the foods may still change against one another.
 */
export function familyPortionQuestion({
  delta_grams_total: delta,
  meal_title,
}: FamilyTrainingPortionPreview) {
  const meal = meal_title || 'этот приём';
  const question =
    delta === 0
      ? `Подстроить твою порцию в «${meal}» под тренировочный день?`
      : `Изменить твою порцию в «${meal}» примерно на ${roundTo(delta, 0)} г?`;
  return `${question} Продукты остаются теми же, меняются только твои граммы.`;
}
