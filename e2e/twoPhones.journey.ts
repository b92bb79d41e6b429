/*
 * Plays a trainer and a ward on two phones at once, passing data back and forth through the
 * service. The trainer sets a calorie goal and a workout, the ward completes part of it and logs
 * food, and the trainer reads the result and answers with a comment. Each side must bring its app
 * back to the foreground before it is expected to show what the other did, so the order of the
 * blocks matters.
 */
import type { Page } from '@playwright/test';
import type { App } from './support/app';
import { expect, test } from './support/journey';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });
/**
 * The name is the title the trainer types below, so one locator finds the workout on both phones.
 */
const workout = (page: Page) => page.getByRole('group', { name: 'Ноги и корпус', exact: true });

/** The phone was in a pocket, with the app open, while the other side did something. */
async function lookAgain(app: App) {
  await app.toBackground();
  await app.toForeground();
}

test('a trainer plans a day, the ward trains, eats and reports, and each reads the other', async ({
  app: trainerApp,
  page: trainer,
  otherPhone: { app: wardApp, page: ward },
}) => {
  await wardApp.signInAs('ward');
  await wardApp.open();
  // The older goal's date is checked first, so that the later change to 11.03.2026 proves the new
  // goal arrived.
  await expect(ward.getByText('Цели тренера действуют с 05.03.2026.')).toBeVisible();

  await trainerApp.signInAs('trainer');
  await trainerApp.open('/more/coaching');
  // A locator is looked up anew at each use, so this one still works after the trainer returns to
  // the list.
  const row = button(trainer, 'Открыть профиль: Марина');
  await expect(row).toContainText('Тренировка запланирована');
  await row.tap();
  await button(trainer, 'Настроить КБЖУ').tap();
  await field(trainer, 'Ккал').fill('1875');
  await button(trainer, 'Сохранить цели').tap();
  await expect(trainer.getByText('Цели сохранены.')).toBeVisible();
  await tab(trainer, 'Тренировки').tap();
  await button(trainer, '＋ Добавить тренировку').tap();
  await field(trainer, 'Название тренировки').fill('Ноги и корпус');
  await button(trainer, '＋ Упражнение').tap();
  await trainer.getByRole('checkbox', { name: 'Добавить: Присед со штангой', exact: true }).tap();
  await button(trainer, /^Готово/).tap();
  await field(trainer, 'Подход 1: Вес').fill('62,5');
  // The second set is left undone by the ward, which makes the result 1/2 and the workout only
  // partly completed.
  await button(trainer, '＋ Подход').tap();
  await button(trainer, 'Сохранить тренировку').tap();
  await expect(workout(trainer)).toBeVisible();

  await tab(ward, 'Прогресс').tap();
  await lookAgain(wardApp);
  await tab(ward, 'Сегодня').tap();
  await expect(ward.getByText('Цели тренера действуют с 11.03.2026.')).toBeVisible();
  await expect(workout(ward).getByRole('textbox', { name: 'Кг подход 1', exact: true })).toHaveValue('62,5');
  await workout(ward).getByRole('checkbox', { name: 'Подход 1 выполнен', exact: true }).tap();
  await workout(ward).getByRole('button', { name: 'Сохранить выполнение', exact: true }).tap();
  await expect(workout(ward)).toContainText('Частично выполнена · 1/2 подходов');

  await button(ward, 'Добавить еду · мой рацион').tap();
  await button(ward, 'Добавить продукт').tap();
  // The typing that follows goes to whatever has focus, so the search field must have it by now.
  await expect(ward.getByPlaceholder('Найти продукт')).toBeFocused();
  await ward.keyboard.type('рис');
  const found = ward.getByLabel('Найденные продукты');
  await found.getByRole('button').first().tap();
  await found.getByRole('radio').first().tap();
  // No field is tapped here: choosing the portion has to leave the focus in the amount.
  await ward.keyboard.type('150');
  await ward.keyboard.press('Enter');
  await expect(ward.getByRole('listitem')).toHaveText([/150 г/]);
  await button(ward, 'Подтвердить').tap();
  // The ward sees 187,5 rounded to 188, while the trainer below sees the exact figure.
  await expect(ward.locator('body')).toContainText(/Ккал 188\s*\/ 1875 ккал/);

  await lookAgain(trainerApp);
  await tab(trainer, 'Питание').tap();
  await expect(trainer.locator('body')).toContainText(/Ккал 187,5\s*\/ 1875 ккал/);
  await trainer.getByRole('radio', { name: 'Поддерживаю', exact: true }).tap();
  await field(trainer, 'Комментарий подопечному').fill('В пятницу без приседа.');
  await button(trainer, 'Сохранить').tap();
  await expect(trainer.getByText('Сохранено. Подопечный видит обратную связь.')).toBeVisible();
  await button(trainer, 'Назад').tap();
  await lookAgain(trainerApp);
  await expect(row).toContainText('Выполнена частично');
  // 187.5 of 1875 kcal is 10%.
  await expect(row).toContainText('10%');

  await tab(ward, 'Сегодня').tap();
  await lookAgain(wardApp);
  await expect(ward.getByText('В пятницу без приседа.')).toBeVisible();
});
