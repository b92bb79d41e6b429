import type { Page } from '@playwright/test';
import type { App } from './support/app';
import { expect, test } from './support/journey';
import { SMALL_VIEWPORT } from './support/phone';

const TRAINER = 'Дмитрий Гринёв';
const WISH = 'Хочу сильную спину';
const TERMS = 'Начнём с пробной недели.';
const WORKOUT = 'Спина без спешки';
const EXERCISE = 'Присед со штангой';
const SETS = [1, 2];

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const box = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true });
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });
const workout = (page: Page) => page.getByRole('group', { name: WORKOUT, exact: true });

async function openFromMenu(page: Page, entry: string) {
  await button(page, 'Меню').tap();
  await page.getByRole('dialog', { name: 'Меню' }).getByText(entry, { exact: true }).tap();
  await expect(heading(page, entry)).toBeVisible();
}

const textOf = (page: Page) => page.locator('body').innerText();

/** All that is on the screen, once nothing more has come for a second. */
async function readScreen(page: Page): Promise<string> {
  let text = '';
  const isSettled = async () => text === (text = await textOf(page));
  await expect.poll(isSettled, { intervals: [1000] }).toBe(true);
  return text;
}

/** The member's training two days from now. The workouts of a day that had a trainer stay on it. */
async function openOwnTraining(page: Page) {
  const day = button(page, /^Д18/);
  if ((await day.getAttribute('aria-expanded')) !== 'true') await day.tap();
  await page.getByRole('radio', { name: 'Тренинг', exact: true }).tap();
  await expect(button(page, /Силовая/).first()).toBeVisible();
}

/** Repetitions and kilograms of each set. */
const readSets = (page: Page, fieldsOf: (set: number) => [reps: string, kg: string]) =>
  Promise.all(SETS.map((set) => Promise.all(fieldsOf(set).map((name) => field(page, name).inputValue()))));

/** The phone was in a pocket, with the app open, while the other side did something. */
async function lookAgain(app: App) {
  await app.toBackground();
  await app.toForeground();
}

test('a member finds a trainer, trains as they say, and has their own plan back afterwards', async ({
  app,
  page: member,
  otherPhone: { app: trainerApp, page: trainer },
}) => {
  // A long road, and two phones on a machine that may be busy.
  test.setTimeout(240_000);

  await app.signInAs('solo');
  await app.open('/');
  await expect(button(member, /^сейчас/i)).toBeVisible();
  const ownToday = await readScreen(member);
  await tab(member, 'План').tap();
  await openOwnTraining(member);
  const ownTraining = await readScreen(member);

  await openFromMenu(member, 'Рейтинг тренеров');
  await field(member, 'Поиск тренера по имени').fill('гринёв');
  await button(member, 'Найти').tap();
  await button(member, new RegExp(`^${TRAINER}\\.`)).tap();
  await button(member, 'Выбрать тренера · отправить запрос').tap();
  await field(member, 'Telegram: @username').fill('@alexey');
  await field(member, 'Цель и пожелания').fill(WISH);
  await box(member, 'Принимаю условия и разрешаю передать мой контакт этому тренеру.').tap();
  await button(member, 'Отправить запрос').tap();
  await expect(member.getByText(WISH)).toBeVisible();
  await button(member, 'Закрыть панель').tap();
  await button(member, 'Назад').tap();
  await expect.poll(() => textOf(member)).toBe(ownTraining);

  await trainer.setViewportSize(SMALL_VIEWPORT);
  await trainerApp.signInAs('trainer');
  await trainerApp.open('/');
  await openFromMenu(trainer, 'Тренерская');
  await field(trainer, 'Поиск подопечных').fill('алексей');
  const nobody = trainer.getByText('Подопечных пока нет.');
  await expect(nobody).toBeVisible();
  await openFromMenu(trainer, 'Рейтинг тренеров');
  await button(trainer, /^Моя карточка тренера/).tap();
  await button(trainer, /^Входящие запросы на сопровождение/).tap();
  await expect(trainer.getByText(WISH)).toBeVisible();
  await button(trainer, 'Ответить · условия и код').first().tap();
  await field(trainer, 'Условия сопровождения').fill(TERMS);
  await field(trainer, 'Контакт @username').fill('@grinev');
  await button(trainer, 'Отправить условия').tap();
  await expect(trainer.getByText(TERMS)).toBeInViewport();
  await button(trainer, 'Закрыть панель').tap();
  await button(trainer, 'Назад').tap();
  await expect(nobody).toBeVisible();

  await openFromMenu(member, 'Тренерская');
  await button(member, new RegExp(`^${TRAINER}.*Тренер ответил`)).tap();
  await expect(member.getByText(TERMS)).toBeVisible();
  for (const access of ['Тренировки', 'Замеры']) await box(member, access).first().tap();
  await box(member, 'Принимаю условия подключения и выбранного доступа').first().tap();
  await button(member, 'Подключиться к тренеру').first().tap();
  await expect(member.getByText('Вы подключены к тренеру. Выбранные разрешения сохранены.')).toBeVisible();
  await button(member, 'Закрыть панель').tap();
  await button(member, 'Назад').tap();
  await expect(member.getByText('Мой тренер ▸')).toBeVisible();
  await button(member, 'Назад').tap();
  await expect(heading(member, 'Режим тренера')).toBeVisible();

  await lookAgain(trainerApp);
  await button(trainer, 'Открыть профиль: Алексей').tap();
  await tab(trainer, 'Тренировки').tap();
  await button(trainer, '＋ Добавить тренировку').tap();
  await field(trainer, 'Название тренировки').fill(WORKOUT);
  await button(trainer, '＋ Упражнение').tap();
  await box(trainer, `Добавить: ${EXERCISE}`).tap();
  await button(trainer, /^Готово/).tap();
  await button(trainer, '＋ Подход').tap();
  await field(trainer, 'Подход 1: Вес').fill('62,5');
  await field(trainer, 'Подход 2: Вес').fill('70');
  const assigned = await readSets(trainer, (set) => [
    `Подход ${set}: Повторы или секунды`,
    `Подход ${set}: Вес`,
  ]);
  await button(trainer, 'Сохранить тренировку').tap();
  await expect(workout(trainer)).toBeVisible();

  const readReport = () => readSets(member, (set) => [`Повторы подход ${set}`, `Кг подход ${set}`]);
  await tab(member, 'Сегодня').tap();
  await expect(workout(member)).toContainText(EXERCISE);
  expect(await readReport()).toEqual(assigned);
  await field(member, 'Кг подход 2').fill('67,5');
  for (const set of SETS) await box(member, `Подход ${set} выполнен`).tap();
  await button(member, 'Сохранить выполнение').tap();
  await expect(member.getByText('Отчёт сохранён.')).toBeVisible();
  const [today] = (await member.getByText(/ · С тренером$/).innerText()).split(' · ');
  const done = (await readReport()).map(([reps, kg]) => `${kg?.replace(',', '.')} кг × ${reps}`);

  await lookAgain(trainerApp);
  await expect(workout(trainer)).toBeVisible();
  await tab(trainer, 'Прогресс').first().tap();
  await button(trainer, 'Отчёты и выполненные упражнения ↗').tap();
  await expect(trainer.getByText(`${today} · ${EXERCISE}`)).toBeVisible();
  await expect(trainer.getByText(done.join(' · '))).toBeVisible();
  await button(trainer, 'Закрыть панель').tap();

  await openFromMenu(member, 'Тренерская');
  await button(member, 'Тренерская программа: подключение').tap();
  await button(member, 'Завершить сопровождение').tap();
  await button(member, 'Подтвердить').tap();
  await expect(member.getByText('Мой тренер ▸')).toBeHidden();
  await button(member, 'Назад').tap();
  await button(member, 'Продолжить самостоятельно').tap();
  await expect.poll(() => textOf(member)).toBe(ownToday);
  await tab(member, 'План').tap();
  await button(member, 'Открыть самостоятельный план').tap();
  await openOwnTraining(member);
  await expect.poll(() => textOf(member)).toBe(ownTraining);

  await lookAgain(trainerApp);
  await expect(heading(trainer, 'Режим подопечного')).toBeHidden();
  await button(trainer, 'Повторить').tap();
  await expect(nobody).toBeVisible();
});
