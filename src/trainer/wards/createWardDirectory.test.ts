import type { LocalDay } from '@/lib/localDay';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createWardDirectory } from './createWardDirectory';

const ROSTER = 'GET /coaching/workspace/roster';

let service: TestService;
let directory: ReturnType<typeof createWardDirectory>;

const settle = (durationMs = 1000) => jest.advanceTimersByTimeAsync(durationMs);
const ids = () => directory.get().cards.map(({ user_id }) => user_id);

beforeEach(async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  await signIn(service, 'trainer');
  directory = createWardDirectory();
  directory.focus();
  await settle();
});

test('a name typed letter by letter is looked for once', async () => {
  for (const text of ['в', 'ве', 'вер ']) {
    directory.search(text);
    await settle(200);
  }
  await settle();
  directory.search('вер');
  await settle();
  expect(service.requests(ROSTER).map(({ query }) => query.q)).toEqual(['', 'вер']);
  expect(ids()).toEqual(['usr_ward3']);
});

test('a page that repeats the one before lists nobody twice', async () => {
  const before = ids();
  service.tamper<{ items: { user_id: string }[] }>(ROSTER, ({ items, ...page }) => ({
    ...page,
    items: [{ user_id: before[0] }, ...items],
  }));
  directory.showMore();
  directory.showMore();
  await settle();
  expect(ids().length).toBeGreaterThan(before.length);
  expect(new Set(ids()).size).toBe(ids().length);
  expect(service.requests(ROSTER)).toHaveLength(2);
});

test.each([
  ['closes a ward', () => directory.closeWard(), true],
  ['leaves the screen', () => directory.blur(), false],
  ['looks at another day', () => directory.setDay('2026-03-12' as LocalDay), true],
])('a ward or a page that arrives after the trainer %s changes nothing', async (_name, act, isListed) => {
  const [card] = directory.get().cards;
  const page = service.hold(ROSTER);
  directory.showMore();
  await page.arrived;
  const ward = service.hold('GET /coaching/workspace/detail');
  directory.openWard(card!);
  await ward.arrived;
  act();
  await settle();
  const after = directory.get();
  page.release();
  ward.release();
  await settle();
  expect(directory.get()).toEqual(after);
  expect([after.ward, after.cards.length > 0]).toEqual([null, isListed]);
});

test('a roster of today is one of the new day the next morning, and a chosen day stays', async () => {
  const returnTomorrow = async () => {
    directory.blur();
    jest.setSystemTime(Date.now() + 24 * 3_600_000);
    directory.focus();
    await settle();
  };
  await returnTomorrow();
  expect(directory.get().day).toBe('2026-03-12');
  directory.setDay('2026-03-20' as LocalDay);
  await settle();
  await returnTomorrow();
  expect(service.requests(ROSTER).at(-1)?.query.day).toBe('2026-03-20');
});
