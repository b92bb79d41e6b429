import type { Page } from '@playwright/test';
import type { App } from './support/app';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const SAVE = 'POST /coaching/workouts';
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

async function openNewWorkout(app: App, page: Page) {
  await app.open('/more/coaching');
  await button(page, 'Открыть профиль: Вероника Лапина').tap();
  await page.getByRole('tab', { name: 'Тренировки', exact: true }).tap();
  await button(page, '＋ Добавить тренировку').tap();
  await expect(page.getByText('Черновик сохраняется на этом устройстве.')).toBeVisible();
}

test('a workout outlives a killed app and a lost answer, and the ward gets it once', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('trainer');
  await openNewWorkout(app, page);
  await field(page, 'Название тренировки').fill('Ноги и корпус');
  await button(page, '＋ Упражнение').tap();
  await page.getByRole('checkbox', { name: 'Добавить: Присед со штангой', exact: true }).tap();
  await page.getByRole('checkbox', { name: 'Добавить: Жим ногами', exact: true }).tap();
  await checkScreen(page);
  await button(page, 'Готово · 2 упражнений').tap();
  await field(page, 'Подход 1: Вес').fill('102,5');
  await button(page, '＋ Подход').tap();
  await field(page, 'Подход 2: Отдых мин:сек').fill('2,30');
  await app.close();

  await openNewWorkout(app, page);
  await expect(field(page, 'Подход 2: Вес')).toHaveValue('102,5');
  await expect(field(page, 'Подход 2: Отдых мин:сек')).toHaveValue('2,30');
  await checkScreen(page, { inSight: [button(page, 'Сохранить тренировку')] });
  service.fault(SAVE, { lose: 'answer' });
  await button(page, 'Сохранить тренировку').tap();
  await expect(button(page, 'Проверить незавершённое сохранение')).toBeEnabled();
  await app.close();

  await openNewWorkout(app, page);
  await button(page, 'Проверить незавершённое сохранение').tap();
  await expect(button(page, 'Проверить незавершённое сохранение')).toBeHidden();
  await expect(page.getByText('Ноги и корпус', { exact: true })).toHaveCount(1);
  const sent = service.requests(SAVE).map(({ body }) => body);
  expect(sent).toEqual([sent[0], sent[0]]);

  await button(page, '＋ Добавить тренировку').tap();
  await expect(field(page, 'Название тренировки')).toHaveValue('');
});

test('an own exercise whose answer was lost is made once', async ({ app, page, service }) => {
  async function openOwn() {
    await button(page, '＋ Упражнение').tap();
    await page.getByRole('radio', { name: 'Мои', exact: true }).tap();
  }
  await app.signInAs('trainer');
  await openNewWorkout(app, page);
  await openOwn();
  await button(page, '＋ Своё упражнение').tap();
  await field(page, 'Название упражнения').fill('Тяга к поясу');
  await field(page, 'Техника выполнения').fill('Спина прямая.\nЛокти вдоль корпуса.');
  await page.getByRole('checkbox', { name: 'Спина', exact: true }).tap();
  service.fault('POST /coaching/exercises', { lose: 'answer' });
  await button(page, 'Сохранить своё упражнение').tap();
  await expect(button(page, 'Проверить предыдущее сохранение')).toBeEnabled();
  await app.close();

  await openNewWorkout(app, page);
  await button(page, 'Проверить незавершённое сохранение').tap();
  await expect(button(page, 'Проверить незавершённое сохранение')).toBeHidden();
  await openOwn();
  await expect(page.getByRole('checkbox', { name: 'Добавить: Тяга к поясу', exact: true })).toHaveCount(1);
});
