import { expectAccessible, expectTextFits } from './support/checks';
import { expect, test } from './support/journey';

test('the app opens, gives the guest an id and still has it after a restart without a connection', async ({
  app,
  page,
}) => {
  await app.open();
  await expect(page.locator('#root')).toContainText(/\p{L}/u);
  await expect.poll(() => app.stored('velmo.deviceId')).toMatch(/^u_/);
  const guestId = await app.stored('velmo.deviceId');

  await app.goOffline();
  await page.reload();

  await expect(page.locator('#root')).toContainText(/\p{L}/u);
  expect(await app.stored('velmo.deviceId')).toBe(guestId);
  await expectAccessible(page);
  await app.setTextSize(200);
  await expectTextFits(page);
});
