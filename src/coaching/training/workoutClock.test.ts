import { disk } from '@/platform/keyValueStore.memory';
import { createWorkoutClock, restLeft, stopwatchSeconds } from './workoutClock';

const KEY = 'coaching.clock.anna.workout';

beforeEach(() => void jest.useFakeTimers({ now: 1_000_000 }));

const pass = (seconds: number) => jest.advanceTimersByTimeAsync(seconds * 1000);

async function open() {
  const watch = createWorkoutClock(KEY);
  await pass(0);
  return {
    ...watch,
    reads: () => [stopwatchSeconds(watch.get(), Date.now()), restLeft(watch.get(), Date.now())],
  };
}

test('stopwatch and rest go on while the app is closed, and a pause stands still', async () => {
  const first = await open();
  first.start();
  await pass(60);
  first.rest(90);
  await pass(30);
  expect(first.reads()).toEqual([90, 60]);

  const second = await open();
  await pass(600);
  expect(second.reads()).toEqual([690, 0]);
  second.pause();
  second.endRest();
  await pass(600);
  expect((await open()).reads()).toEqual([690, null]);

  second.rest(60);
  second.reset();
  expect(second.reads()).toEqual([0, 60]);
});

test('a rest asked for before the stored clock is read begins when it has been', async () => {
  disk.before = ({ kind }) => (kind === 'get' ? new Promise((done) => setTimeout(done, 5000)) : undefined);
  const watch = await open();
  watch.rest(90);
  expect(watch.get()).toMatchObject({ isRead: false, restUntil: null });
  await pass(5);
  expect(watch.reads()).toEqual([0, 90]);
  expect(disk.entries.get(KEY)).toContain(String(Date.now() + 90_000));
});

test.each([
  ['{"elapsed":"5","started":1}', ''],
  ['half a {', 'Таймер не восстановлен.'],
])('the unsound stored clock %p gives way to a fresh one', async (text, message) => {
  disk.entries.set(KEY, text);
  const watch = await open();
  expect(watch.get()).toMatchObject({ isRead: true, message });
  expect(JSON.parse(disk.entries.get(KEY) ?? '')).toEqual({ started: null, elapsed: 0, restUntil: null });
});

test('a full disk is told of, and stops neither the clock nor later writes', async () => {
  const watch = await open();
  disk.before = () => Promise.reject(new Error('disk I/O error'));
  watch.start();
  await pass(1);
  expect(watch.get().message).toBe('Не удалось сохранить таймер.');
  disk.before = () => {};
  watch.pause();
  await pass(0);
  expect(JSON.parse(disk.entries.get(KEY) ?? '')).toMatchObject({ elapsed: 1000 });
});
