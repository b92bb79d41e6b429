import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

test('food added to the stock finds its way into the meals of the week', async ({ app, page, service }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const dialog = (name: string) => page.getByRole('dialog', { name, exact: true });
  const buckwheat = page.getByTestId('shopping-row').filter({ hasText: 'Гречневые хлопья' });
  await app.signInAs('solo');
  await app.open('/plan');
  await expect(button('AI план')).toBeVisible();
  await button('Закупка').tap();
  await page.getByPlaceholder('Поиск продукта').fill('хлопья');

  await button('Добавить').tap();
  await page.getByPlaceholder('Название продукта').fill('гречневые');
  await button(/^Гречневые хлопья/).tap();
  await expect(page.getByRole('textbox', { name: 'Количество' })).toBeFocused();
  await page.keyboard.type('1,5');
  await checkScreen(page);
  await page.getByRole('radio', { name: 'кг' }).tap();
  await button('Добавить в запас').tap();
  await expect(buckwheat).toContainText('1,5 кг');
  await expect(buckwheat).toContainText('добавлено вручную');

  await button('Распределить по порциям').tap();
  await expect(page.getByText(/^Запас распределён на/)).toBeVisible();
  await checkScreen(page);

  service.fault('POST /nutrition/food-inventory/week/apply', { status: 500 });
  await button(/^Применить/).tap();
  await expect(dialog('Распределение')).toContainText('Не удалось выполнить действие');
  await checkScreen(page);
  await dialog('Распределение').getByRole('button').tap();

  await button(/^Применить/).tap();
  await dialog('Рацион обновлён').getByRole('button').tap();
  await expect(buckwheat).toContainText('осталось 1,5 кг');
});
