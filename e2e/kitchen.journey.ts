import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

function controlsOf(page: Page) {
  const byRole = (role: 'button' | 'radio' | 'textbox') => (name: string | RegExp) =>
    page.getByRole(role, { name, exact: true });
  return { button: byRole('button'), radio: byRole('radio'), field: byRole('textbox') };
}

test.beforeEach(async ({ app, page }) => {
  await app.signInAs('solo');
});

test('an own food is typed in without lifting a finger', async ({ app, page }) => {
  const { button, field } = controlsOf(page);
  await app.open('/plan/food-library');
  await expect(page.getByText('Пока пусто')).toBeVisible();
  await button('Новый продукт').tap();
  await expect(field('Название')).toBeFocused();
  for (const text of ['Сырники мамины', 'Домашние', '150', '215', '12,5', '9']) {
    await page.locator('input:focus').fill(text);
    await page.keyboard.press('Enter');
  }
  await page.locator('input:focus').fill('18');
  await checkScreen(page, { inSight: [field('У'), button('Добавить')] });
  await field('У').press('Enter');
  const food = page.getByText(/100\sг: 215\sккал\s·\sБ\s12\.5/);
  await expect(food).toBeVisible();
  await checkScreen(page, { inSight: [food, button('Новый продукт')] });
});

test('a copy of a recipe is renamed, gains an ingredient and keeps its steps', async ({ app, page }) => {
  const { button, radio, field } = controlsOf(page);
  await app.open('/plan/food-library?tab=recipes');
  await expect(button('Сохранить себе: Борщ классический')).toBeVisible();
  await checkScreen(page, { inSight: [button(/^Борщ классический/), button('Добавить свой рецепт')] });
  await button('Сохранить себе: Борщ классический').tap();
  await button('Редактировать: Борщ классический').tap();
  await field('Название').fill('Борщ бабушкин');
  await field('Порций').fill('2,5');
  await checkScreen(page, { inSight: [field('Название'), button('Сохранить рецепт')] });

  await button('Добавить').tap();
  await expect(field('Найти продукт')).toBeFocused();
  await page.locator('input:focus').fill('фасоль');
  await button(/сухой вес/).tap();
  await expect(page.getByRole('dialog').getByRole('textbox', { name: 'Вес, г' })).toBeFocused();
  await page.locator('input:focus').fill('100');
  await page.keyboard.press('Enter');
  await button('Сохранить рецепт').tap();

  await expect(radio('Супы')).toBeChecked();
  await expect(button('Включить в неделю: Борщ бабушкин')).toBeDisabled();
  await expect(button(/^Борщ классический/)).toContainText(/Каталог · 6\sпорц/);
  await button(/^Борщ бабушкин Мой суп · 3\sпорц/).tap();
  await expect(page.getByText('Посоли и дай постоять полчаса под крышкой.')).toBeVisible();
  await expect(page.getByText(/^Фасоль/)).toHaveCount(2);
  await checkScreen(page, { inSight: [page.getByText('1 порция')] });

  // The library is there once, however often a recipe was edited.
  await button('Назад').tap();
  await button('Назад').tap();
  await expect(button('AI план')).toBeVisible();
});

test('the soup of the week is chosen from the plan and appears in it', async ({ app, page }) => {
  const { button, radio } = controlsOf(page);
  await app.open('/plan');
  await expect(button('AI план')).toBeVisible();
  await button('Моя кухня').tap();
  await radio('Супы').tap();
  const choose = button('Включить в неделю: Куриный суп с рисом');
  await expect(choose).toBeEnabled();
  await checkScreen(page, { inSight: [choose] });
  await button('Больше порций').tap();
  await choose.tap();
  await expect(page.getByRole('dialog')).toContainText(/Куриный суп с рисом · 3\sпорц/);
  await button('Включить').tap();
  await expect(page.getByText(/выбор зафиксирован/)).toBeVisible();

  await button('Назад').tap();
  await button('AI план').tap();
  await page.getByRole('radio', { name: 'Обед', exact: true }).tap();
  await expect(page.getByText('Куриный суп с рисом').filter({ visible: true })).toBeVisible();
  await button('Назад').tap();
  await button('Закупка').tap();
  await page.getByPlaceholder('Поиск продукта').fill('суп');
  await expect(page.getByTestId('shopping-row').filter({ hasText: 'Куриный суп с рисом' })).toBeVisible();
});
