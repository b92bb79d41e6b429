// Every other journey leans on these checks, so each must be seen to fail.
import { unlistedKeys } from '@testing/unlistedKeys';
import { findTextThatDoesNotFit } from './support/checks';
import { expect, test } from './support/journey';

test('text that does not fit is told from text that wraps, scrolls or hangs on purpose', async ({ page }) => {
  // The first three boxes must stay unreported: one wraps, one scrolls, one hangs out by absolute
  // position. The rest must each be named, in document order. A line is 30 × 1.08 = 32.4px tall,
  // so a height of 16px cuts it.
  await page.setContent(`<meta name="viewport" content="width=device-width"><body style="font: 30px/1.08 sans-serif">
    <div style="width: 200px; white-space: pre-wrap; overflow: hidden">wraps over a few short lines</div>
    <div style="width: 60px; overflow-x: auto; white-space: nowrap">scrolls sideways</div>
    <div style="width: 9px; height: 9px; position: relative"><div style="position: absolute">badge</div></div>
    <div style="height: 16px; overflow: hidden"><div>low</div></div>
    <div style="width: 60px; overflow: hidden; white-space: nowrap; text-overflow: ellipsis">long title</div>
    <div style="width: 90px; overflow: clip; text-overflow: ellipsis; display: -webkit-box; -webkit-box-orient: vertical; -webkit-line-clamp: 2">one line too many</div>
    <div style="width: 40px">unbreakable</div>
    <input aria-label="field" style="height: 16px; font: inherit">`);

  expect(await page.evaluate(findTextThatDoesNotFit)).toEqual([
    { text: 'low', fault: 'cut off' },
    { text: 'long title', fault: 'shortened' },
    { text: 'one line too many', fault: 'shortened' },
    { text: 'unbreakable', fault: 'sticks out' },
    { text: 'field', fault: 'cut off' },
  ]);
});

test('console errors and unhandled failures are noticed, a refusal by the service is not', async ({
  app,
  page,
  urls,
  consoleErrors,
}) => {
  await app.close();
  await page.evaluate(async (service) => {
    // Awaited first, so that a message caused by the refusal would land ahead of the two expected
    // entries and break the exact comparison.
    await fetch(`${service}/auth/email/session`);
    console.error('logged');
    // Not awaited, since awaiting would make evaluate itself fail instead of leaving the rejection
    // unhandled.
    void Promise.reject(new Error('unhandled'));
  }, urls.service);

  // Console and page events arrive asynchronously, hence the polling.
  await expect
    .poll(() => consoleErrors)
    .toEqual([expect.stringContaining('logged'), expect.stringContaining('unhandled')]);
  // Empties the fixture's array in place, so that anything else holding it no longer sees the
  // errors provoked here.
  consoleErrors.splice(0);
});

test('phone and service agree on the time, also after it has passed and the app was restarted', async ({
  app,
  page,
  service,
}) => {
  await app.close();
  // Passed between two closes, so the shift has to survive the app being shut again. The clocks
  // may differ by less than 30 seconds either way.
  await app.passTime(36 * 60 * 60 * 1000);
  await app.close();

  const phoneNow = await page.evaluate(() => Date.now());
  expect(service.world.clock.today()).toBe('2026-03-12');
  expect(Math.abs(phoneNow - service.world.clock.now())).toBeLessThan(30_000);
});

test('a stored key that nobody would clear is noticed', async ({ app, page, writtenKeys }) => {
  await app.signInAs('solo');
  await app.store('velmo.notes.v1', '[]');
  // Written straight to sessionStorage, while the key above goes through the app helper, so both
  // kinds of write have to be noticed.
  await page.evaluate(() => sessionStorage.setItem('velmo.pin', '1234'));

  await expect
    .poll(() => unlistedKeys(writtenKeys))
    .toEqual([expect.stringContaining('"velmo.notes.v1"'), expect.stringContaining('"velmo.pin"')]);
  // Both sets are emptied because the stray keys were planted on purpose.
  writtenKeys.keys.clear();
  writtenKeys.secrets.clear();
});
