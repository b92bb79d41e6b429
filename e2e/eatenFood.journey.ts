import { expect, test } from './support/journey';

test('a confirmed meal is eaten on every screen at once, and after a restart without a network', async ({
  app,
  page,
  service,
}) => {
  const button = (name: RegExp) => page.getByRole('button', { name });
  const calories = button(/Открыть разбор: Калории/);
  await app.signInAs('solo');
  service.fault('GET /nutrition/log', { status: 500, times: 1000 });
  await app.open();
  await expect(page.getByText('съедено —/4')).toBeVisible();
  await expect(calories).toContainText('—');

  // No read of the log answers, so all that the screens know of it is the answer to the confirmation.
  await button(/СЕЙЧАС/).tap();
  await expect(page.getByRole('progressbar', { name: /^Калории/ })).toContainText('—');
  await button(/^Подтвердить/).tap();
  await expect(page.getByText('Подтверждено за день')).toBeVisible();
  await page.getByRole('tab', { name: /Сегодня/ }).tap();
  await expect(page.getByText('съедено 1/4')).toBeVisible();
  const [eatenKcal] = /\d+/.exec(await calories.innerText()) ?? [];

  await app.close();
  await app.goOffline();
  await app.open();
  await expect(page.getByText('съедено 1/4')).toBeVisible();
  await expect(calories).toContainText(`${eatenKcal}`);
  await button(/СЕЙЧАС/).tap();
  await expect(page.getByText('Подтверждено за день')).toBeVisible();
  await app.open('/plan');
  await expect(page.getByLabel(/^Калории: [1-9]\d* из/)).toBeVisible();
});
