import { MINUTE_MS } from '@/lib/clock';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

test('a guest finds the way to membership in a programme, and opens a product by its flavour', async ({
  app,
  page,
}) => {
  await app.store('has_seen_welcome', 'true');
  await app.open('/supply/protein_module');
  const plainWhey = page.getByRole('button', { name: 'Без вкуса, Сывороточный протеин' });
  await expect(page.getByText('Заполните профиль до конца')).toBeVisible();
  await checkScreen(page, { inSight: [page.getByRole('button', { name: 'Продолжить' }), plainWhey] });

  await page.getByRole('button', { name: 'Выбрать вкус, 3 вкусов, Сывороточный протеин' }).tap();
  await expect(page).toHaveURL('/supply/protein_module/item/whey_flavored_protein?flavorMode=flavored');
  await page.goBack();
  await page.getByRole('button', { name: 'Продолжить' }).tap();
  await expect(page).toHaveURL(/\/profile\?focus=registration&reason=supply/);
});

test('a member sees what is left of the quota, also without a connection, and returns to the plan', async ({
  app,
  page,
}) => {
  await app.signInAs('trainer');
  await app.open('/supply/mass_module?from=plan&returnDay=0');
  const remainder = page.getByRole('progressbar', { name: /^Углеводы: остаток/ });
  await expect(remainder).toBeVisible();
  await checkScreen(page, { inSight: [remainder] });

  await app.goOffline();
  await app.passTime(5 * MINUTE_MS);
  await app.open('/supply/mass_module?from=plan&returnDay=0');
  await expect(remainder).toBeVisible();
  await expect(page.getByText(/Не удалось|Заполните профиль/)).toHaveCount(0);
  await page.keyboard.press('Escape');
  await expect(page).toHaveURL('/plan');
});

test('a programme that can’t be loaded says so, and can be tried again', async ({ app, page }) => {
  await app.signInAs('solo');
  await app.goOffline();
  await app.open('/supply/creatine_module');
  await expect(page.getByText('Не удалось открыть модуль')).toBeVisible();
  const retry = page.getByRole('button', { name: 'Повторить' });
  await checkScreen(page, { inSight: [retry] });
  await app.goOnline();
  await retry.tap();
  await expect(page.getByText('Вариант креатинового обеспечения')).toBeVisible();
});
