/** Today's figures for planned food. */
import { planMealItems } from '@/lib/autoPlan/mealItems';
import { itemsMacros } from '@/lib/nutrition/foodTotals';
import { hasMacros, MACRO_FIELDS, macrosBy, numFood } from '@/lib/nutrition/macros';
import { canonicalMealOrderIndex, mealSlotFromMeal } from '@/lib/nutrition/mealSchedule';
import type { Macros } from '@/lib/nutrition/per100';
import { firstPresent, firstText, type JsonRecord, readList, readRecord } from '@/lib/read';

export interface TodayMeal {
  meal: JsonRecord;
  /** Its position in the day's own list. */
  index: number;
  slot: string;
}

export interface NutritionSummary {
  /** In the order they are eaten. */
  meals: TodayMeal[];
  focusMeal: JsonRecord | null;
  focusMealSlot: string;
  focusTitle: string;
  focusTotals: Macros;
}

const MEAL_FIELDS = { ...MACRO_FIELDS, protein: ['p', 'protein'], fat: ['f', 'fat'], carbs: ['c', 'carbs'] };

/** By the number of meals: the hours at which the next one comes into focus. */
const FOUR_MEAL_HOURS = [11, 16, 20];
const OTHER_MEAL_HOURS: Record<number, number[]> = { 2: [16], 3: [12, 18], 5: [10, 14, 17, 20] };

export function todayNutritionSummary(day: unknown, hour: number): NutritionSummary {
  const meals = readList(readRecord(day).meals).map((meal, index) => ({
    meal: readRecord(meal),
    index,
    slot: mealSlotFromMeal(meal, index),
  }));
  const slots = meals.map(({ slot }) => slot);
  meals.sort((a, b) => canonicalMealOrderIndex(a.slot, slots) - canonicalMealOrderIndex(b.slot, slots));

  const focus = meals[todayFocusMealIndexByClock(meals.length, hour)];
  return {
    meals,
    focusMeal: focus?.meal ?? null,
    focusMealSlot: focus?.slot ?? 'breakfast',
    focusTitle: firstText(focus?.meal.title, focus?.meal.name, 'Питание'),
    focusTotals: todayMealTotals(focus?.meal),
  };
}

function todayFocusMealIndexByClock(mealCount: number, hour: number): number {
  const passed = (OTHER_MEAL_HOURS[mealCount] ?? FOUR_MEAL_HOURS).filter((start) => hour >= start);
  return Math.min(mealCount - 1, passed.length);
}

/** The meal's own figures when it has any, else the sum of its items, not rounded yet. */
export function todayMealTotals(meal: unknown): Macros {
  const own = macrosBy((name) => numFood(firstPresent(meal, MEAL_FIELDS[name])));
  if (hasMacros(own)) return own;
  return itemsMacros(planMealItems(meal));
}
