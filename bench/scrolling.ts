/*
 * Drags a screen down and back while watching for long tasks, and returns the longest.
 */
import type { Page } from '@playwright/test';
import { drag } from '../e2e/support/drag';
import { watchLongTasks } from './longTasks';

/** Down and up again. */
export async function longestTaskWhileScrolling(page: Page, heading: string): Promise<number> {
  const longestTask = await watchLongTasks(page);
  const title = page.getByRole('heading', { name: heading, exact: true });
  await drag(page, { fromY: 700, toY: 300 });
  // The heading must leave through the top: a `y` of -40 passes, 0 or no box at all fails.
  if (((await title.boundingBox())?.y ?? 0) >= 0) throw new Error('The screen did not scroll');
  await drag(page, { fromY: 300, toY: 700 });
  return longestTask();
}
