/*
 * Sample data for the log tests: a week that ends on `TODAY`, a pie for the ration builder, and
 * the request that deletes it again.
 */
import type { NutritionLogItemRequest } from './dayLog';

export const TODAY = '2025-01-12';
export const WEEK = ['06', '07', '08', '09', '10', '11', '12'].map((day) => `2025-01-${day}`);

export function pieOn(ymd: string): NutritionLogItemRequest {
  return {
    user_id: 'usr_solo',
    ymd,
    list_scope: 'ration_builder',
    meal_slot: 'lunch',
    food_id: null,
    name: 'Бабушкин пирог',
    grams: 150,
    source: 'manual_custom',
    note: null,
    per100_override: { kcal: 240, protein: 6, fat: 10, carbs: 32 },
  };
}

/** The deletion of the item that a write has just added. */
export function deletionOf({ day_log }: Record<string, unknown>) {
  // Takes the last item as the new one, so the log must not be empty and must come from an add to
  // the ration builder.
  const { user_id, ymd, items } = day_log as { user_id: string; ymd: string; items: { id: string }[] };
  return { user_id, ymd, item_id: items.at(-1)!.id, list_scope: 'ration_builder' as const };
}
