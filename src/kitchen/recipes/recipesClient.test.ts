/*
 * Runs the recipe client against a service fixture, so the tests see both what the client returns
 * and which requests arrive. They cover ids in paths, the wording of refusals, the figures of a
 * calculation and the advice for a meal.
 */
import { readPlan } from '@service/routes/plan.fixture';
import { signedIn } from '../kitchen.fixture';
import {
  calculateNutritionRecipe,
  deleteMyNutritionRecipe,
  getCookedBatchMemoryPreview,
  listNutritionRecipes,
  suggestDishForMeal,
} from './recipesClient';

test('an id never leads to another path', async () => {
  const service = await signedIn();
  // Percent-encoding leaves dots as they are, and a URL parser resolves such a segment away, so
  // these ids have to be rejected before anything is sent.
  for (const id of ['.', ' .. '])
    await expect(deleteMyNutritionRecipe(id, {})).rejects.toThrow('invalid_path_segment');
  // These do reach the service, which knows no such recipe.
  for (const id of ['', ' a/b c '])
    await expect(deleteMyNutritionRecipe(id, {})).rejects.toMatchObject({ status: 404 });
  // Just two requests were recorded: the dotted ids sent none, and the slash arrived encoded,
  // within a single segment.
  expect(service.requests('DELETE /').map(({ path }) => path)).toEqual([
    '/nutrition/recipes/mine/',
    '/nutrition/recipes/mine/a%2Fb%20c',
  ]);
});

// The rows follow the order of preference: the code in `detail`, `detail` as text, `message`, then
// the bare status. A body that is no JSON is quoted as it is.
test.each([
  [{ detail: { code: 'c' } }, 'c'],
  [{ detail: 'x y' }, 'x y'],
  [{ message: 'm' }, 'm'],
  [{}, '400'],
  ['Bad gateway', 'Bad gateway'],
])('the refusal %j is worded with "%s"', async (body, code) => {
  (await signedIn()).fault('GET /nutrition/recipes', { status: 400, body });
  await expect(listNutritionRecipes({})).rejects.toThrow(`nutrition recipes 400: ${code}`);
});

test('the figures of every catalogue recipe agree with each other, and a family gets its portions', async () => {
  await signedIn('family');
  for (const { id } of await listNutritionRecipes({})) {
    const { ingredients, perPortion, servings, familyPortions } = await calculateNutritionRecipe(
      id,
      { use_active_group: true },
      {},
    );
    const kcal = ingredients.reduce((sum, ingredient) => sum + ingredient.kcal!, 0);
    // A precision of -1 allows a difference of less than 5 kcal, which leaves room for rounded
    // figures.
    expect(perPortion!.kcal * servings!).toBeCloseTo(kcal, -1);
    // The fixture's family has portions of exactly two sizes, so equal shares for all would fail
    // here.
    expect(new Set(familyPortions.map(({ grams }) => grams)).size).toBe(2);
  }
});

test('cooked foods of a meal are advised as the dish that is made of them', async () => {
  const service = await signedIn();
  const memory = await getCookedBatchMemoryPreview({ week_plan: (await readPlan(service)).week_plan }, {});
  // Cod and potato are to be recognised as one dish, while the apple has no place in it and is
  // expected apart.
  const items = ['cod_baked', 'potato_baked', 'apple'].map((food_id) => ({ food_id, grams: 150 }));
  const request = {
    meal_type: null,
    day_index: 0,
    items,
    cooked_batch_memory_shadow: memory,
    availability_context: null,
  };
  expect((await suggestDishForMeal(request, {})).selected_candidate).toMatchObject({
    recipe_id: 'fish_potato_bake',
    cook_separately: ['Яблоко'],
  });
});
