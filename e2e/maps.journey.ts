import type { Page } from '@playwright/test';
import { expect, test } from './support/journey';

const POINTS = 'GET /supply/delivery/fivepost/pickup-points';

const map = (page: Page) => page.frameLocator('iframe');
const marker = (page: Page, name: RegExp) => map(page).getByRole('button', { name });

/** A finger in the middle of the marker's picture. */
async function fingerOn(page: Page, name: RegExp) {
  const { x, y, width, height } = (await marker(page, name).locator('svg').boundingBox())!;
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', right = 0) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: x + width / 2 + right, y: y + height / 2 }],
    });
  return {
    async tap() {
      await touch('touchStart');
      await touch('touchEnd');
    },
    async drag(right: number) {
      await touch('touchStart');
      for (let step = 1; step <= 8; step += 1) await touch('touchMove', (right * step) / 8);
      await touch('touchEnd');
    },
  };
}

test('two quick taps on a marker choose it and leave the map alone; a drag that begins there moves it', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.open('/supply/pickup-points');
  const point = /5Post • 2001 /;
  await expect(marker(page, point)).toBeInViewport();
  const areasAsked = () => service.requests(POINTS).map(({ query }) => Number(query.west));
  await expect.poll(areasAsked).toHaveLength(1);

  const finger = await fingerOn(page, point);
  await finger.tap();
  await finger.tap();
  await expect(marker(page, point)).toHaveAttribute('aria-pressed', 'true');
  await expect(page.getByRole('button', { name: 'Выбрать этот ПВЗ' })).toBeInViewport();

  await (await fingerOn(page, point)).drag(120);
  await expect.poll(areasAsked).toHaveLength(2);
  const [opened = 0, dragged = 0] = areasAsked();
  expect(dragged).toBeLessThan(opened);
  // The map may have slid on until the marker was out of it.
  await expect(page.getByRole('button', { name: 'Выбрать этот ПВЗ' })).toBeInViewport();
});
