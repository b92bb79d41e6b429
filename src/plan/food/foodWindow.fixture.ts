/*
 * Builds small days, meals, logs and window options for the food tests. Extra fields are spread
 * last, so a test states just what differs from the default.
 */
import type { JsonRecord } from '@/lib/read';
import type { DayFoodWindowOptions } from './foodWindow';

export const YMD = '2026-03-11';

/**
 * Energy is given per 100 g, so with the default weight `kcal` is also the item's total; at 50 g,
 * 200 would count as 100.
 */
export const food = (name: string, kcal: number, grams = 100) => ({
  food_id: name,
  name,
  grams,
  per100: { kcal },
});

export const meal = (slot: string, fields: JsonRecord = {}) => ({
  slot,
  items: [food('Рис', 200)],
  ...fields,
});

export const dayOf = (meals: JsonRecord[], fields: JsonRecord = {}) => ({
  ymd: YMD,
  day_index: 2,
  meals,
  ...fields,
});

export const eaten = (...slots: string[]) => ({
  items: slots.map((meal_slot) => ({ meal_slot, confirmed: true })),
});

export const optionsWith = (changes: Partial<DayFoodWindowOptions> = {}): DayFoodWindowOptions => ({
  readOnly: false,
  requireFamilyMealSnapshot: false,
  familyNutritionPending: false,
  familyNutritionError: '',
  actualNutritionLog: null,
  dayTargets: null,
  remainingDayShadow: null,
  focusMealSlot: null,
  focusMealIndex: null,
  remainingRebalanceApplyContext: null,
  ...changes,
});
