/*
 * Runs the week reader and the day log client against a test service, with the time faked at 14:00
 * of `TODAY`. Nearly all the tests judge the cache from outside: they count which days reach the
 * service, so an empty list means that memory answered everything. The cache and its generation
 * live in the module, so the app is restarted and imported anew before each test.
 */
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { addDays, type LocalDay } from '../localDay';
import { deletionOf, pieOn, TODAY, WEEK } from './foodLog.fixture';

const THIRD = '2025-01-08';
let service: TestService;
let app: typeof import('./weekLogs') & typeof import('./dayLogClient');

const readWeek = (days = WEEK, force = false) => app.getNutritionWeekLogs('usr_solo', days, null, { force });

/** The days that the read asked the service for. */
async function daysAskedBy(read: () => Promise<unknown>) {
  // The service keeps every request so far, so only those after this point belong to `read`.
  const before = service.requests('GET /nutrition/log/week').length;
  await read();
  return service
    .requests('GET /nutrition/log/week')
    .slice(before)
    .flatMap(({ query }) => query.ymds);
}

beforeEach(async () => {
  jest.useFakeTimers({ now: new Date(`${TODAY}T14:00`) });
  restartApp();
  service = startService();
  await signIn(service);
  app = { ...(await import('./weekLogs')), ...(await import('./dayLogClient')) };
});

test('a week is asked for once in 30 seconds, unless forced or in another scope', async () => {
  expect(await daysAskedBy(readWeek)).toEqual(WEEK);
  // At 29,999 ms an entry is still younger than `FRESH_MS`; one more millisecond makes its age
  // exactly 30,000, which is already too old.
  jest.advanceTimersByTime(29_999);
  expect(await daysAskedBy(readWeek)).toEqual([]);
  jest.advanceTimersByTime(1);
  expect(await daysAskedBy(readWeek)).toEqual(WEEK);
  expect(await daysAskedBy(() => readWeek(WEEK, true))).toEqual(WEEK);
  expect(await daysAskedBy(() => app.getNutritionWeekLogs('usr_solo', WEEK, 'plan_day'))).toEqual(WEEK);
});

test('days are cleaned, and those without a log are left out', async () => {
  const log = { ymd: THIRD, items: [] };
  service.tamper('GET /nutrition/log/week', () => ({ days: [{ ymd: THIRD, log }] }));
  // Four entries become two days: the one with a time is cut to ten characters and merges with its
  // twin, and the empty one is dropped. `TODAY` stays in `ymds` although it has no log.
  expect(await readWeek([TODAY, `${THIRD}T10:00`, THIRD, ''])).toEqual({
    user_id: 'usr_solo',
    count: 1,
    ymds: [TODAY, THIRD],
    logs: { [THIRD]: log },
    days: [{ ymd: THIRD, log }],
  });
});

test('a written day alone is asked for again, also when the answer to the write is lost', async () => {
  await readWeek();
  service.fault('POST /nutrition/log/item', { lose: 'answer' });
  await expect(app.addNutritionLogItem(pieOn(THIRD))).rejects.toThrow();

  // The service may have taken the write although the caller saw a failure, so the day can't be
  // trusted; the other six still come from memory.
  expect(await daysAskedBy(readWeek)).toEqual([THIRD]);
  const { days, logs } = await readWeek();
  expect(days.map(({ ymd }) => ymd)).toEqual(WEEK);
  expect(logs[THIRD]?.items).toContainEqual(expect.objectContaining({ name: 'Бабушкин пирог' }));
});

test('a week read while an item is deleted reaches its caller but is not remembered', async () => {
  const added = await app.addNutritionLogItem(pieOn(THIRD));
  const answer = service.hold('GET /nutrition/log/week');
  const reading = readWeek();
  await answer.arrived;
  await app.deleteNutritionLogItem(deletionOf(added));
  answer.release();

  expect(await reading).toMatchObject({ count: 7 });
  // The generation is one counter for all days, so a single deletion keeps all seven out of the
  // cache, not just its own day.
  expect(await daysAskedBy(readWeek)).toEqual(WEEK);
  expect(await daysAskedBy(readWeek)).toEqual([]);
});

test('a day read while its write is still on the way is forgotten when the write lands', async () => {
  // Here the request is held, not the answer: the week is read and remembered before the service
  // has the pie, so that copy must go once the write is done.
  const request = service.hold('POST /nutrition/log/item', 'request');
  const adding = app.addNutritionLogItem(pieOn(THIRD));
  await request.arrived;
  await readWeek();
  request.release();
  await adding;

  expect(await daysAskedBy(readWeek)).toEqual([THIRD]);
});

test('the 57th remembered day pushes out the first', async () => {
  // `TODAY` is stored first. The cache holds 56 days and drops the earliest stored, so the 57th
  // removes `TODAY` alone.
  const days = Array.from({ length: 57 }, (_, back) => addDays(TODAY as LocalDay, -back));
  for (const day of days) await readWeek([day]);
  expect(await daysAskedBy(() => readWeek(days))).toEqual([TODAY]);
});

test('an answer about another member is refused and not remembered', async () => {
  // Tampering once lets the second read succeed, and its full list of days shows that the refused
  // answer left nothing behind.
  service.tamper('GET /nutrition/log/week', (body) => ({ ...body, user_id: 'usr_ward' }), { times: 1 });
  await expect(readWeek()).rejects.toThrow('Nutrition account mismatch');
  expect(await daysAskedBy(readWeek)).toEqual(WEEK);
});

test('the next member gets neither a week that was on its way nor a remembered one', async () => {
  await readWeek([TODAY]);
  const answer = service.hold('GET /nutrition/log/week');
  const reading = readWeek();
  await answer.arrived;
  await signIn(service, 'ward');
  answer.release();

  // The held read fails at the account check after its answer; the next one fails at the check
  // before the cache is even looked at.
  await expect(reading).rejects.toThrow('другому аккаунту');
  await expect(readWeek([TODAY])).rejects.toThrow('другому аккаунту');
  expect(await daysAskedBy(() => app.getNutritionWeekLogs('usr_ward', WEEK))).toEqual(WEEK);
});
