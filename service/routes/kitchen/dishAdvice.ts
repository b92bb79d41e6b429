/*
 * Advises on cooked dishes by reading the food and recipe catalogues, and stores nothing. One
 * route matches the foods of a meal against the recipes that fit the member's diet and names the
 * best match, or advises cooking separately. The other walks a week plan and gathers the days on
 * which ready dishes are served.
 */
import { z } from 'zod';
import { firstText, readLenientNumber, readRecords, readText } from '@/lib/read';
import { route, type Area } from '../../frame/route';
import { findFood } from '../../world/foods/foods';
import { recipeCatalogue } from '../../world/kitchen/catalogue';
import { isInDiet } from '../../world/kitchen/recipes';

const records = z.array(z.record(z.string(), z.unknown()));

const adviceSchema = z.object({
  meal_type: z.string().nullable(),
  day_index: z.int().nullable(),
  items: records,
  cooked_batch_memory_shadow: z.looseObject({}).nullable(),
  availability_context: z.looseObject({}).nullable(),
});

/** The catalogue recipe that shares the most foods with the meal, and at least two. It has nothing that the member avoids. */
const suggestDish = route(
  'POST /nutrition/recipes/suggest-for-meal',
  { body: adviceSchema },
  ({ member, body }) => {
    // Foods that the catalogue does not know are dropped here, so they also stay out of the score.
    // Grams that cannot be read become 0, and the food still counts.
    const served = body.items.flatMap((item) => {
      const food = findFood(firstText(item.food_id, item.id));
      return food ? [{ food, grams: readLenientNumber(item.grams) ?? 0 }] : [];
    });
    // The diet filter comes before the ranking, so an avoided recipe cannot push out a permitted
    // one. The sort is stable: of two recipes with equal counts the one earlier in the catalogue
    // wins.
    const [best] = recipeCatalogue()
      .filter((recipe) => isInDiet(member, recipe))
      .map((recipe) => ({
        recipe,
        shared: served.filter(({ food }) =>
          recipe.ingredients.some(({ food_id }) => food_id === food.purchaseId),
        ),
      }))
      .sort((a, b) => b.shared.length - a.shared.length);
    // Also catches the case where the diet filter left no recipe at all and best is undefined.
    if (!best || best.shared.length < 2) {
      return {
        advice: {
          compatibility: { status: 'cook_separately', score: 0 },
          selected_candidate: null,
          next_action: 'show_separate_cooking_advice',
        },
      };
    }

    const { recipe, shared } = best;
    // With 3 known foods served and 2 of them shared this gives 67. The check above guarantees at
    // least two served foods, so the division never meets zero.
    const score = Math.round((100 * shared.length) / served.length);
    const selected_candidate = {
      recipe_id: recipe.recipe_id,
      title: recipe.title,
      message_ru: `Из этих продуктов получится «${recipe.title}».`,
      score,
      matched_items: shared.map(({ food, grams }) => ({ food_id: food.id, name: food.name, grams })),
      cook_separately: served.filter((item) => !shared.includes(item)).map(({ food }) => food.name),
      replacement_suggestions: [],
    };
    return {
      advice: {
        compatibility: { status: 'dish', score },
        selected_candidate,
        next_action: 'open_recipe_preview',
      },
    };
  },
);

/** The soups and ready dishes of a week, each with its days. */
const previewBatches = route(
  'POST /nutrition/recipes/cooked-batch-memory/preview',
  { body: z.object({ week_plan: records }) },
  ({ body }) => {
    const daysByDish: Record<string, number[]> = {};
    body.week_plan.forEach((day, dayIndex) => {
      for (const item of readRecords(day.meals).flatMap((meal) => readRecords(meal.items))) {
        const food = findFood(readText(item.food_id));
        // The index is pushed for every serving, so a dish at two meals of day 0 gives [0, 0].
        if (food?.category === 'dishes') (daysByDish[food.id] ??= []).push(dayIndex);
      }
    });
    return { cooked_batch_memory_shadow: Object.keys(daysByDish).length > 0 ? daysByDish : null };
  },
);

export const dishAdviceArea: Area = { routes: [suggestDish, previewBatches] };
