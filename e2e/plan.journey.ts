import type { Page } from '@playwright/test';
import { HOUR_MS } from '@/lib/clock';
import { eatMeals } from '@testing/planOffers';
import { checkScreen } from './support/checks';
import { drag } from './support/drag';
import { expect, test } from './support/journey';
import { SMALL_VIEWPORT } from './support/phone';

const days = (page: Page) => page.getByRole('button', { name: /^Д\d+,/ });
const day = (page: Page, title: string) => page.getByRole('button', { name: new RegExp(`^${title},`) });
const eatenMeals = (page: Page) => page.getByRole('group', { name: /съедено$/ });
const calories = (page: Page) => page.getByRole('img', { name: /^Калории/ });

test.beforeEach(({ app }) => app.signInAs('solo'));

test('START, tapped twice, starts one week with today’s breakfast in focus', async ({
  app,
  page,
  service,
}) => {
  await service.call('solo', 'POST /training/reset', { user_id: 'usr_solo' });
  await app.open('/plan');
  const start = page.getByRole('button', { name: 'Запустить план на неделю' });
  await expect(start).toHaveText(/СТАРТ/);
  await checkScreen(page);

  const planRequestsBefore = service.requests('GET /plan').length;
  const answer = service.hold('POST /training/start');
  await start.tap();
  await expect(start).toHaveText(/ЗАПУСК…/);
  await start.tap({ force: true });
  await answer.arrived;
  answer.release();

  await expect(days(page)).toHaveText([0, 1, 2, 3, 4, 5, 6].map((number) => new RegExp(`^Д${number}`)));
  expect(service.requests('POST /training/start')).toHaveLength(1);
  expect(service.requests('GET /plan')).toHaveLength(planRequestsBefore + 1);
  await expect(day(page, 'Д0')).toHaveAttribute('aria-expanded', 'true');
  await page.getByRole('button', { name: 'AI план' }).tap();
  await expect(page).toHaveURL(/\/plan\/auto-plan\?.*meal_slot=breakfast/);
});

test('without a network another day shows none of what was eaten today', async ({ app, page, service }) => {
  await eatMeals(service, ['breakfast', 'lunch']);
  // Today loads its own log only, and that is all the phone gets to hold.
  await app.open();
  await expect(page.getByText('съедено 2/4')).toBeVisible();
  service.fault('GET /nutrition/log', { status: 400, times: 1000 });
  await page.getByRole('tab', { name: /План/ }).tap();
  await expect(eatenMeals(page)).toHaveCount(2);
  await expect(calories(page)).toHaveAccessibleName(/^Калории: [1-9]/);
  await app.goOffline();

  await day(page, 'Д17').tap();
  await expect(day(page, 'Д17')).toHaveAttribute('aria-expanded', 'true');
  await expect(page.getByRole('group', { name: /^Завтрак/ })).toBeVisible();
  await expect(eatenMeals(page)).toHaveCount(0);
  await expect(calories(page)).toHaveAccessibleName(/^Калории: цель \d+ ккал$/);
});

test('the stored week is there after a restart without a network, says so, and holds at any text size', async ({
  app,
  page,
}) => {
  await app.open('/plan');
  const breakfast = await page.getByRole('group', { name: /^Завтрак/ }).getAttribute('aria-label');
  await app.goOffline();
  await app.passTime(HOUR_MS);
  await app.open('/plan');

  await expect(days(page)).toHaveCount(7);
  await expect(page.getByRole('group', { name: /^Завтрак/ })).toHaveAccessibleName(breakfast ?? '');
  const autoPlan = page.getByRole('button', { name: 'AI план' });
  const notRefreshed = page.getByRole('button', { name: /^Не удалось обновить план/ });
  await expect(autoPlan).toBeEnabled();
  await checkScreen(page, { inSight: [page.getByRole('group', { name: /^Обед/ }), autoPlan, notRefreshed] });

  await app.goOnline();
  await notRefreshed.tap();
  await expect(page.getByRole('alert')).toBeHidden();

  await page.setViewportSize(SMALL_VIEWPORT);
  for (const cell of await days(page).all())
    expect((await cell.boundingBox())?.width).toBeGreaterThanOrEqual(48);
  await app.setTextSize(200);

  await day(page, 'Д20').tap();
  await expect(page.getByText('Питание', { exact: true })).toBeInViewport();
  await expect(day(page, 'Д20')).toBeInViewport();
});

test('Today’s training opens on the plan, leads to its exercises, and is ticked off there', async ({
  app,
  page,
  service,
}) => {
  await app.open();
  await page.getByRole('button', { name: /^Тренировка.*Открыть$/ }).tap();
  await expect(day(page, 'Д16')).toHaveAttribute('aria-expanded', 'true');
  await expect(page.getByRole('radio', { name: 'Тренинг' })).toBeChecked();
  const complete = page.getByRole('button', { name: 'Отметить тренировку выполненной' });
  await checkScreen(page, { inSight: [complete] });

  await page.getByRole('button', { name: /^Активность.*Открыть$/ }).tap();
  // After a restart only the address knows the day.
  await page.reload();
  await expect(page.getByRole('heading', { name: 'План тренировки' })).toBeVisible();
  await checkScreen(page);
  await page.getByRole('button', { name: 'Назад' }).tap();

  await app.setTextSize(200);
  await complete.tap();
  await expect(day(page, 'Д16')).toHaveAccessibleName(/тренировка выполнена/);
  expect(service.requests('POST /training/complete')).toMatchObject([{ body: { ymd: '2026-03-11' } }]);
});

test('each visit from Today opens the training again, on the one week that the tab has', async ({
  app,
  page,
}) => {
  const fromToday = async (name: RegExp) => {
    await page.getByRole('tab', { name: 'Сегодня' }).tap();
    await page.getByRole('button', { name }).tap();
  };
  const training = page.getByRole('radio', { name: 'Тренинг' });
  await app.open();
  await fromToday(/^Силовой блок/);
  await expect(page).toHaveURL(/\/strength-setup$/);
  await page.getByRole('button', { name: 'Закрыть' }).tap();
  await expect(days(page)).toHaveCount(7);

  for (const leaveBy of ['Собрать приём', 'Д18']) {
    await fromToday(/^Тренировка.*Открыть$/);
    await expect(day(page, 'Д16')).toHaveAttribute('aria-expanded', 'true');
    await expect(training).toBeChecked();
    // While the tab fills, it goes to the opened day again and again, which would let a tap land elsewhere.
    for (const untilScrolled of [600, 100]) await app.passTime(untilScrolled);
    await page.getByRole('radio', { name: 'Еда' }).tap();
    await page.getByRole('button', { name: leaveBy }).tap();
  }
  await page.getByRole('tab', { name: 'Сегодня' }).tap();
  await page.getByRole('tab', { name: 'План' }).tap();
  await expect(day(page, 'Д18')).toHaveAttribute('aria-expanded', 'true');

  await fromToday(/^Тренировка.*Открыть$/);
  await expect(training).toBeChecked();
  await expect(page.getByText('Цель на день')).toHaveCount(1);
});

test('the strategy is pulled open by its handle, and a tap does the same', async ({ app, page }) => {
  await app.open('/plan');
  const handle = page.getByRole('button', { name: 'Стратегия недели', exact: true });
  const foodLine = page.getByText('Питание держим по фактам недели.');

  await handle.tap();
  await expect(foodLine).toBeInViewport({ ratio: 1 });
  await checkScreen(page);
  await foodLine.tap();
  await expect(foodLine).toBeHidden();

  const fromY = ((await handle.boundingBox())?.y ?? 0) + 24;
  await drag(page, { fromY, toY: fromY - 160 });
  await expect(foodLine).toBeInViewport({ ratio: 1 });
  await expect(handle).toHaveAttribute('aria-expanded', 'true');
});
