/*
 * Tests the food search over its two sources, the catalogue and the member's own library, against
 * a test service. It looks at what each source is asked for, what happens when one fails, and how
 * the two answers become one list or stay apart in a group search.
 */
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createMyFoodLibraryItem } from './foodLibraryClient';
import { searchNutritionFoodGroups, searchNutritionFoods } from './foodSearch';

const CATALOGUE = 'GET /nutrition/foods/search';
const LIBRARY = 'GET /nutrition/food-library/mine';
let service: TestService;

const addOwnFood = (title: string) =>
  createMyFoodLibraryItem({ title, brand: 'Ферма', per100: { kcal: 120, protein: 17, fat: 5, carbs: 2 } });

beforeEach(async () => {
  service = startService();
  await signIn(service);
});

// Only a search made up of meat words alone raises the limit to 30, and punctuation does not count
// as a word. '?!' has no words at all and keeps the default of 10.
test.each([
  ['мясо', '30'],
  ['Мясное, мясо!', '30'],
  ['мясо курица', '10'],
  ['?!', '10'],
])('a group search for %p asks the catalogue for %s foods and the library for 10', async (q, limit) => {
  await searchNutritionFoodGroups(q);
  expect(service.requests(CATALOGUE).map(({ query }) => query)).toEqual([{ q, limit }]);
  expect(service.requests(LIBRARY).map(({ query }) => query)).toEqual([{ q, limit: '10' }]);
});

test('a failing library leaves the catalogue’s foods, a failing catalogue fails the search', async () => {
  service.fault(LIBRARY, { status: 500 });
  const { items, groups, personal_items } = await searchNutritionFoodGroups('мясо', 10);
  expect(items.length).toBeGreaterThan(0);
  expect(groups.length).toBeGreaterThan(0);
  expect(personal_items).toEqual([]);

  // The catalogue's failure is not caught, unlike the library's, so its status and body reach the
  // caller.
  service.fault(CATALOGUE, { status: 500, body: 'down' });
  await expect(searchNutritionFoodGroups('мясо')).rejects.toThrow('nutrition foods search 500: down');
});

test('the member’s own foods come first, or apart in a group search', async () => {
  await addOwnFood('Творог деревенский');
  const own = expect.objectContaining({ name: 'Творог деревенский · Ферма', source: 'user_food_library' });

  const foods = await searchNutritionFoods('творог');
  expect(foods[0]).toEqual(own);
  expect(foods).toContainEqual(expect.objectContaining({ id: 'cottage_cheese_5' }));
  expect((await searchNutritionFoodGroups('творог')).personal_items).toContainEqual(own);
});

test('a merged list has no repeats and keeps the limit; the catalogue alone stays as it is', async () => {
  const own = await addOwnFood('Шанежка');
  // The first has the own food's id but no `source`, so it counts as the catalogue's and stays. '
  // bun ' equals 'bun' once trimmed and is dropped; foods without an id are told apart by name.
  const items = [
    { id: own?.library_food_id, name: 'Тёзка' },
    { id: 'bun', name: 'Булка' },
    { id: ' bun ', name: 'Булка ещё раз' },
    { name: 'Ватрушка' },
    { name: 'Калач' },
  ];
  service.fault(CATALOGUE, { status: 200, body: { items }, times: 2 });

  // Five foods are left without the repeat, and the limit of 4 cuts off 'Калач'.
  const merged = await searchNutritionFoods('шанежка', 4);
  expect(merged.map(({ name }) => name)).toEqual(['Шанежка · Ферма', 'Тёзка', 'Булка', 'Ватрушка']);
  service.fault(LIBRARY, { status: 500 });
  // Nothing is merged here, so the repeat stays and all five entries come back despite the limit.
  expect(await searchNutritionFoods('шанежка', 4)).toEqual(items);
});

test('a search may take in the supply catalogue and leave out the library', async () => {
  await searchNutritionFoods('протеин', 8, { includeSupplyProducts: true, includeUserLibrary: false });
  expect(service.requests(CATALOGUE)[0]?.query).toMatchObject({ include_supply_products: '1' });
  expect(service.requests(LIBRARY)).toEqual([]);
});
