/*
 * Checks how a member's own food is turned into the catalogue's shape and how such a food is
 * recognised.
 */
import { isUserFoodLibraryFood, userFoodLibraryItemToNutritionFood } from './libraryFood';

test('a library food takes the catalogue’s shape, with unknown micronutrients left out', () => {
  const per100 = { kcal: '330', protein: 12, fat: '', fiber_g: 0, iron_mg: null };
  const item = { library_food_id: 'uf_1', title: ' Греча ', brand: 'Ясно ', default_amount: 80, per100 };
  // Strict equality also fails on a key that is present but undefined, so `iron_mg` must be
  // absent, while a `fiber_g` of 0 stays. The brand is trimmed in the name only.
  expect(userFoodLibraryItemToNutritionFood(item)).toStrictEqual({
    id: 'uf_1',
    name: 'Греча · Ясно',
    per100: { kcal: 330, protein: 12, fat: 0, carbs: 0, fiber_g: 0 },
    source: 'user_food_library',
    library_food_id: 'uf_1',
    brand: 'Ясно ',
    default_amount: 80,
    default_unit: 'g',
  });
  expect(userFoodLibraryItemToNutritionFood({})).toMatchObject({ id: '', name: 'Мой продукт', brand: null });
});

// `id` goes before `food_id`, so "rice" hides the "uf_" prefix.
test.each([
  [{ source: 'user_food_library' }, true],
  [{ food_id: 'uf_1' }, true],
  [{ id: 'rice', food_id: 'uf_1' }, false],
  [null, false],
])('%j is the member’s own food: %p', (food, own) => {
  expect(isUserFoodLibraryFood(food)).toBe(own);
});
