import { canonicalMealOrderIndex, canonicalMealTitle, mealSlotFromMeal } from '@/lib/nutrition/mealSchedule';
import { firstText, readList, readRecord, type JsonRecord } from '@/lib/read';

/** Takes no third argument, so it can be handed to `map`. */
export function mealSlotForMeal(meal: unknown, index: number): string {
  return mealSlotFromMeal(meal, index);
}

/** The day with its meals in the order in which they are eaten, under the app's own titles. */
export function normalizeDayMealOrder(day: unknown): JsonRecord {
  const meals = readList(readRecord(day).meals).map(readRecord);
  const slots = meals.map(mealSlotForMeal);
  // A meal that names no slot is sorted by the place it came in, and titled by the place it gets.
  const ordered = meals
    .map((meal, index) => ({ meal, order: canonicalMealOrderIndex(slots[index], slots) }))
    .sort((one, other) => one.order - other.order)
    .map(({ meal }, index) => ({
      ...meal,
      title: canonicalMealTitle(mealSlotForMeal(meal, index), firstText(meal.title, meal.name, 'Приём пищи')),
    }));
  return { ...readRecord(day), meals: ordered };
}

export function normalizeWeekMealOrder(days: unknown): JsonRecord[] {
  return readList(days).map(normalizeDayMealOrder);
}
