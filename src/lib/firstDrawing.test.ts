/*
 * Checks that deferred work still waits at 999 ms, and that it runs once the hold is released or
 * the clock reaches 1000 ms.
 */
import { afterFirstDrawing, holdStartUpWork } from './firstDrawing';

test.each([
  ['the screen is drawn', (release: () => void) => release()],
  ['a second has passed, should the screen never be', () => jest.advanceTimersByTime(1)],
])('start-up work waits until %s', async (_, end) => {
  jest.useFakeTimers();
  const release = holdStartUpWork();
  const work = jest.fn();
  void afterFirstDrawing().then(work);

  await jest.advanceTimersByTimeAsync(999);
  expect(work).not.toHaveBeenCalled();
  end(release);
  // Advancing by nothing still lets the promise callbacks run.
  await jest.advanceTimersByTimeAsync(0);
  expect(work).toHaveBeenCalled();
});
