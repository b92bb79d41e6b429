/*
 * Moves a countdown through a pause, a locked phone and its own end by Jest's fake clock and an
 * app state held in memory.
 */
import { setAppActive } from '@/platform/appState.memory';
import { createCountdown } from './countdown';

beforeEach(() => void jest.useFakeTimers());

test('a pause keeps the begun second, and a locked phone loses no time', () => {
  const rest = createCountdown(60);
  const stop = rest.subscribe(() => {});
  rest.start();
  jest.advanceTimersByTime(12_800);
  rest.toggle();
  jest.advanceTimersByTime(100_000);
  // 12.8 of 60 seconds leave 47.2, rounded up to 48; the 100 seconds after the pause cost nothing.
  expect(rest.get()).toMatchObject({ remainingSeconds: 48, running: false });

  rest.toggle();
  setAppActive(false);
  jest.setSystemTime(Date.now() + 50_000);
  setAppActive(true);
  rest.toggle();
  // The phone was away for 50 seconds with 48 left, so the rest ends at 0 and the last toggle
  // can't resume it.
  expect(rest.get()).toMatchObject({ remainingSeconds: 0, running: false });

  rest.start();
  stop();
  // The new run started the interval again, and it must go with the last listener.
  expect(jest.getTimerCount()).toBe(0);
});
