import type { SlowPhone } from './slowPhone';

/** It has run once before it is timed, as an app has on a member's phone. */
export async function blankApp({ page, timeStart, timeTap }: SlowPhone) {
  await timeStart();
  return { start: await timeStart(), tap: await timeTap(page.getByRole('button')) };
}
