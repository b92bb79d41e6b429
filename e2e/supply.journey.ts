import type { Page } from '@playwright/test';
import { MINUTE_MS } from '@/lib/clock';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const card = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) });

test('a guest looks through the catalogue, opens a programme, and is led to the application', async ({
  app,
  page,
}) => {
  await app.store('has_seen_welcome', 'true');
  await app.open();
  await page.getByRole('tab', { name: 'Снабжение' }).tap();
  await expect(page.getByText('Заполните профиль до конца')).toBeVisible();
  await checkScreen(page, { inSight: [card(page, 'Белковый модуль')] });

  await card(page, 'Креатиновый модуль').tap();
  await expect(page).toHaveURL('/supply/creatine_module');
  await page.goBack();
  await page.getByRole('button', { name: 'Профиль', exact: true }).tap();
  await expect(page).toHaveURL(/\/profile\?focus=registration&reason=supply/);
});

test('without a connection a member sees the last catalogue, and nothing about a missing membership', async ({
  app,
  page,
}) => {
  await app.signInAs('solo');
  await app.goOffline();
  await app.open('/supply');
  await expect(page.getByText('Не удалось загрузить каталог')).toBeVisible();
  const retry = page.getByRole('button', { name: 'Повторить' });
  await checkScreen(page, { inSight: [retry] });

  await app.goOnline();
  await retry.tap();
  await expect(card(page, 'Белковый модуль')).toBeVisible();

  await app.goOffline();
  await app.passTime(20 * MINUTE_MS);
  await app.open('/supply');
  await expect(card(page, 'Белковый модуль')).toBeVisible();
  await expect(page.getByText(/Не удалось|Заявка на рассмотрении|Заполните профиль/)).toHaveCount(0);
});
