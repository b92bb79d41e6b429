import type { WardDayDetail } from '../clients/records/wardDay';
import type { CoachingRole } from '../mode/coachingRole';
import { createActivityCache } from './activityCache';

const OVERTAKEN = 'Состояние обновилось. Откройте экран заново.';

let signedIn: string;
let asked: string[];
/** Runs while a day is on its way. */
let meanwhile: () => void;
let cache: ReturnType<typeof createActivityCache>;

beforeEach(() => {
  jest.useFakeTimers({ now: 0 });
  signedIn = 'anna';
  asked = [];
  meanwhile = () => {};
  cache = createActivityCache({
    identity: async () => signedIn,
    readRole: async () => ({ user_id: signedIn, effective_trainer_id: 'boris' }) as CoachingRole,
    readDay: async (userId, day) => {
      asked.push(`${userId} ${day}`);
      await Promise.resolve();
      meanwhile();
      return { ward_id: userId, day } as WardDayDetail;
    },
  });
});

test('all who show a day share one reading of it for a minute', async () => {
  const [first, second] = await Promise.all([cache.load('anna', '1'), cache.load('anna', '1', true)]);
  expect(second).toBe(first);
  expect(first).toMatchObject({ detail: { day: '1' }, trainerId: 'boris' });
  jest.setSystemTime(59_999);
  await cache.load('anna', '1');
  expect(asked).toHaveLength(1);
  jest.setSystemTime(60_000);
  await cache.load('anna', '1');
  expect(asked).toHaveLength(2);
});

test('a copy gives way to what another screen has read since, and to the time that the app was away', async () => {
  await cache.load('anna', '1');
  const newer = { ward_id: 'anna', day: '1', target_revision: 2 } as WardDayDetail;
  cache.renew('anna', '1', newer);
  expect((await cache.load('anna', '1')).detail).toBe(newer);
  expect(asked).toHaveLength(1);
  cache.outdate();
  await cache.load('anna', '1');
  expect(asked).toHaveLength(2);
});

test.each([
  ['the day is changed', () => cache.invalidate('anna', '1')],
  ["all the member's days are changed", () => cache.invalidate('anna')],
  ['the sign-in is lost', () => cache.clear()],
  ['another member signs in', () => (signedIn = 'boris')],
])('a reading fails for all who wait when %s meanwhile', async (_name, change) => {
  meanwhile = change;
  const readers = [cache.load('anna', '1'), cache.load('anna', '1')];
  for (const reader of readers) await expect(reader).rejects.toThrow(OVERTAKEN);

  meanwhile = () => {};
  signedIn = 'anna';
  await cache.load('anna', '1');
  expect(asked).toHaveLength(2);
});

test('a changed day is dropped alone, and the day opened first makes room for the fifteenth', async () => {
  for (let day = 1; day <= 14; day++) await cache.load('anna', `${day}`);
  await cache.load('anna', '1', true);
  cache.invalidate('anna', '3');
  cache.invalidate('ann');
  await cache.load('anna', '15');
  await cache.load('anna', '16');
  asked = [];
  for (const day of ['2', '4', '1', '3']) await cache.load('anna', day);
  expect(asked).toEqual(['anna 1', 'anna 3']);
});

test("nobody's day is read for somebody else", async () => {
  await expect(cache.load('boris', '1')).rejects.toThrow('Войдите в свой аккаунт.');
  signedIn = '';
  await expect(cache.load('', '1')).rejects.toThrow('Войдите в свой аккаунт.');
  expect(asked).toEqual([]);
});
