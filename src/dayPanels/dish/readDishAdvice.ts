/*
 * Turns the service's loosely shaped advice into the texts and lists that the panel shows. One
 * candidate is picked first, and the title, message, sections and button label come from it, while
 * status and score prefer the compatibility part. Missing or odd fields end in a default text or
 * an empty string, so the result can be shown even for empty advice.
 */
import {
  firstText,
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readList,
  readRecord,
  readRecords,
  readText,
} from '@/lib/read';
import type { DishCandidate } from '../planTab';

const MOST_LINES = 3;

/**
 * Several codes share a label; the keys are in lower case because the lookup lowers the status
 * first.
 */
const STATUS_LABELS = new Map([
  ['good', 'Можно собрать блюдо'],
  ['dish', 'Можно собрать блюдо'],
  ['warning', 'Нужна аккуратная сборка'],
  ['mixed', 'Нужна аккуратная сборка'],
  ['bad_combo', 'Лучше готовить отдельно'],
  ['cook_separately', 'Лучше готовить отдельно'],
]);

const NEXT_ACTIONS = new Map([
  ['open_recipe_preview', 'можно открыть рецепт и посмотреть граммовки'],
  ['show_separate_cooking_advice', 'лучше оставить как отдельные продукты'],
]);

export function mealDishStatusLabel(status: unknown): string {
  return STATUS_LABELS.get(readText(status).toLowerCase()) ?? 'Предпросмотр блюда';
}

/**
 * A code without a text of its own is shown as it came, and an empty one gives an empty string.
 */
export function mealDishNextActionText(action: unknown): string {
  const code = readText(action);
  return NEXT_ACTIONS.get(code) ?? code;
}

/** One line of an advice's list. */
export function mealDishText(entry: unknown): string {
  // An entry may be plain text or a record. From a record the first field with text is taken, with
  // the id as the last resort.
  if (!isRecord(entry)) return readText(entry);
  const { title, name, food_name, message_ru, reason, id } = entry;
  return firstText(title, name, food_name, message_ru, reason, id);
}

export const dishTitleOf = (candidate: unknown) => mealDishText(readRecord(candidate)) || 'Идея блюда';

/** What the panel shows of the service's advice. */
export function readDishAdvice(advice: JsonRecord) {
  const compatibility = readRecord(advice.compatibility);
  // The selected candidate goes first, then the first record in the list; entries that are not
  // records are skipped.
  const candidate: DishCandidate | null =
    [advice.selected_candidate, ...readList(advice.candidates)].find(isRecord) ?? null;
  const dish = readRecord(candidate);
  // "??" keeps a compatibility score of 0, where "||" would pass on to the dish's own score.
  const score = readLenientNumber(compatibility.score) ?? readLenientNumber(dish.score);
  const unavailable = readRecords(dish.blocked_replacement_suggestions).map(
    ({ availability_message_ru, message_ru }) => firstText(availability_message_ru, message_ru),
  );
  const sections = [
    { title: 'Лучше отдельно', lines: readList(dish.cook_separately).map(mealDishText) },
    { title: 'Что можно заменить', lines: readList(dish.replacement_suggestions).map(mealDishText) },
    { title: 'Не в недельной закупке', lines: unavailable },
  ];
  // A score of exactly 1 is read as a share and shown as 100%. Section lines are cut to three
  // before the empty ones are dropped, so a blank among the first three is not made up for by the
  // fourth, and a section left without lines disappears.
  return {
    candidate,
    statusLabel: mealDishStatusLabel(
      firstText(compatibility.selected_status, compatibility.status, dish.status),
    ),
    title: dishTitleOf(candidate),
    /** The service has written both 0.82 and 82. */
    scoreText: score === null ? '' : `${Math.round(score <= 1 ? score * 100 : score)}%`,
    message: readText(dish.message_ru),
    sections: sections
      .map(({ title, lines }) => ({ title, lines: lines.slice(0, MOST_LINES).filter(Boolean) }))
      .filter(({ lines }) => lines.length > 0),
    openLabel: readText(dish.recipe_id) ? 'Открыть рецепт' : 'Разобрать блюдо',
    nextActionText: mealDishNextActionText(advice.next_action),
  };
}
