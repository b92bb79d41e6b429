/*
 * Checks how the app reacts to the version policy that the service hands out, and that a partner
 * code from a link is reported. The policy is changed through the service's control requests, and
 * the app is then reopened to pick it up. What was put off is remembered between these restarts,
 * so the steps of the first journey build on one another.
 */
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const UPDATE = { latest_version: '1.2.0', update_url: 'https://velmolab.example/app' };

test('an update that was put off stays away until it changes; a forced one blocks all but a notice', async ({
  app,
  page,
  service,
}) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const softNotice = page.getByText('Обновление Velmo', { exact: true });

  /** The heartbeat follows the policy's answer, so by then a notice would be up. */
  async function restartWith(policy: object) {
    await service.control('POST /__control/version-policy', { ...UPDATE, ...policy });
    // Waiting starts before the app opens, or a quick response could be missed.
    const heartbeat = page.waitForResponse(/version-heartbeat/);
    await app.open('/');
    await heartbeat;
  }

  await app.signInAs('solo');
  await restartWith({ mode: 'soft' });
  await expect(softNotice).toBeVisible();
  await checkScreen(page);
  await button('Позже').click();
  // The stored value holds the mode and the version, so the same policy stays quiet and 1.3.0 is
  // announced again.
  await expect.poll(() => app.stored('velmo.app_update_notice.dismissed.v1')).toBe('soft::1.2.0:');

  await restartWith({ mode: 'soft' });
  // This click would fail if a notice still covered the tabs.
  await page.getByRole('tab', { name: 'План' }).click();
  await expect(softNotice).toBeHidden();

  await restartWith({ mode: 'soft', latest_version: '1.3.0' });
  await expect(page.getByText('Версия 1.3.0')).toBeVisible();

  await service.control('POST /__control/notices', {
    email: 'solo',
    title: 'Новые правила снабжения',
    message: 'С 1 апреля заказы выдаются только по коду из приложения.',
    confirmation_mode: 'acknowledged',
  });
  await restartWith({ mode: 'force' });
  await expect(page.getByText('Требуется обновление')).toBeVisible();
  await expect(button('Позже')).toBeHidden();
  // The click must fail because something lies over the tab. The short timeout replaces the usual
  // 15 seconds, which would be spent in full here.
  await expect(page.getByRole('tab', { name: 'План' }).click({ timeout: 500 })).rejects.toThrow(
    /intercepts pointer events/,
  );
  await app.setTextSize(200);
  await checkScreen(page);

  await button(/Новые правила снабжения/).click();
  await button('Понятно').click();
  await expect(page.getByText('Новые правила снабжения')).toHaveCount(0);
  await expect
    .poll(async () => (await service.control('GET /__control/world?email=solo')).notices)
    .toMatchObject([{ confirmed: true }]);
  // Escape must not close the forced update, even once the notice above it is gone.
  await page.keyboard.press('Escape');
  await expect(button('Скачать обновление')).toBeVisible();
});

test('the partner code of the link that opened the app is reported, though the app has moved on by then', async ({
  app,
  service,
}) => {
  await app.signInAs('solo');
  await app.open('/?vmsrc=gym');
  await expect
    .poll(async () => (await service.control('GET /__control/world?email=solo')).partner_code)
    .toBe('gym');
});
