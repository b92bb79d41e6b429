/*
 * Runs the marks through the real completion store down to an in-memory key-value store, so these
 * tests cover both layers together. Timers are fake, which leaves the moment of delayed writes and
 * the prune to each test. What a reopened day shows must have come from storage, because openDay
 * builds a new marks object each time.
 */
import { eraseLocalData } from '@/lib/accountDeletion/purge';
import { alerts } from '@/platform/alerts';
import { keyValueStore } from '@/platform/keyValueStore';
import { disk } from '@/platform/keyValueStore.memory';
import { createWarmupMarks } from './createWarmupMarks';
import { pruneWarmupCompletionSnapshots, setWarmupCompleted } from './warmupCompletionStore';

const scope = { userId: 'usr_1', ymd: '2026-03-02', weekIndex: 0, dayIndex: 4, planRevisionId: 'r1' };

beforeEach(() => void jest.useFakeTimers());

async function openDay(planRevisionId: string | null) {
  const marks = createWarmupMarks({ ...scope, planRevisionId });
  await marks.load();
  return marks;
}

test('three quick ticks are all kept, until the plan is known to be another', async () => {
  const marks = await openDay('r1');
  // The items share a title and have no id, so only the index tells their keys apart:
  // 'item:0:разминка', 'item:1:разминка' and 'item:5:разминка'.
  await Promise.all([0, 1, 5].map((index) => marks.toggleWarmupCompleted({ name: 'Разминка' }, index)));
  expect((await openDay(null)).get().marked).toHaveLength(3);
  expect((await openDay('r2')).get().marked).toEqual([]);
  // Opening the day as 'r2' deleted the record, so going back to 'r1' finds nothing.
  expect((await openDay('r1')).get().marked).toEqual([]);
});

test('a tick that cannot be stored is taken back', async () => {
  const marks = await openDay('r1');
  // Set after the day has loaded, so that the failure hits the toggle and not the load.
  disk.before = () => {
    throw new Error('disk I/O error');
  };
  // The item has no name; its type alone makes it a cool-down, which the title of the alert
  // confirms.
  await marks.toggleWarmupCompleted({ type: 'cooldown' }, 0);
  expect(marks.get().marked).toEqual([]);
  expect(alerts.current()?.title).toBe('Заминка');
});

test('erasing the account takes the marks along, also one that is still being written', async () => {
  const marks = await openDay('r1');
  const set = keyValueStore.set;
  // Holds back only the next write by 500 ms; later ones go straight through.
  jest.spyOn(keyValueStore, 'set').mockImplementationOnce(async (key, text) => {
    await new Promise((resolve) => setTimeout(resolve, 500));
    await set(key, text);
  });
  void marks.toggleWarmupCompleted({ name: 'Разминка' }, 0);
  // After 100 ms the write has begun but has not reached the store.
  await jest.advanceTimersByTimeAsync(100);
  // Both run together because the erasure waits for the write, and the write waits for the fake
  // clock; awaiting the erasure alone would hang.
  await Promise.all([eraseLocalData('usr_1'), jest.advanceTimersByTimeAsync(1000)]);
  expect(await keyValueStore.keys()).toEqual([]);
});

test('a day keeps its first 24 marks, and a member their newest 21 days', async () => {
  const tick = (weekIndex: number, exerciseKey = 'a') =>
    setWarmupCompleted({ scope: { ...scope, weekIndex }, exerciseKey, completed: true });
  for (let key = 1; key <= 24; key++) await tick(0, `${key}`);
  expect((await tick(0, '25')).completed_keys).not.toContain('25');

  // Makes the record of week 0 strictly the oldest. The 21 weeks that follow bring the total to
  // 22, so the prune has exactly one to remove.
  jest.setSystemTime(Date.now() + 1000);
  for (let week = 1; week <= 21; week++) await tick(week);
  await pruneWarmupCompletionSnapshots('usr_1');
  const keys = await keyValueStore.keys();
  expect(keys).toHaveLength(21);
  expect(keys).not.toContain('dorvak.trainingWarmupCompletion.v1:usr_1:2026-03-02:0:4');
});
