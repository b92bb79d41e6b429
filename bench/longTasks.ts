import type { Page } from '@playwright/test';

/** Gives a function for the longest task from now on. A browser tells only of those over 50 ms; without any it is 0. */
export async function watchLongTasks(page: Page): Promise<() => Promise<number>> {
  const durations = await page.evaluateHandle(() => {
    const seen = [0];
    const observer = new PerformanceObserver((tasks) =>
      seen.push(...tasks.getEntries().map(({ duration }) => duration)),
    );
    observer.observe({ type: 'longtask' });
    return seen;
  });
  return () => durations.evaluate((seen) => Math.max(...seen));
}
