import type { Page } from '@playwright/test';
import { MINUTE_MS } from '@/lib/clock';
import type { App } from './support/app';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const OATS = 'Овсяные хлопья';
const MARKS = 'PUT /nutrition/shopping-list/week/item';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const box = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true });
const answer = (page: Page, question: string, name: string) =>
  page.getByRole('dialog', { name: question }).getByRole('button', { name }).tap();

async function openList(page: Page, app: App) {
  await app.open('/day-panels');
  await button(page, 'Продукты недели').tap();
  await expect(box(page, OATS)).toBeVisible();
}

test('"mark all" outlives a tick that was taken back offline, here and on the shopping screen', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await openList(page, app);
  await box(page, OATS).tap();
  await expect.poll(() => service.requests(MARKS)).toHaveLength(1);

  await app.goOffline();
  await box(page, OATS).tap();
  await answer(page, 'Убрать из доступного запаса?', 'Убрать');
  await expect(box(page, OATS)).not.toBeChecked();
  await checkScreen(page);

  service.fault(MARKS, { status: 503 });
  await app.goOnline();
  await expect.poll(() => service.requests(MARKS), 'the change was refused, and waits').toHaveLength(2);
  await button(page, 'Отметить всё').tap();
  await expect(button(page, 'Снять отметки')).toBeEnabled();
  await app.passTime(10 * MINUTE_MS);
  await openList(page, app);
  await expect(box(page, OATS)).toBeChecked();

  await app.open('/plan/shopping-week');
  await page.getByRole('radio', { name: 'Все', exact: true }).tap();
  await expect(box(page, OATS)).toBeChecked();
});

test("one of the week's products gives way to another, and one leaves the menu", async ({ app, page }) => {
  await app.signInAs('solo');
  await openList(page, app);
  await button(page, `Действия: ${OATS}`).tap();
  const sheet = page.getByRole('dialog');
  await sheet.getByRole('radio').first().tap();
  await checkScreen(page);
  await button(page, 'Заменить').tap();
  await expect(page.getByText(/^Заменено позиций за неделю: [1-9]/)).toBeVisible();
  await answer(page, 'Замена применена', 'Понятно');
  await expect(box(page, OATS)).toBeHidden();

  await button(page, 'Действия: Апельсин').tap();
  await button(page, 'Удалить').tap();
  await expect(page.getByText(/^Удалено мест в неделе: 3/)).toBeVisible();
});

test('a code leads into a family, whose list the member then sees, and out of it again', async ({
  app,
  page,
}) => {
  await app.signInAs('solo');
  await openList(page, app);
  await button(page, 'Семья').tap();
  await checkScreen(page);
  await page.getByRole('textbox', { name: 'Код главы группы' }).fill('FAM-7K2M9Q');
  await button(page, 'Проверить код').tap();
  await button(page, 'Присоединиться').tap();
  await expect(page.getByText('включено')).toBeVisible();
  await page.getByRole('radio', { name: 'Семья', exact: true }).tap();
  await expect(box(page, OATS)).toBeVisible();
  await checkScreen(page);

  await button(page, 'Покинуть семью').tap();
  await answer(page, 'Покинуть семью?', 'Покинуть');
  await expect(page.getByText('Добавить семью')).toBeVisible();
  await expect(page.getByRole('radio', { name: 'Семья', exact: true })).toBeHidden();
});
