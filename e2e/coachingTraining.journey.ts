import type { Locator, Page } from '@playwright/test';
import type { App } from './support/app';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const SAVE = 'POST /coaching/workspace/command';

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true });
const card = (page: Page, title: string) => page.getByRole('group', { name: title, exact: true });
const mark = (within: Page | Locator, set: number) =>
  within.getByRole('checkbox', { name: `Подход ${set} выполнен`, exact: true }).tap();

async function openWorkouts(app: App, page: Page) {
  await app.open();
  await expect(page.getByRole('heading', { name: 'Тренировки тренера' })).toBeVisible();
}

test('a report whose answer was lost is confirmed after a restart, and counts once', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('ward');
  await openWorkouts(app, page);
  for (const set of [1, 2, 3]) await mark(page, set);
  await button(page, 'Тяга гантели в наклоне').tap();
  // The phone is locked between two sets.
  await mark(page, 1);
  await app.toBackground();
  await expect(page.getByRole('checkbox')).toHaveCount(0);
  await app.toForeground();
  await mark(page, 2);
  await checkScreen(page);
  // Android may close the app as well.
  await app.close();
  await openWorkouts(app, page);
  service.fault(SAVE, { lose: 'answer' });
  await button(page, 'Сохранить выполнение').tap();
  await expect(page.getByText(/Нет связи/)).toBeVisible();

  await app.close();
  await openWorkouts(app, page);
  await button(page, 'Подтвердить отчёт').tap();
  await expect(page.getByText('Отчёт подтверждён.')).toBeVisible();
  await expect(page.getByText('Частично выполнена · 5/12 подходов')).toBeVisible();
  await expect(button(page, 'Подтвердить отчёт')).toBeHidden();
  const ids = service.requests(SAVE).map(({ body }) => (body as { request_id: string }).request_id);
  expect(ids).toEqual([ids[0], ids[0]]);
});

test("a second workout's report waits for the first, which is seen by its own member alone", async ({
  app,
  page,
  service,
}) => {
  await service.control('POST /__control/coaching/workout', { ward: 'ward', title: 'Растяжка', sets: 2 });
  await app.signInAs('ward');
  await openWorkouts(app, page);
  await app.goOffline();
  const [first, second] = [card(page, 'Спина и плечи'), card(page, 'Растяжка')];
  await mark(first, 1);
  await button(first, 'Сохранить выполнение').tap();
  await expect(page.getByText(/Нет связи/)).toBeVisible();
  await app.goOnline();
  await mark(second, 2);
  await button(second, 'Сохранить выполнение').tap();
  await expect(second.getByText('Сначала подтвердите предыдущий отчёт.')).toBeVisible();

  await app.signInAs('ward2');
  await openWorkouts(app, page);
  await expect(button(page, 'Подтвердить отчёт')).toBeHidden();
  expect(service.requests(SAVE)).toEqual([]);

  await app.signInAs('ward');
  await openWorkouts(app, page);
  await expect(button(page, 'Подтвердить отчёт')).toBeVisible();
});
