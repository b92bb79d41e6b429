/** A Wednesday morning. */
const START = Date.parse('2026-03-11T08:00:00Z');

export function takeOverTime() {
  jest.useFakeTimers({ now: START, doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask'] });
}

/** Resolves once all that waits for no timer has run. */
const quiet = () => new Promise((resolve) => setImmediate(resolve));

/** Fires timer after timer until `isOver`. Jest's own asynchronous advance sleeps a real millisecond for each. */
export async function runUntil(isOver: () => boolean) {
  for (await quiet(); !isOver(); await quiet()) {
    if (jest.getTimerCount() === 0) throw new Error('Waiting for something that nothing will bring about');
    jest.advanceTimersToNextTimer();
  }
}

/** Lets time pass; less of it when `isInterrupted` comes true. */
export async function pass(durationMs = 0, isInterrupted = () => false) {
  let isOver = false;
  const timer = setTimeout(() => (isOver = true), durationMs);
  await runUntil(() => isOver || isInterrupted());
  clearTimeout(timer);
}
