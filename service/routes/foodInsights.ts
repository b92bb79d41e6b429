/*
 * Answers a batch of foods with one insight for each and, when there are foods, a verdict on the
 * meal they form. Sent items are first turned into portions that join the catalogue entry, the
 * nutrient values and the grams. Both results are then computed from those same portions, and
 * nothing is stored.
 */
import { z } from 'zod';
import { readLenientNumber } from '@/lib/read';
import { text, ymd } from '../frame/fields';
import { route, type Area } from '../frame/route';
import { foodInsight } from '../world/foods/foodInsight';
import { mealResponse } from '../world/foods/foodResponse';
import { findFood } from '../world/foods/foods';
import { knownPer100, sentPer100Schema } from '../world/ownFoods';

const id = z.string().nullable();

const readInsights = route(
  'POST /nutrition/food-insights/batch',
  {
    body: z.object({
      items: z.array(
        z.object({
          food_id: id,
          id,
          item_id: id,
          name: text,
          grams: z.union([z.number(), z.string()]).nullish(),
          per100: sentPer100Schema,
        }),
      ),
      context: z
        .object({ ymd: ymd.or(z.literal('')), meal_slot: text, meal_title: text, source: z.string() })
        .nullable(),
      seed: text.nullable(),
    }),
  },
  ({ member, body: { items, context, seed } }) => {
    const slot = context?.meal_slot ?? '';
    // Matches parts of slot names, so `first_main_meal` counts as morning and `second_main_meal`
    // as evening, while `lunch` or a missing context sets neither.
    const time = { isMorning: /breakfast|first/.test(slot), isEvening: /dinner|second/.test(slot) };
    // Values the service knows for the food win over the sent ones, which serve only as a
    // fallback. Grams that cannot be read count as 0.
    const portions = items.map((item) => ({
      name: item.name,
      food: findFood(item.food_id ?? ''),
      per100: knownPer100(member, item.food_id) ?? item.per100,
      grams: readLenientNumber(item.grams) ?? 0,
    }));
    // Insights keep the order of the sent items. An empty batch has no meal to judge, so its
    // response is null.
    return {
      items: portions.map((portion) => foodInsight(portion, portion.name, seed ?? '', time.isEvening)),
      meal_response: portions.length > 0 ? mealResponse(portions, time) : null,
    };
  },
);

export const foodInsightsArea: Area = { routes: [readInsights] };
