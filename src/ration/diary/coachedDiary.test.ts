/*
 * Runs the builder in coached mode against a test service whose command endpoint can lose, refuse,
 * alter or hold an exchange, and checks what the screen, the service's log and the device's
 * storage hold afterwards. A diary change is kept on the device while its outcome is unknown, and
 * a later load or the same press sends it again. The setup logs 100 g of rice for ward, so the
 * command list starts with that addition, and one press of plus makes it 110.
 */
import { restartApp } from '@testing/restartApp';
import { startService, type TestService } from '@testing/startService';
import { addDays, localToday } from '@/lib/localDay';
import { readRecord } from '@/lib/read';
import { coachedAs, loggedBy, openBuilder } from '../builder/ration.fixture';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const COMMAND = 'POST /nutrition/personal/command';
const KEY = 'nutrition.personal.pending.v1';

let service: TestService;
let opening: Awaited<ReturnType<typeof coachedAs>>;
let diary: Awaited<ReturnType<typeof openBuilder>>;

/**
 * Imported inside the call, so the module is looked up after restartApp() has run in beforeEach.
 */
const disk = async () => (await import('@/platform/keyValueStore')).keyValueStore;
const commands = () => service.attempts(COMMAND).map(({ body }) => readRecord(body));

beforeEach(async () => {
  // A run that is killed leaves its requests' deadlines behind, and real ones would outlive the test.
  jest.useFakeTimers({ advanceTimers: 1, doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] });
  restartApp();
  service = startService();
  opening = await coachedAs(service, 'ward');
  diary = await openBuilder(opening);
  await diary.add('Рис', '100');
});

test('a command whose answer is lost holds up the others, and is applied once after a restart', async () => {
  service.fault(COMMAND, { lose: 'answer' });
  await diary.plus(0);
  // The service has applied the 110 already, but without an answer the screen keeps 100.
  expect(diary.rows()).toEqual(['Рис 100']);
  await diary.add('Банан', '1');
  expect(diary.error()).toBe('Сначала обновите экран для проверки предыдущего сохранения.');
  // The rice and the plus; the banana was refused before anything was sent.
  expect(commands()).toHaveLength(2);

  restartApp();
  diary = await openBuilder(opening);
  // Opening resends the identical body, and the service does not apply it twice: 110, not 120.
  expect(commands()[2]).toEqual(commands()[1]);
  expect(diary.rows()).toEqual(['Рис 110']);
  await diary.add('Банан', '1');
  expect(loggedBy(service, 'ward')).toEqual(['Банан 120', 'Рис 110']);
  expect(service.requests('POST /nutrition/tips')).toEqual([]);
});

test('the same press again sends the stored command, and tells the coaching area', async () => {
  const invalidated = jest.fn();
  (await import('@/lib/coaching/activityInvalidation')).onActivityInvalidated(invalidated);
  service.fault(COMMAND, { lose: 'answer' });
  await diary.add('Суп', '300');
  await diary.submitFood();
  expect(loggedBy(service, 'ward')).toEqual(['Рис 100', 'Суп 300']);
  // One notice for both presses; the rice was logged before the listener was attached.
  expect(invalidated.mock.calls).toEqual([['usr_ward', localToday()]]);
});

test('a food that a reload has brought is not added again by the form it came from', async () => {
  service.fault(COMMAND, { lose: 'request' });
  await diary.add('Суп', '300');
  await diary.load();
  // The reload has delivered the soup, so this press closes the form instead of logging another
  // 300 g.
  await diary.submitFood();
  expect(diary.get().isAdding).toBe(false);
  expect(loggedBy(service, 'ward')).toEqual(['Рис 100', 'Суп 300']);
});

test('the next food, typed while the one before waits, outlasts its arrival', async () => {
  service.fault(COMMAND, { lose: 'request' });
  await diary.add('Суп', '300');
  // Only the name changes, so the amount of 300 stays in the form and goes with the new food.
  diary.setField('name', 'Плов');
  await diary.load();
  expect(diary.get().isAdding).toBe(true);
  await diary.submitFood();
  expect(loggedBy(service, 'ward')).toEqual(['Плов 300', 'Рис 100', 'Суп 300']);
});

test('a meal that was eaten as planned takes no food here, where it would never count', async () => {
  await service.control('POST /__control/confirm-meal', { email: 'ward', meal_slot: 'dinner' });
  // The confirmation went round the builder, which learns of it from this read.
  await diary.load();
  diary.toggleMeal('dinner');
  await diary.add('Суп', '300');
  expect(diary.error()).toContain('в автоплане');
  expect(loggedBy(service, 'ward')).not.toContain('Суп 300');
});

test('an unsettled command waits for its own member and its own day', async () => {
  service.fault(COMMAND, { lose: 'request' });
  await diary.plus(0);
  const otherDay = await openBuilder({ coached: { ...opening.coached, day: addDays(localToday(), -1) } });
  expect(otherDay.error()).toBe(`Сначала проверьте сохранение питания за ${localToday()}.`);
  const otherMember = await openBuilder(await coachedAs(service, 'solo'));
  expect(otherMember.error()).toMatch(/^Есть незавершённое сохранение другого аккаунта/);
  // The rice and the lost plus: neither builder sent the waiting command or one of its own.
  expect(commands()).toHaveLength(2);

  expect((await openBuilder(await coachedAs(service, 'ward'))).rows()).toEqual(['Рис 110']);
});

// 100 means that the command was dropped as refused, 110 that it was kept and sent again by the
// load. The two 409 rows differ, so the code counts and not the status alone.
test.each([
  [409, 'other_base', 100],
  [422, 'bad_portion', 100],
  [409, 'personal_diary_recovery_conflict', 110],
  [429, 'slow_down', 110],
  [503, 'away', 110],
])('after %d %s the next read shows %d g', async (status, code, grams) => {
  service.fault(COMMAND, { status, body: { detail: { code } } });
  await diary.plus(0);
  await diary.load();
  expect(diary.rows()).toEqual([`Рис ${grams}`]);
});

test('an answer without the inner revision still gives the next command its base', async () => {
  service.tamper<{ day_log: { revision?: string } }>(COMMAND, (body) => void delete body.day_log.revision);
  await diary.plus(0);
  await diary.plus(0);
  await diary.confirmRationMeal();
  expect(loggedBy(service, 'ward')).toEqual(['Рис 120 съедено']);
  // Confirmed food alone is totalled: 120 g at 150 kcal per 100 g.
  expect(diary.get().day.totals.kcal).toBe(180);
});

test('an answer about another day settles nothing', async () => {
  service.tamper<{ day_log: { ymd: string } }>(COMMAND, (body) => void (body.day_log.ymd = '2020-01-01'));
  await diary.plus(0);
  expect(diary.error()).toMatch(/^Ответ не соответствует сохранению/);
  // The command stays stored, because this answer does not show whether it was applied.
  expect(await (await disk()).get(KEY)).not.toBeNull();
});

test('an unreadable stored command is reported once', async () => {
  await (await disk()).set(KEY, '{"owner":"usr_ward","command":{"request_id":"1"');
  await diary.load();
  expect(diary.error()).toBe('Не удалось прочитать незавершённое сохранение.');
  await diary.load();
  expect(diary.error()).toBeUndefined();
});

test('a reload during a save fails at once, and a closed screen sends nothing', async () => {
  const sending = service.hold(COMMAND);
  const saved = diary.plus(0);
  // Waits until the command has reached the service, so the reload surely falls within the save.
  await sending.arrived;
  await diary.load();
  expect(diary.error()).toBe('Сохранение уже выполняется.');
  sending.release();
  await saved;

  diary.close();
  await diary.plus(0);
  // 110, not 120: the press after closing added nothing.
  expect(loggedBy(service, 'ward')).toEqual(['Рис 110']);
});
