import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const BREAKFAST = [
  ['овсян', '200'],
  ['яйцо', '2'],
  ['банан', '1'],
] as const;

test('a member logs breakfast by hand, changes it, and finds it on Today and without a network', async ({
  app,
  page,
}) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const found = page.getByLabel('Найденные продукты');
  const rows = page.getByRole('listitem');
  await app.signInAs('solo');
  await app.open('/plan/ration-builder');

  for (const [query, amount] of BREAKFAST) {
    await button('Добавить продукт').tap();
    await expect(page.getByPlaceholder('Найти продукт')).toBeFocused();
    await page.keyboard.type(query);
    await found.getByRole('button').first().tap();
    await found.getByRole('radio').first().tap();
    await page.keyboard.type(amount);
    if (query === 'овсян')
      await checkScreen(page, { inSight: [found.getByRole('radio').first(), button('Добавить')] });
    await page.keyboard.press('Enter');
    await expect(page.getByRole('dialog')).toBeHidden();
  }
  await expect(rows.last()).toBeInViewport({ ratio: 1 });
  await button('Подтвердить').tap();
  await expect(button('Съедено')).toBeVisible();
  await button(/^Больше: Яйцо/).tap();
  await button(/^Действия: Банан/).tap();
  await button('Редактировать').tap();
  await expect(page.getByText(/^Порция:/)).toBeHidden();
  await expect(page.getByLabel('введи шт')).toBeFocused();
  await button('Отмена').tap();
  await button(/^Действия: Банан/).tap();
  await button('Удалить').tap();
  await expect(page.getByText('Удалить продукт?')).toBeVisible();
  await button('Удалить').tap();
  await expect(rows).toHaveText([/200 г/, /3 шт/]);
  await checkScreen(page, { inSight: [button(/^Больше: Овсян/), button('Добавить продукт')] });

  const [eatenKcal] = /\d+/.exec(await button(/^Рацион за день/).innerText()) ?? [];
  await page.getByRole('tab', { name: /Сегодня/ }).tap();
  await expect(button(/Открыть разбор: Калории/)).toContainText(`${eatenKcal}`);

  await app.close();
  await app.goOffline();
  await app.open('/plan/ration-builder');
  await expect(rows).toHaveText([/200 г/, /3 шт/]);
  await expect(button(/Нет связи с сервером/)).toBeVisible();
});
