/*
 * Runs the day-log client against a test service, with a new sign-in before each test and fake
 * timers set to 14:00 on `TODAY`. One item is added, confirmed and deleted, and its lists are read
 * again after each step. The other tests make the service fail and check what reaches the caller.
 */
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import {
  addNutritionLogItem,
  confirmNutritionMeal,
  deleteNutritionLogItem,
  getNutritionDayLog,
} from './dayLogClient';
import { deletionOf, pieOn, TODAY } from './foodLog.fixture';

/**
 * Names a meal and no item, so it covers the pie only while user, day, list and slot agree with
 * `pieOn`.
 */
const lunch = { user_id: 'usr_solo', ymd: TODAY, list_scope: 'ration_builder', meal_slot: 'lunch' } as const;
let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers({ now: new Date(`${TODAY}T14:00`) });
  service = startService();
  await signIn(service);
});

test('an item is added, confirmed and deleted in its own list', async () => {
  const logged = async (scope: 'plan_day' | 'ration_builder' | '') =>
    (await getNutritionDayLog('usr_solo', TODAY, scope)).items;
  const pie = (confirmed: boolean) => expect.objectContaining({ name: 'Бабушкин пирог', confirmed });

  const added = await addNutritionLogItem(pieOn(TODAY));
  expect(await logged('ration_builder')).toEqual([pie(false)]);
  expect(await logged('plan_day')).not.toContainEqual(pie(false));

  await confirmNutritionMeal(lunch);
  // The empty scope is not sent, so this reads the whole day, which may hold planned items too.
  expect(await logged('')).toContainEqual(pie(true));

  await deleteNutritionLogItem(deletionOf(added));
  expect(await logged('ration_builder')).toEqual([]);
});

test('a read outlasts one 503, a write is not sent again', async () => {
  service.fault('GET /nutrition/log/day', { status: 503, delayMs: 100, times: 1 });
  // Not awaited yet: under fake timers the 100 ms delay and the retry pass only when the next line
  // moves the clock.
  const reading = getNutritionDayLog('usr_solo', TODAY);
  await jest.advanceTimersByTimeAsync(280);
  expect(await reading).toMatchObject({ ymd: TODAY });
  expect(service.requests('GET /nutrition/log/day')).toHaveLength(2);

  service.fault('POST /nutrition/log/item', { status: 503, body: 'busy', times: 1 });
  await expect(addNutritionLogItem(pieOn(TODAY))).rejects.toThrow('nutrition add item 503: busy');
  expect(service.requests('POST /nutrition/log/item')).toHaveLength(1);
});

test('a page that is not JSON is no empty day', async () => {
  service.fault('GET /nutrition/log/day', { status: 200, body: '<html>Wi-Fi</html>' });
  await expect(getNutritionDayLog('usr_solo', TODAY)).rejects.toThrow('Network request failed');
});

test.each([
  [{ detail: { code: 'taken', message: 'Уже отмечено.' } }, 'taken', 'Уже отмечено.'],
  [{ code: 'taken' }, 'taken', 'nutrition confirm meal 409'],
  [{ detail: 'taken' }, '', 'nutrition confirm meal 409'],
  ['Conflict', '', 'nutrition confirm meal 409'],
])('a confirmation refused with %j has the code %p and says %p', async (body, code, message) => {
  // A body without `detail` is read as the detail itself, while a bare text gives no code.
  service.fault('POST /nutrition/log/meal/confirm', { status: 409, body });
  await expect(confirmNutritionMeal(lunch)).rejects.toMatchObject({ status: 409, code, message });
});
