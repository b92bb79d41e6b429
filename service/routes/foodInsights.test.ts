/*
 * Sends foods to the batch insights route and checks the answer at two levels: one insight per
 * food, and one verdict for the meal as a whole. Each call of `ask` starts a service of its own,
 * so nothing carries over from one case to the next.
 */
import { startService } from '@testing/startService';
import { allFoods, foodById } from '../world/foods/foods';

/**
 * The sent per100 is all zeros, so the iron value that the first test expects can only come from
 * the service's own catalogue.
 */
async function ask(foodIds: string[], meal_slot = 'lunch') {
  const items = foodIds.map(foodById).map(({ id, name, portionGrams }) => ({
    food_id: id,
    id,
    item_id: id,
    name,
    grams: portionGrams,
    per100: { kcal: 0, protein: 0, fat: 0, carbs: 0 },
  }));
  const context = { ymd: '2025-01-12', meal_slot, meal_title: 'Приём', source: 'autoplan' };
  return (
    await startService().call('solo', 'POST /nutrition/food-insights/batch', { items, context, seed: null })
  ).body;
}

test("every food has an insight in its place, with the catalogue's micronutrients", async () => {
  const foods = allFoods();
  // Matching against an array also compares length and order, so an insight that is dropped or
  // moved fails here.
  expect((await ask(foods.map(({ id }) => id))).items).toMatchObject(
    foods.map(({ name, per100 }) => ({
      title: name,
      micronutrients: expect.arrayContaining([
        expect.objectContaining({ nutrient_id: 'iron_mg', per100: per100.iron_mg }),
      ]),
    })),
  );
});

test.each([
  [['chicken_breast_baked', 'buckwheat_boiled'], 'soft', 'meal_has_protein_fiber_base'],
  [['crisps', 'lemonade'], 'risky', 'liquid_carb_plus_fat_salt_crunch_combo'],
])('a meal of %j is %s', async (foodIds, response_class, reason) => {
  expect((await ask(foodIds, 'dinner')).meal_response).toMatchObject({
    response_class,
    reason_codes: expect.arrayContaining([reason]),
  });
});
