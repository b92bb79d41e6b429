/** Which meal a logged item belongs to. A coached diary keeps its slots as they are; otherwise strays are breakfast. */
import { confirmedItemsOf } from '@/lib/nutrition/dayLog';
import { confirmationSlotOf, isPlanDayItem } from '@/lib/nutrition/loggedItems';
import { mealSlotsEquivalent } from '@/lib/nutrition/mealSchedule';
import { type JsonRecord, readRecord, readRecords, readText } from '@/lib/read';

const TIP_SLOTS = new Map([
  ['first_main_meal', 'breakfast'],
  ['breakfast_or_first_meal', 'breakfast'],
  ['breakfast', 'breakfast'],
  ['lunch', 'lunch'],
  ['pre_or_post_workout_meal', 'snack'],
  ['snack', 'snack'],
  ['second_main_meal', 'dinner'],
  ['dinner', 'dinner'],
]);

const SLOT_BY_WORDING: [RegExp, string][] = [
  [/обед/, 'lunch'],
  [/ужин/, 'dinner'],
  [/перекус|полдник/, 'snack'],
];

const TARGET_SHARES: Record<number, number[]> = {
  2: [0.5, 0.5],
  3: [0.3, 0.4, 0.3],
  4: [0.25, 0.35, 0.1, 0.3],
  5: [0.2, 0.25, 0.15, 0.15, 0.25],
};

export const idOf = (item: JsonRecord) => readText(item.id);
export const itemsOf = (log: unknown) => readRecords(readRecord(log).items);
export const rationItemsOf = (log: unknown) => itemsOf(log).filter((item) => !isPlanDayItem(item));

export function normalizeMealSlotParam(value: unknown): string | undefined {
  const slot = readText(value).toLowerCase();
  return TIP_SLOTS.has(slot) ? slot : undefined;
}

export function getMealSlot(item: JsonRecord, raw = false): string {
  const slot = confirmationSlotOf(item).toLowerCase().replaceAll('ё', 'е');
  if (raw) return slot || 'other';
  return (
    normalizeMealSlotParam(slot) ??
    SLOT_BY_WORDING.find(([pattern]) => pattern.test(slot))?.[1] ??
    'breakfast'
  );
}

/** In the builder or in the plan. */
export function isMealConfirmed(dayLog: unknown, slot: string, raw = false): boolean {
  return confirmedItemsOf(dayLog).some((item) =>
    raw ? getMealSlot(item, true) === slot : mealSlotsEquivalent(getMealSlot(item), slot),
  );
}

export const nutritionTipMealSlot = (slot: string) => TIP_SLOTS.get(slot) ?? 'breakfast';

/** The share of the day's energy that the meal is meant to bring. */
export function mealTargetShare(slot: string, slots: readonly string[]): number {
  return TARGET_SHARES[slots.length]?.[Math.max(0, slots.indexOf(slot))] ?? 1 / (slots.length || 4);
}
