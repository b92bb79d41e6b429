/** The items of a day log as the day's breakdown counts and groups them. */
import { firstText, type JsonRecord } from '../read';
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from './dayLog';
import {
  canonicalMealOrderIndex,
  canonicalMealTitle,
  mealSlotsEquivalent,
  normalizeMealSlot,
} from './mealSchedule';

export interface LoggedMeal {
  slot: string;
  title: string;
  items: JsonRecord[];
}

/** Logged through the meal editor; everything else is the ration builder's. */
export const isPlanDayItem = (item: JsonRecord) =>
  firstText(item.list_scope, item.confirmation_source) === NUTRITION_LOG_SCOPE_PLAN_DAY;

export const confirmationSlotOf = (item: JsonRecord) =>
  firstText(item.confirmation_meal_slot, item.meal_slot);

export const isInSlot = (item: JsonRecord, slot: string) =>
  mealSlotsEquivalent(confirmationSlotOf(item), slot);

/** The meals in the order of the day, each with its items in the order logged. */
export function groupConfirmedNutritionItems(items: readonly JsonRecord[]): LoggedMeal[] {
  const slotOf = (item: JsonRecord) =>
    normalizeMealSlot(firstText(item.meal_slot, item.confirmation_meal_slot, 'extra'));
  const slots = [...new Set(items.map(slotOf))];
  return [...slots]
    .sort((a, b) => canonicalMealOrderIndex(a, slots) - canonicalMealOrderIndex(b, slots))
    .map((slot) => ({
      slot,
      title: canonicalMealTitle(slot, 'Другой приём'),
      items: items.filter((item) => slotOf(item) === slot),
    }));
}
