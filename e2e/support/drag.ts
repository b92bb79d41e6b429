import type { Page } from '@playwright/test';

const MOVES = 10;

/** A finger drawn up or down the middle of the screen, as the browser gets it from a real one. */
export async function drag(page: Page, { fromY, toY }: { fromY: number; toY: number }) {
  const finger = await page.context().newCDPSession(page);
  const x = (page.viewportSize()?.width ?? 0) / 2;
  const at = (move: number) => [{ x, y: fromY + ((toY - fromY) * move) / MOVES }];
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
  for (let move = 1; move <= MOVES; move++) {
    await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(move) });
  }
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}
