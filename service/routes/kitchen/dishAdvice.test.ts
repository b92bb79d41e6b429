/*
 * Checks that the dietary settings in a member's profile reach what the kitchen offers, both in
 * the dish suggested for a meal and in the list of soups.
 */
import { startService } from '@testing/startService';
import { saveProfile } from '../plan.fixture';

test.each([
  ['greek_yogurt', 'blueberry', { allergies: ['Орехи'] }],
  ['potato_boiled', 'mushrooms_stewed', { vegetarian: true }],
  ['egg_boiled', 'tomato', { lactoseFree: true }],
])('a dish of %s and %s is not advised to who avoids something else in it', async (one, other, dietary) => {
  const service = startService();
  // The same meal is sent before and after the profile is saved. The first answer must hold a
  // candidate; otherwise the later null could simply mean that the two foods match no recipe.
  const advised = async () => {
    const items = [one, other].map((food_id) => ({ food_id, grams: 100 }));
    const meal = { meal_type: 'snack', day_index: 0, items };
    const { body } = await service.call('solo', 'POST /nutrition/recipes/suggest-for-meal', {
      ...meal,
      cooked_batch_memory_shadow: null,
      availability_context: null,
    });
    return body.advice.selected_candidate;
  };
  expect(await advised()).not.toBeNull();
  await saveProfile(service, 'solo', { dietary });
  expect(await advised()).toBeNull();
});

test('a vegetarian is offered no soup with meat or fish', async () => {
  const service = startService();
  await saveProfile(service, 'solo', { dietary: { vegetarian: true } });
  const { body } = await service.call('solo', 'GET /nutrition/soup-mode/recipes');
  // Matching against an array also fixes its length, so one further soup would fail this.
  expect(body.items).toMatchObject([{ recipe_id: 'lentil_tomato_soup' }]);
});
