import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

test('on the former page of a day a food is replaced, another is added by hand, and a failure leads back', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.open('/day-panels/2');
  const replace = page.getByRole('button', { name: /^Заменить:/ });
  await checkScreen(page, { inSight: [page.getByRole('heading', { name: 'День 16' }), replace.first()] });

  await replace.first().tap();
  await page.getByRole('radio', { name: /^Гречневые хлопья/ }).tap();
  await checkScreen(page);
  await page.getByRole('button', { name: 'Применить замену' }).tap();
  await expect(page.getByText('Пшено → Гречневые хлопья')).toBeVisible();
  await page.getByRole('button', { name: 'Понятно' }).tap();
  await expect(replace.first()).toHaveAccessibleName('Заменить: Гречневые хлопья');

  await page.getByRole('button', { name: 'Добавить продукт' }).first().tap();
  await page.getByRole('textbox', { name: 'Найти продукт' }).fill('рис');
  await page.getByRole('radio', { name: /^Рис белый/ }).tap();
  await page.getByRole('textbox', { name: 'Вес' }).fill('150,5');
  await checkScreen(page);
  await page.getByRole('button', { name: 'Добавить', exact: true }).tap();
  const remove = page.getByRole('button', { name: 'Удалить: Рис белый' });
  await expect(remove).toBeVisible();
  await app.open('/day-panels/2?section=nutrition');
  await remove.tap();
  await expect(remove).toHaveCount(0);

  service.fault('GET /plan', { status: 503, times: 9 });
  await app.open('/day-panels/2');
  await expect(page.getByText('Plan API failed: 503')).toBeVisible();
  await checkScreen(page);
  service.clearFaults();
  await page.getByRole('button', { name: 'Назад' }).tap();
  await expect(page).toHaveURL('/');
});
