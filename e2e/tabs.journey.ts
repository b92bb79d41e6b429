/*
 * Takes a signed-in member through the tab bar and the menu, checking focus, addresses and layout
 * on the way. Before each test the member is signed in and the app opened at its first route. The
 * small helpers return locators, which find their element anew at each use and so outlast a
 * navigation. openMenu and choose also wait until the menu has come or gone, which the steps after
 * them rely on.
 */
import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const menuOf = (page: Page) => page.getByRole('dialog', { name: 'Меню' });
const menuButton = (page: Page) => page.getByRole('button', { name: 'Меню', exact: true });
const tab = (page: Page, name: string) => page.getByRole('tab', { name });
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });

async function openMenu(page: Page) {
  await menuButton(page).tap();
  // Motion is on in these tests, and Playwright counts even a fully transparent element as
  // visible, so only full opacity shows that the fade is over.
  await expect(menuOf(page)).toHaveCSS('opacity', '1');
}

async function choose(page: Page, entry: string) {
  await openMenu(page);
  await menuOf(page).getByText(entry, { exact: true }).tap();
  await expect(menuOf(page)).toBeHidden();
}

// Here the app moves as it does for most members.
test.use({ contextOptions: { reducedMotion: 'no-preference' } });

test.beforeEach(async ({ app }) => {
  await app.signInAs('solo');
  await app.open();
});

test('the menu takes the focus, closes in every way, and gives the focus back', async ({ page }) => {
  const ways = {
    'its button': () => menuButton(page).tap(),
    'the cross': () => page.getByRole('button', { name: 'Закрыть меню' }).tap(),
    'the backdrop': () => page.getByTestId('menu-backdrop').tap({ position: { x: 200, y: 20 } }),
  };

  for (const [way, close] of Object.entries(ways)) {
    await test.step(way, async () => {
      await openMenu(page);
      await expect(page.getByRole('button', { name: 'Закрыть меню' })).toBeFocused();
      await close();
      await expect(menuOf(page)).toBeHidden();
      await expect(menuButton(page)).toBeFocused();
      await expect(page).toHaveURL('/');
    });
  }
});

test('every entry of the menu leads to its page, and back to the tab that it was opened from', async ({
  page,
}) => {
  const pages = {
    Профиль: '/profile',
    Поддержка: '/more/support',
    Тренерская: '/more/coaching',
    'Рейтинг тренеров': '/more/trainers',
    'Бонусы и льготы': '/more/benefits',
    'Мои подключения': '/more/connections',
    Инструкции: '/more/instructions',
    Доставки: '/more/delivery',
  };
  // Two quick clicks must leave the menu open, although a later tap on the same button closes it,
  // as the test above shows.
  await menuButton(page).dblclick();
  await expect(menuOf(page)).toHaveCSS('opacity', '1');
  await tab(page, 'Прогресс').tap();
  await expect(menuOf(page)).toBeHidden();

  for (const [entry, route] of Object.entries(pages)) {
    await choose(page, entry);
    await expect(page).toHaveURL(route);
    await page.getByRole('button', { name: 'Назад' }).tap();
    await expect(heading(page, 'Прогресс')).toBeVisible();
  }

  await choose(page, 'Игра');
  await expect(page.getByText('Не удалось открыть ссылку Telegram.')).toBeVisible();
});

test('supply always opens at its catalogue; the plan keeps its place until it is pressed again', async ({
  app,
  page,
}) => {
  await app.open('/supply/p1/item/i7');
  await tab(page, 'Прогресс').tap();
  await tab(page, 'Снабжение').tap();
  // The pattern allows a query or the end after "/supply", so "/supply/p1/item/i7", where the tab
  // was left, would fail.
  await expect(page).toHaveURL(/\/supply(\?|$)/);

  await app.open('/plan/shopping-week');
  await tab(page, 'Прогресс').tap();
  await tab(page, 'План').tap();
  await expect(page).toHaveURL('/plan/shopping-week');
  // The tab is already the current one now, so this second tap has to lead to its first page.
  await tab(page, 'План').tap();
  await expect(page).toHaveURL('/plan');
});

test('bar and menu are accessible, and fit a narrow phone with text twice the size', async ({
  app,
  page,
}) => {
  await tab(page, 'Прогресс').tap();
  await openMenu(page);
  await checkScreen(page, {
    inSight: ['Профиль', 'Инструкции', 'Доставки'].map((entry) => menuOf(page).getByText(entry)),
  });

  await app.setTextSize(200);
  // The menu is still open, since checkScreen changes only the size and puts it back. The entry
  // must therefore be within reach at doubled text too.
  await menuOf(page).getByText('Доставки').tap();
  await expect(page).toHaveURL('/more/delivery');
  await checkScreen(page);
});
