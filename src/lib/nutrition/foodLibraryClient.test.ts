/*
 * Exercises the member's own food library through its client, on a service started and signed in
 * anew for each test. One food is followed from creation to deletion. The rest covers repeated
 * sending, limits, unusable ids and the shapes that a refusal or an empty answer may take.
 */
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import {
  createMyFoodLibraryItem,
  deleteMyFoodLibraryItem,
  listMyFoodLibrary,
  updateMyFoodLibraryItem,
} from './foodLibraryClient';

const bun = { title: 'Шанежка', per100: { kcal: 230, protein: 6, fat: 8, carbs: 34 } };
let service: TestService;

beforeEach(async () => {
  service = startService();
  await signIn(service);
});

test('a food is created as a private one, changed and deleted', async () => {
  const created = await createMyFoodLibraryItem(bun);
  // The route is matched by its start, so this finds the request to
  // `/nutrition/food-library/mine`. The id is the default prefix, the time in milliseconds and
  // eight hexadecimal digits.
  expect(service.requests('POST /nutrition/food-library')[0]?.body).toEqual({
    ...bun,
    default_unit: 'g',
    source: 'manual',
    visibility: 'private',
    request_id: expect.stringMatching(/^user_food_\d{13}_[0-9a-f]{8}$/),
  });

  const id = String(created?.library_food_id);
  // The spaces must be gone from the path, or the food would not be found.
  expect(await updateMyFoodLibraryItem(` ${id} `, { brand: 'Пекарня' })).toMatchObject({ brand: 'Пекарня' });
  await deleteMyFoodLibraryItem(id);
  expect(await listMyFoodLibrary({ q: 'шанежка' })).toEqual([]);
  expect(await listMyFoodLibrary({ q: 'шанежка', include_deleted: true })).toMatchObject([
    { brand: 'Пекарня' },
  ]);
});

test('a food sent again under its request id after a lost answer is there once', async () => {
  // The fixed id is what joins the two calls: without it each would make its own, and the service
  // would see two foods.
  const item = { ...bun, request_id: 'ration_builder_1_ab' };
  service.fault('POST /nutrition/food-library', { lose: 'answer', times: 1 });
  await expect(createMyFoodLibraryItem(item)).rejects.toThrow();
  await createMyFoodLibraryItem(item);
  expect(await listMyFoodLibrary({ q: 'шанежка' })).toHaveLength(1);
});

// 0 counts as no limit and becomes 100, while 1000 and -5 are held to the range from 1 to 500.
test.each([
  [0, '100'],
  [1000, '500'],
  [-5, '1'],
])('a list with a blank search and the limit %i asks for %s foods', async (limit, asked) => {
  await listMyFoodLibrary({ q: '  ', limit });
  expect(service.requests('GET /nutrition/food-library')[0]?.query).toEqual({ limit: asked });
});

test.each(['', ' ', '.', '..'])(
  'the id %p, which would name the whole library, is never sent',
  async (id) => {
    await expect(deleteMyFoodLibraryItem(id)).rejects.toThrow('invalid_path_segment');
    await expect(updateMyFoodLibraryItem(id, bun)).rejects.toThrow('invalid_path_segment');
    // Every path starts with `/`, so this rules out a DELETE or PUT to any address.
    expect([...service.attempts('DELETE /'), ...service.attempts('PUT /')]).toEqual([]);
  },
);

test.each([
  [{ detail: { code: 'duplicate' } }, 'duplicate', 'food library create 409: duplicate'],
  [
    { detail: { code: 'duplicate', message: 'Такой продукт уже есть.' } },
    'duplicate',
    'Такой продукт уже есть.',
  ],
  [{ detail: 'duplicate' }, '', 'food library create 409'],
  ['Conflict', '', 'food library create 409'],
])('a refusal with %j has the code %p and says %p', async (body, code, message) => {
  service.fault('POST /nutrition/food-library', { status: 409, body });
  await expect(createMyFoodLibraryItem(bun)).rejects.toMatchObject({ status: 409, code, message });
});

test('an empty success describes no food and is no error', async () => {
  // An empty body reads as a record without fields: missing `items` give an empty list, and a
  // missing food gives null.
  service.fault('GET /nutrition/food-library', { status: 200, body: '' });
  service.fault('POST /nutrition/food-library', { status: 200, body: '' });
  expect(await listMyFoodLibrary()).toEqual([]);
  expect(await createMyFoodLibraryItem(bun)).toBeNull();
});
