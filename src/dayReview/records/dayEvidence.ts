import { readText, readTexts } from '@/lib/read';
import { amount, listOf, optional, record, yes } from './shape';

export const readDayMacros = record({ kcal: amount, protein: amount, fat: amount, carbs: amount });

/** How the day's food may have driven hunger. */
export type DayFoodResponse = ReturnType<typeof readDayFoodResponse>;

const readDayFoodResponse = record({
  response_class: readText,
  /** 0 to 100. */
  response_index_avg: amount,
  main_cause: readText,
  user_explanation: readText,
  next_action: readText,
  high_response_meals: listOf(
    record({ meal_slot: readText, label: readText, response_index: amount, main_cause: readText }),
  ),
  late_fast_carb: Boolean,
  liquid_carb_present: Boolean,
  fat_refined_carb_combo_day: Boolean,
  low_satiety_day: Boolean,
  protein_protected: Boolean,
  fiber_low: Boolean,
});

/** The facts of a day, from which its reading is built. */
export type DayEvidence = ReturnType<typeof readDayEvidence>;

export const readDayEvidence = record({
  nutrition: record({
    macros: readDayMacros,
    confirmed_meals_count: amount,
    /** Names of sweet foods and drinks. */
    fast_carb_examples: readTexts,
    meals: listOf(
      record({ meal_slot: readText, label: readText, macros: readDayMacros, fast_carb_examples: readTexts }),
    ),
    /** How much of the day is in the diary. */
    map_accuracy: readText,
    day_food_response: optional(readDayFoodResponse),
  }),
  movement: record({ steps: amount, target_steps: amount }),
  training: record({ completed: yes, planned: yes }),
});
