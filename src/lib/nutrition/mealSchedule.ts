import { firstText, readRecord, readText } from '../read';

export interface MealScheduleEntry {
  slot: string;
  title: string;
}

const TITLES = new Map([
  ['first_main_meal', 'Первый приём'],
  ['second_main_meal', 'Второй приём'],
  ['breakfast_or_first_meal', 'Завтрак'],
  ['breakfast', 'Завтрак'],
  ['lunch', 'Обед'],
  ['pre_or_post_workout_meal', 'Обед 2'],
  ['snack', 'Полдник'],
  ['dinner', 'Ужин'],
  ['other', 'Другое'],
]);

export const MEAL_SLOTS = [...TITLES.keys()];

const FOUR_MEAL_SLOTS = ['breakfast', 'lunch', 'snack', 'dinner'];

const OTHER_SLOTS_BY_COUNT = new Map<unknown, string[]>([
  [2, ['first_main_meal', 'second_main_meal']],
  [3, ['breakfast_or_first_meal', 'lunch', 'dinner']],
  [5, ['breakfast', 'lunch', 'pre_or_post_workout_meal', 'snack', 'dinner']],
]);

const SAME_MEAL_GROUPS = [
  ['first_main_meal', 'breakfast_or_first_meal', 'breakfast'],
  ['second_main_meal', 'dinner'],
];

// The narrower names come first: "обед 2" also holds "обед".
const SLOT_BY_WORDING: [RegExp, string][] = [
  [/first_main|первый при/, 'first_main_meal'],
  [/second_main|второй при/, 'second_main_meal'],
  [/breakfast_or_first/, 'breakfast_or_first_meal'],
  [/pre_or_post|вокруг тренировки|^обед 2$|^второй обед$/, 'pre_or_post_workout_meal'],
  [/breakfast|завтрак/, 'breakfast'],
  [/lunch|обед/, 'lunch'],
  [/snack|перекус|полдник/, 'snack'],
  [/dinner|ужин/, 'dinner'],
];

export const FOUR_MEAL_SCHEDULE: readonly Readonly<MealScheduleEntry>[] = FOUR_MEAL_SLOTS.map(scheduleEntry);

/** Only evens out case and spaces; the other rules of this name also translate titles. */
function normalizeMealSlot(value: unknown): string {
  return readText(value).toLowerCase();
}

/** Whether two slots stand for the same meal, as schedules of different lengths name it. */
export function mealSlotsEquivalent(a: unknown, b: unknown): boolean {
  const one = normalizeMealSlot(a);
  const other = normalizeMealSlot(b);
  if (!one || !other) return false;
  return one === other || SAME_MEAL_GROUPS.some((group) => group.includes(one) && group.includes(other));
}

export function canonicalMealTitle(slot: unknown, fallback = 'Приём пищи'): string {
  return TITLES.get(normalizeMealSlot(slot)) ?? fallback;
}

/** Anything but the numbers 2, 3 and 5 gives the four-meal day. */
export function canonicalMealSlotsForCount(count?: unknown): string[] {
  return [...(OTHER_SLOTS_BY_COUNT.get(count) ?? FOUR_MEAL_SLOTS)];
}

export function canonicalMealScheduleForCount(count?: unknown): MealScheduleEntry[] {
  return canonicalMealSlotsForCount(count).map(scheduleEntry);
}

/** The slots of the schedule they belong to in its order, then the others in the order they came. */
export function canonicalMealOrderForPresentSlots(slots: readonly unknown[]): string[] {
  const present = new Set(slots.map(normalizeMealSlot).filter(Boolean));
  const scheduled = canonicalMealSlotsForCount(mealCountOf(present)).filter((slot) => present.has(slot));
  return [...new Set([...scheduled, ...present])];
}

export function canonicalMealScheduleForPresentSlots(slots: readonly unknown[]): MealScheduleEntry[] {
  return canonicalMealOrderForPresentSlots(slots).map(scheduleEntry);
}

/** A sorting position; a slot that is not present sorts behind all that are. */
export function canonicalMealOrderIndex(slot: unknown, presentSlots: readonly unknown[] = []): number {
  const order = canonicalMealOrderForPresentSlots(presentSlots.length > 0 ? presentSlots : [slot]);
  const index = order.indexOf(normalizeMealSlot(slot));
  return index >= 0 ? index : order.length + 1;
}

/** The slot of a plan or log meal: by its wording, else by its place among the day's `count` meals. */
export function mealSlotFromMeal(meal: unknown, index: number, count: unknown = 4): string {
  const { meal_slot, slot, meal_id, id, title, name } = readRecord(meal);
  const wording = normalizeMealSlot(firstText(meal_slot, slot, meal_id, id, title, name));
  const named = SLOT_BY_WORDING.find(([pattern]) => pattern.test(wording))?.[1];
  return named ?? canonicalMealSlotsForCount(count)[index] ?? (wording || 'extra');
}

/** The slot as the schedule names it: "breakfast" is "first_main_meal" on a day of two meals. */
export function alignMealSlotToSchedule(slot: unknown, scheduleSlots: readonly unknown[]): string {
  const own = normalizeMealSlot(slot);
  const schedule = scheduleSlots.map(normalizeMealSlot);
  if (schedule.includes(own)) return own;
  return schedule.find((scheduled) => mealSlotsEquivalent(scheduled, own)) ?? own;
}

function scheduleEntry(slot: string): MealScheduleEntry {
  return { slot, title: canonicalMealTitle(slot) };
}

function mealCountOf(present: Set<string>): number {
  if (present.has('pre_or_post_workout_meal')) return 5;
  if (present.has('breakfast_or_first_meal')) return 3;
  return present.has('first_main_meal') || present.has('second_main_meal') ? 2 : 4;
}
