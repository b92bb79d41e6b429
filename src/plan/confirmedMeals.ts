import { clamp } from '@/lib/numbers';
import { confirmedItemsOf } from '@/lib/nutrition/dayLog';
import { MEAL_SLOTS, mealSlotsEquivalent } from '@/lib/nutrition/mealSchedule';
import { firstText, readList, readRecord } from '@/lib/read';
import { mealSlotForMeal } from './mealOrder';

/** A meal goes by each name that a schedule has for it, and stays eaten when the day gets fewer or more meals. */
export function confirmedMealSlotsFromLog(dayLog: unknown): Set<string> {
  const slots = confirmedItemsOf(dayLog)
    .map((item) => firstText(item.confirmation_meal_slot, item.meal_slot))
    .filter(Boolean);
  const sameMeals = MEAL_SLOTS.filter((slot) => slots.some((eaten) => mealSlotsEquivalent(eaten, slot)));
  return new Set([...slots, ...sameMeals]);
}

/** The first meal not yet eaten after that position, going round the day; with all eaten, the one at it. */
export function mealFocusForNextOpenSlot(
  day: unknown,
  dayLog: unknown,
  afterIndex = -1,
): { mealIndex: number | null; mealSlot: string | null } {
  const confirmed = confirmedMealSlotsFromLog(dayLog);
  const meals = readList(readRecord(day).meals).map((meal, mealIndex) => ({
    mealIndex,
    mealSlot: mealSlotForMeal(meal, mealIndex),
  }));
  const withinDay = (index: number) => clamp(index, 0, meals.length - 1);
  const open = [...meals.slice(withinDay(afterIndex + 1)), ...meals].find(
    ({ mealSlot }) => !confirmed.has(mealSlot),
  );
  return open ?? meals[withinDay(afterIndex)] ?? { mealIndex: null, mealSlot: null };
}
