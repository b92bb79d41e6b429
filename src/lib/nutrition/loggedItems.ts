/** The items of a day log as the day's breakdown counts and groups them. */
import {
  firstPresent,
  firstText,
  type JsonRecord,
  readLenientNumber,
  readList,
  readRecord,
  readRecords,
  readText,
} from '../read';
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from './dayLog';
import { macrosBy, PER100_MACRO_FIELDS, sumMacros } from './macros';
import { canonicalMealOrderIndex, canonicalMealTitle, mealSlotsEquivalent } from './mealSchedule';
import type { Macros } from './per100';

export interface LoggedMeal {
  slot: string;
  title: string;
  items: JsonRecord[];
}

// Unlike a planned meal's, a logged slot has no position to fall back on, and "обед 2" is lunch.
const SLOT_BY_WORDING: [RegExp, string][] = [
  [/first_main|первый при/, 'first_main_meal'],
  [/second_main|второй при/, 'second_main_meal'],
  [/breakfast_or_first/, 'breakfast_or_first_meal'],
  [/pre_or_post|вокруг тренировки/, 'pre_or_post_workout_meal'],
  [/breakfast|завтрак/, 'breakfast'],
  [/lunch|обед/, 'lunch'],
  [/snack|перекус|полдник/, 'snack'],
  [/dinner|ужин/, 'dinner'],
];

export function isConfirmedNutritionItem(item: unknown): boolean {
  const { confirmed, consumption_status, status } = readRecord(item);
  return confirmed === true || firstText(consumption_status, status).toLowerCase() === 'confirmed';
}

export function confirmedNutritionItems(log: unknown): JsonRecord[] {
  return readRecords(readRecord(log).items).filter(isConfirmedNutritionItem);
}

/** Logged through the meal editor; everything else is the ration builder's. */
export const isPlanDayItem = (item: JsonRecord) =>
  firstText(item.list_scope, item.confirmation_source) === NUTRITION_LOG_SCOPE_PLAN_DAY;

export const confirmationSlotOf = (item: JsonRecord) =>
  firstText(item.confirmation_meal_slot, item.meal_slot);

export const isInSlot = (item: JsonRecord, slot: string) =>
  mealSlotsEquivalent(confirmationSlotOf(item), slot);

/** Not rounded. From the weight and the values per 100 g where those say anything, else the item's own figures. */
export function nutritionMacrosForItem(item: unknown): Macros {
  const { per100, per_100, nutrition_per_100g, macros, macro } = readRecord(item);
  const grams = amountOf(item, ['grams', 'amount_g', 'total_grams']);
  const per100Record = per100 || per_100 || nutrition_per_100g;
  const byWeight = macrosBy((name) => (amountOf(per100Record, PER100_MACRO_FIELDS[name]) * grams) / 100);
  if (Object.values(byWeight).some((value) => value > 0)) return byWeight;
  return macrosBy((name) => amountOf(macros || macro, PER100_MACRO_FIELDS[name]));
}

export function nutritionMacroTotals(items: unknown): Macros {
  return sumMacros(readList(items).map(nutritionMacrosForItem));
}

/** For the log. Unlike the editor's rule of this name it knows every schedule's meals; no slot is "extra". */
export function normalizeMealSlot(slot: unknown): string {
  const wording = readText(slot).toLowerCase();
  return SLOT_BY_WORDING.find(([pattern]) => pattern.test(wording))?.[1] ?? (wording || 'extra');
}

/** For the log, where a slot may be a title. The editor's rule of this name falls back on breakfast. */
export function mealSlotTitle(slot: unknown): string {
  return canonicalMealTitle(normalizeMealSlot(slot), 'Другой приём');
}

/** The meals in the order of the day, each with its items in the order logged. */
export function groupConfirmedNutritionItems(items: readonly JsonRecord[]): LoggedMeal[] {
  const slotOf = (item: JsonRecord) =>
    normalizeMealSlot(firstText(item.meal_slot, item.confirmation_meal_slot));
  const slots = [...new Set(items.map(slotOf))];
  return [...slots]
    .sort((a, b) => canonicalMealOrderIndex(a, slots) - canonicalMealOrderIndex(b, slots))
    .map((slot) => ({
      slot,
      title: mealSlotTitle(slot),
      items: items.filter((item) => slotOf(item) === slot),
    }));
}

function amountOf(record: unknown, fields: string[]): number {
  return Math.max(0, readLenientNumber(firstPresent(record, fields)) ?? 0);
}
