/*
 * Runs the log client against a test service to show that an answer for one list, a late answer or
 * one for a former member can't spoil the held day. The helpers in `app` belong to one start, so a
 * test that restarts takes the new ones to see what the disk gave back.
 */
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { pass, takeOverTime } from '@testing/sync/time';
import { readRecords } from '../read';
import type { NutritionLogScope } from './dayLog';

const USER = 'usr_solo';
const TODAY = '2026-03-11';

async function startApp() {
  restartApp();
  const client = await import('./dayLogClient');
  const logs = await import('./heldDayLogs');
  await logs.recallDayLogs(USER);
  const held = () => logs.getHeldDayLog(USER, TODAY);
  return {
    held,
    names: () => readRecords(held()?.items).map(({ name }) => name),
    read: (list?: NutritionLogScope) => client.getNutritionDayLog(USER, TODAY, list),
    add: (name: string, list_scope: NutritionLogScope) =>
      client.addNutritionLogItem({
        ...{ user_id: USER, ymd: TODAY, list_scope, meal_slot: 'snack', source: 'manual', note: null },
        ...{ food_id: null, name, grams: 100, per100_override: { kcal: 90, protein: 0, fat: 10, carbs: 0 } },
      }),
  };
}

let service: TestService;
let app: Awaited<ReturnType<typeof startApp>>;

/** The service answers the next such request at once, and the answer is on its way until it is let through. */
function delayAnswer(line: Parameters<TestService['intercept']>[0]) {
  // The promise runs its callback at once, so `letThrough` is the real release by the time it is
  // returned. `proceed()` isn't held up by the gate; only its result is.
  let letThrough = () => {};
  const gate = new Promise<void>((resolve) => (letThrough = resolve));
  service.intercept(line, async (proceed) => (await Promise.all([proceed(), gate]))[0], { times: 1 });
  return letThrough;
}

beforeEach(async () => {
  takeOverTime();
  service = startService();
  app = await startApp();
  await signIn(service, 'solo');
});

test('an answer for one list changes that list only, and the day is there after a restart', async () => {
  // With no day held, the answer for one list is dropped, since it would pass for the whole day.
  await app.read('plan_day');
  expect(app.held()).toBeNull();

  await app.add('Яблоко', 'plan_day');
  await app.add('Кефир', 'ration_builder');
  await app.read('plan_day');
  // The disk write isn't awaited by the code that takes an answer, so it gets time before the
  // restart.
  await pass();

  app = await startApp();
  expect(app.names()).toEqual(['Яблоко', 'Кефир']);
  // Two foods of 100 g at 90 kcal per 100 g: 90 + 90.
  expect(app.held()?.totals).toMatchObject({ kcal: 180 });
});

test.each([
  ['read', 'GET /nutrition/log/day', () => app.read(), ['Кефир']],
  ['write', 'POST /nutrition/log/item', () => app.add('Яблоко', 'ration_builder'), ['Яблоко', 'Кефир']],
] as const)('the late answer to an earlier %s takes no food away', async (_kind, line, ask, names) => {
  // The late read is refused because the write's arrival made the list known as of a later turn.
  // The late write is refused because a write that left after it was already taken, and that one's
  // answer holds both foods.
  const letThrough = delayAnswer(line);
  const late = ask();
  await pass();
  await app.add('Кефир', 'ration_builder');

  letThrough();
  await late;

  expect(app.names()).toEqual(names);
});

test('the log leaves the phone with its member, also one that is still on its way', async () => {
  await app.add('Кефир', 'ration_builder');
  const letThrough = delayAnswer('GET /nutrition/log/day');
  const late = app.read().catch(() => {});
  await pass();

  // Clearing moves `clearedAt` past the turn at which the read left, so its answer is dropped.
  await signIn(service, 'family');
  letThrough();
  await late;
  await pass();

  expect([app.held(), (await startApp()).held()]).toEqual([null, null]);
});
