import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

test('a meal gets another portion and a food of one’s own, is eaten, and a second tap closes the day', async ({
  app,
  page,
}) => {
  await app.signInAs('solo');
  await app.open('/day-panels');
  await page.getByRole('tab', { name: 'Обед' }).tap();
  await checkScreen(page);

  await page
    .getByRole('button', { name: /^Граммы:/ })
    .first()
    .tap();
  const sheet = page.getByRole('dialog');
  await sheet.getByRole('textbox', { name: 'Граммы' }).fill('77');
  await sheet.getByRole('button', { name: 'Сохранить' }).tap();
  await expect(page.getByRole('button', { name: /, 77 г/ })).toBeVisible();

  await page.getByRole('button', { name: 'Добавить продукт' }).tap();
  await page.getByRole('textbox', { name: 'Впиши свой продукт' }).fill('Пирог бабушки');
  await page.getByRole('textbox', { name: 'Граммы' }).fill('100');
  await page.getByRole('textbox', { name: 'Ккал' }).fill('250');
  await page.getByRole('button', { name: 'Добавить', exact: true }).tap();
  await expect(page.getByRole('button', { name: /^Удалить: Пирог бабушки/ })).toBeVisible();

  await page.getByRole('button', { name: 'Подтвердить' }).tap();
  await page.getByRole('tab', { name: 'Обед' }).tap();
  await expect(page.getByRole('button', { name: 'Съедено' })).toBeDisabled();
  await page.getByRole('tab', { name: 'Обед' }).tap();
  await expect(page.getByRole('tab', { name: 'Обед' })).toHaveCount(0);
});
