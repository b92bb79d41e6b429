import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const tab = (page: Page, name: string) => page.getByRole('tab', { name });
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });

async function addPieces(page: Page, name: string, pieces: string) {
  await button(page, 'Добавить продукт').tap();
  await page.getByRole('textbox', { name: 'Впиши свой продукт' }).fill(name);
  await page.getByRole('textbox', { name: 'Штуки' }).fill(pieces);
  await page.getByRole('textbox', { name: 'Ккал' }).fill('100');
  await button(page, 'Добавить').tap();
  await expect(button(page, `Удалить: ${name}`)).toBeVisible();
}

test('a portion is changed, and a second tap on its meal closes the day', async ({ app, page }) => {
  await app.signInAs('solo');
  await app.open('/day-panels');
  await tab(page, 'Обед').tap();
  await checkScreen(page);

  await button(page, /^Граммы:/)
    .first()
    .tap();
  const sheet = page.getByRole('dialog');
  await sheet.getByRole('textbox', { name: 'Граммы' }).fill('77');
  await sheet.getByRole('button', { name: 'Сохранить' }).tap();
  await expect(button(page, /, 77 г/)).toBeVisible();
  await expect(sheet).toBeHidden();

  await tab(page, 'Обед').tap();
  await expect(tab(page, 'Обед')).toHaveCount(0);
});

test('what was added to a meal by hand is eaten with it, and at once when the meal has been eaten', async ({
  app,
  page,
}) => {
  async function expectOnToday(...texts: (string | RegExp)[]) {
    await app.open();
    await button(page, /Открыть разбор: Калории/).tap();
    for (const text of texts) await expect(page.getByText(text).filter({ visible: true })).toBeVisible();
    await app.open('/day-panels');
    await tab(page, 'Обед').tap();
  }

  await app.signInAs('solo');
  await app.open('/day-panels');
  await tab(page, 'Обед').tap();
  const planned = await button(page, /^Граммы:/).count();
  await addPieces(page, 'Яйцо', '2');
  await expect(button(page, /^Яйцо, 2 шт · ≈ 110 г, 110 ккал/)).toBeVisible();
  await button(page, 'Подтвердить').tap();
  await expect(tab(page, 'Полдник')).toHaveAttribute('aria-selected', 'true');
  await expectOnToday(`1 приём · ${planned + 1} продуктов`, 'Яйцо');

  await expect(button(page, 'Съедено')).toBeDisabled();
  await addPieces(page, 'Яблоко', '1');
  await expectOnToday(`1 приём · ${planned + 2} продуктов`, 'Яблоко');
});
