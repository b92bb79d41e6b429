/*
 * Exercises the food log through its routes: adding food, confirming meals, taking items back and
 * reading the day. Every test gets a new service at a fixed time, and `add` and `confirm` aim at
 * today's planned dinner unless a test overrides fields. `wholeDay` names no list, so it shows
 * items of the plan and of the ration builder together. The order of calls matters in most tests,
 * because food added before a confirmation is treated differently from food added after it.
 */
import { startService, type TestService } from '@testing/startService';
import type { LogItem } from '../world/foodLog';
import { foodById } from '../world/foods/foods';
import { macrosOf } from '../world/foods/food';
import { plannedMeals } from '../world/plan/planWeeks';

const TODAY = '2025-03-12';
const place = { user_id: 'usr_solo', ymd: TODAY, list_scope: 'plan_day', meal_slot: 'dinner' };
/**
 * Has no catalogue id and names only the four macros, so its micronutrients are unknown rather
 * than zero.
 */
const homemade = { food_id: null, per100_override: { kcal: 210, protein: 12, fat: 10, carbs: 18 } };

let service: TestService;
beforeEach(() => {
  // The time is set before the service starts, so that "today" is the same day on both sides and
  // 13 March counts as the future.
  jest.useFakeTimers({ now: new Date(`${TODAY}T09:00:00Z`) });
  service = startService();
});

/**
 * Builds a snapshot item as the phone would send it. Fibre is overwritten with zero, so a log that
 * trusted the phone's numbers can be told from one that uses the catalogue's.
 */
function planned(foodId: string, grams: number) {
  const { name, per100 } = foodById(foodId);
  const macros = macrosOf(per100, grams);
  return { id: 'phone_made', food_id: foodId, name, grams, per100: { ...per100, fiber_g: 0 }, macros };
}

const add = (fields: object) =>
  service.call('solo', 'POST /nutrition/log/item', {
    ...place,
    name: 'Еда',
    grams: 100,
    source: 'manual_custom',
    ...fields,
  });
const confirm = (fields: object = {}) =>
  service.call('solo', 'POST /nutrition/log/meal/confirm', {
    ...place,
    request_id: 'meal_confirm:dinner',
    ...fields,
  });
const wholeDay = async () =>
  (await service.call('solo', `GET /nutrition/log/day?user_id=usr_solo&ymd=${TODAY}`)).body;

test('totals count every item; micronutrients count what was eaten and is known', async () => {
  const known = { kcal: 100, protein: 10, fat: 4, carbs: 6, fiber_g: 4 };
  await add({ food_id: null, per100_override: known, grams: 150 });
  await add({ ...homemade, grams: 50 });
  await confirm();
  // Added after the dinner was confirmed and to another meal, so it stays uneaten: it counts in
  // the totals but not in the actual nutrients.
  await add({ food_id: null, per100_override: known, meal_slot: 'lunch' });

  const { totals, nutrition_day_resolution: resolution } = await wholeDay();
  // Energy is 150 g at 100 kcal, 50 g at 210 and 100 g at 100: 150 + 105 + 100 = 355.
  expect(totals).toEqual({ kcal: 355, protein: 31, fat: 15, carbs: 24 });
  // Only the dinner is eaten. Its 150 g with known fibre give 4 × 1.5 = 6 g, and they are 150 of
  // 200 g eaten, hence the ratio of 0.75. Sugar is known for neither item, so its total is null
  // and not 0.
  expect(resolution.nutrient_summaries.actual.nutrients.slice(0, 2)).toMatchObject([
    { nutrient_id: 'fiber_g', total: 6, percent: 20, known_ratio: 0.75 },
    { nutrient_id: 'sugar_g', total: null, percent: null, known_ratio: 0 },
  ]);
});

test('a planned meal confirmed twice is logged once, with the micronutrients of the catalogue', async () => {
  // The snapshot holds a banana too. Its 120 g take the place of these 100 g, while the homemade
  // food, which is not in the snapshot, is kept.
  await add({ food_id: 'banana' });
  await add(homemade);
  const snapshot = { items_snapshot: [planned('buckwheat_boiled', 200), planned('banana', 120)] };
  const first = await confirm(snapshot);
  const second = await confirm(snapshot);

  expect(second.body.day_log).toEqual(first.body.day_log);
  expect(first.body.day_log.items).toMatchObject([
    { food_id: null, confirmed: true },
    { food_id: 'buckwheat_boiled', confirmed: true, per100: foodById('buckwheat_boiled').per100 },
    { food_id: 'banana', grams: 120, source: 'plan_day_snapshot' },
  ]);
});

test('food added by hand is eaten with its meal, and at once when the meal is eaten already', async () => {
  await add({ ...homemade, name: 'Яйцо', grams: 110, note: '2 шт; 1 яйцо ≈ 55 г' });
  const { body } = await confirm({ items_snapshot: [planned('buckwheat_boiled', 200)] });
  expect(body.day_log.items).toHaveLength(2);
  await add({ food_id: 'apple', name: 'Яблоко' });
  await add({ food_id: 'apple', name: 'Яблоко', meal_slot: 'lunch' });
  // The egg and the buckwheat were eaten by the confirmation, the first apple on being added to
  // the eaten dinner. The second went to a lunch that nobody has confirmed.
  expect((await wholeDay()).items.map((item: LogItem) => item.confirmed)).toEqual([true, true, true, false]);
});

test('without a snapshot a meal is confirmed as logged, and only an empty one as planned', async () => {
  await add({ food_id: 'banana', meal_slot: 'lunch' });
  await confirm({ meal_slot: 'lunch' });
  await confirm();
  const dinner = plannedMeals(service.member(), service.world.clock.today()).at(-1)?.items ?? [];
  // Guards the next check: with an empty planned dinner it would pass without proving that
  // anything was logged from the plan.
  expect(dinner).not.toEqual([]);
  expect((await wholeDay()).items).toMatchObject([
    { food_id: 'banana', confirmed: true },
    ...dinner.map(({ foodId, grams }) => ({ food_id: foodId, grams, confirmed: true })),
  ]);
});

test('the last meal opens the evening card, which stays open when the meal is taken back', async () => {
  const isOpen = async () => (await service.call('solo', 'GET /day-reviews/today')).body.unlocked;
  await confirm({ meal_slot: 'lunch', items_snapshot: [planned('banana', 120)] });
  expect(await isOpen()).toBe(false);

  const { body } = await confirm({ items_snapshot: [planned('banana', 120)] });
  expect(body.secret_room_event).toMatchObject({ event_type: 'secret_room_available' });
  // Index 1 is the dinner's banana, because the answer to a confirmation in the plan lists the
  // whole day and lunch was logged first.
  await service.call('solo', 'DELETE /nutrition/log/item', { ...place, item_id: body.day_log.items[1].id });
  expect((await wholeDay()).items).toMatchObject([{ meal_slot: 'lunch' }]);
  expect(await isOpen()).toBe(true);
});

// The first case names the same meal differently: the ration builder's `second_main_meal` collides
// with the plan's `dinner`, so one meal cannot be eaten in both lists.
test.each([
  [{ list_scope: 'ration_builder', meal_slot: 'second_main_meal' }, 409, 'meal_already_confirmed_elsewhere'],
  [{ ymd: '2025-03-13' }, 422, 'future_meal_confirmation_not_allowed'],
  [{ user_id: 'usr_ward' }, 403, 'foreign_user_forbidden'],
])('with dinner eaten from the plan, confirming %j is refused', async (fields, status, code) => {
  await confirm({ items_snapshot: [planned('banana', 120)] });
  expect(await confirm(fields)).toMatchObject({ status, body: { detail: { code } } });
});

test('breakfast in the ration builder takes in the items that have no meal of their own', async () => {
  // The first two slots are moved to breakfast by the confirmation. Lunch is a meal of its own and
  // must stay as it is.
  for (const slot of ['first_main_meal', 'other', 'lunch']) {
    await add({ ...homemade, list_scope: 'ration_builder', meal_slot: slot });
  }
  await confirm({ list_scope: 'ration_builder', meal_slot: 'breakfast' });
  expect((await wholeDay()).items).toMatchObject([
    { meal_slot: 'breakfast', confirmed: true },
    { meal_slot: 'breakfast', confirmed: true },
    { meal_slot: 'lunch', confirmed: false },
  ]);
});
