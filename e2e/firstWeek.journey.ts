import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { DAY_MS, HOUR_MS } from '@/lib/clock';
import type { App } from './support/app';
import { expect, test } from './support/journey';

const ANNA = 'anna@example.ru';
const PHOTO = join(__dirname, '../assets/brand/icon.png');
const MEASUREMENTS = { Грудь: '88', Талия: '70', Бёдра: '96', Шея: '32', Бицепс: '27' };

test.use({ now: '2026-03-11T07:30:00+03:00' });

function createHand(page: Page) {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const field = (name: string) => page.getByRole('textbox', { name, exact: true });
  return {
    button,
    field,
    tap: (name: string | RegExp) => button(name).tap(),
    choose: (name: string) => page.getByRole('radio', { name, exact: true }).tap(),
    tab: (name: string) => page.getByRole('tab', { name }).tap(),
    heading: (name: string) => expect(page.getByRole('heading', { name, level: 1 })).toBeVisible(),
    async answer(text: string, choice = 'Понятно') {
      const alert = page.getByRole('dialog').filter({ hasText: text }).last();
      await alert.getByRole('button', { name: choice, exact: true }).tap();
    },
  };
}

type DayFigures = Record<string, { eaten: number; goal: string }>;

/** The day's calories, protein, fat and carbs as the screen names them. */
async function dayFigures(page: Page): Promise<DayFigures> {
  const screen = await page.locator('body').ariaSnapshot();
  const figures = screen.matchAll(/(Калории|Белки|Жиры|Углеводы):? ([\d,]+) (?:из|\/) (\d+)/g);
  return Object.fromEntries(
    [...figures].map(([, name, eaten = '', goal = '']) => [
      name,
      { eaten: Number(eaten.replace(',', '.')), goal },
    ]),
  );
}

/** Some screens show tenths and some whole numbers, so one figure may look half a unit apart. */
async function expectFigures(page: Page, known: DayFigures, where: string, apart = 0.56) {
  expect(Object.keys(known)).toHaveLength(4);
  await expect(async () => {
    const shown = await dayFigures(page);
    for (const [name, { eaten, goal }] of Object.entries(known)) {
      expect(shown[name]?.goal, `${name}, ${where}`).toBe(goal);
      expect(Math.abs((shown[name]?.eaten ?? NaN) - eaten), `${name}, ${where}`).toBeLessThan(apart);
    }
  }).toPass({ timeout: 20_000 });
}

async function comeBackAfter(app: App, durationMs: number) {
  await app.toBackground();
  await app.passTime(durationMs);
  await app.toForeground();
}

test('a new member’s first week leads from the welcome to the next week’s plan, with one value for each fact', async ({
  app,
  page,
  service,
}) => {
  test.setTimeout(240_000);
  const { button, field, tap, choose, tab, heading, answer } = createHand(page);

  let breakfast = '';

  await test.step('welcome, code and profile', async () => {
    await app.open();
    await page.getByRole('checkbox').first().waitFor();
    for (const consent of await page.getByRole('checkbox').all()) await consent.tap();
    await tap('Начать настройку');
    await answer('Соберём профиль по шагам', 'Начать');
    await tap('Войти по почте →');
    await field('Электронная почта').fill(ANNA);
    await tap('Получить код');
    await answer('Проверь почту.');
    await field('Код из письма').fill(service.code(ANNA));
    await tap('Подтвердить почту');
    await answer('Аккаунт активирован.');
    // A focus that comes later would take what is typed elsewhere.
    await expect(field('ФИО')).toBeFocused();
    await field('ФИО').fill('Иванова Анна');
    await field('Номер телефона').fill('89001234567');
    await field('Дата рождения').fill('12.03.1990');
    await tap('Вернуться к профилю');
    await tap(/^Моя цель\. /);
    await choose('Похудеть');
    await tap('Вернуться к профилю');
    await tap(/^Параметры тела\. /);
    await page.getByRole('radio', { name: 'Женский' }).tap();
    await field('Рост в сантиметрах').fill('168');
    await field('Стартовый вес в килограммах').fill('64,5');
    await tap('Сохранить профиль');
    await answer('Изменения сохранены', 'Получить персональный план');
    await tap('Запустить план на неделю');
  });

  await test.step('breakfast as planned', async () => {
    const planned = page.getByRole('group', { name: /^Завтрак, \d+ ккал$/ });
    breakfast = (await planned.getAttribute('aria-label')) ?? '';
    await tab('Сегодня');
    await expect(button(/^СЕЙЧАС Завтрак/)).toContainText(/\d+/.exec(breakfast)?.[0] ?? '');
    await tap(/^СЕЙЧАС Завтрак/);
    await tap('Подтвердить');
    await expect(button('Готово')).toBeVisible();
    const figures = await dayFigures(page);
    await tap('Назад');
    await heading('Сегодня');
    await expectFigures(page, figures, 'Today after breakfast');
  });

  await test.step('lunch built by hand', async () => {
    await comeBackAfter(app, 5 * HOUR_MS);
    // A member who has just begun is asked for measurements.
    await tap('Скрыть уведомление');
    await tap('Собрать рацион вручную');
    await tap('Добавить продукт');
    const found = page.getByLabel('Найденные продукты');
    await page.getByPlaceholder('Найти продукт').fill('греч');
    await found.getByRole('button').first().tap();
    await found.getByRole('radio').first().tap();
    await page.keyboard.type('200');
    await page.keyboard.press('Enter');
    await expect(page.getByRole('dialog')).toBeHidden();
    await tap('Подтвердить');
    await expect(button('Съедено')).toBeVisible();
    const builtByHand = await dayFigures(page);
    await tap('Назад');
    await heading('Сегодня');
    // The builder rounds every food by itself, which can take half a unit each.
    await expectFigures(page, builtByHand, 'Today after lunch', 3.01);
    const figures = await dayFigures(page);

    await tap('Открыть разбор: Калории');
    await heading('Разбор дня');
    await expectFigures(page, figures, 'the breakdown');
    await page.goBack();
    await heading('Сегодня');
    await tab('План');
    await expectFigures(page, figures, 'the plan');
    await expect(page.getByRole('group', { name: `${breakfast}, съедено` })).toBeVisible();
  });

  await test.step('the workout', async () => {
    await tab('Сегодня');
    await tap(/^Тренировка.*Открыть$/);
    await tap(/^Активность.*Открыть$/);
    await heading('Активность');
    await page.getByRole('group').nth(1).getByRole('button').first().tap();
    await field('Подход 1, повторения').fill('10');
    await tap('Сохранить');
    await expect(page.getByText(/^Факт: 10/)).toBeVisible();
    await tap('Назад');
    await heading('План');
  });

  await test.step('dinner and the evening review', async () => {
    await comeBackAfter(app, 8 * HOUR_MS);
    await tab('Сегодня');
    await tap(/^СЕЙЧАС/);
    await tap('Подтвердить');
    await tap('Открыть');
    await tap(/^Вечерние ответы\. 0 из 6/);
    for (const [first, second] of [
      ['Сон', 'Настроение'],
      ['Энергия', 'Голод'],
      ['Питание отмечено', 'Контроль дня'],
    ]) {
      await choose(`${first}: 4 из 5`);
      await choose(`${second}: 4 из 5`);
      if (first !== 'Питание отмечено') await tap('Далее');
    }
    await tap('Сохранить и открыть разбор');
    await expect(page.getByText('Похоже на твой день?')).toBeVisible();
    await tap(/^Из чего сложился день/);
    const reviewed = await page.getByRole('progressbar', { name: /^Ккал/ }).getAttribute('aria-label');
    await tap('Закрыть панель');
    await tab('Сегодня');
    await expect(page.getByText('сохранена сегодня')).toBeVisible();
    const eaten = /\d+/.exec(reviewed ?? '')?.[0] ?? 'no figure';
    await expect(button('Открыть разбор: Калории')).toContainText(eaten);
  });

  await test.step('the weekly report', async () => {
    await comeBackAfter(app, 6 * DAY_MS);
    await tab('Прогресс');
    await tap('Продолжить');
    await expect(page.getByText('64.5 кг')).toBeVisible();
    await tap(/^Фото и замеры · доступно/);
    await tap(/^Фото и замеры Заполните/);
    for (const side of ['Спереди', 'Сбоку']) {
      const chooser = page.waitForEvent('filechooser');
      await tap(`${side}: выбрать фото`);
      await (await chooser).setFiles(PHOTO);
      await expect(button(`${side}: фото есть`)).toBeVisible();
    }
    await field('Вес, кг').fill('63,8');
    for (const [name, cm] of Object.entries(MEASUREMENTS)) await field(`${name}, см`).fill(cm);
    await tap('Сохранить недельное обновление');
    await expect(page.getByText('Недельное обновление сохранено')).toBeVisible();
    await tap('Понятно');
    await tap('Закрыть панель');
    await expect(page.getByText('63.8 кг')).toBeVisible();
  });

  await test.step('the next week', async () => {
    await comeBackAfter(app, DAY_MS);
    await tab('Сегодня');
    await expect(page.getByText(/^Day7 · 2026-03-18/)).toBeVisible();
    await expect.poll(async () => Object.keys(await dayFigures(page))).toHaveLength(4);
    const figures = await dayFigures(page);
    // The dinner that was left open there on the first evening has made way.
    await tab('План');
    await expect(button(/^Д7, 18\.03, сегодня/)).toBeVisible();
    await expectFigures(page, figures, 'the next week’s plan');
  });
});
