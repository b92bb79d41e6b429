/*
 * Two journeys through the workout plan, each driving the app as a user would and judging it by
 * what the screen shows. The first enters sets while offline, restarts the app online and sends
 * them by hand, finally counting the requests that reached the service. The second swaps an
 * exercise, undoes that and swaps again. Rows are addressed by position, so the order of exercises
 * in the plan matters to both.
 */
import type { Locator, Page } from '@playwright/test';
import { MINUTE_MS } from '@/lib/clock';
import type { App } from './support/app';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });
/** Row 0 is the warm-up. */
const row = (page: Page, at: number) => page.getByRole('group').nth(at);
const openSets = (page: Page, at: number) => row(page, at).getByRole('button').first().tap();
/**
 * The search covers the whole page and a tap needs a single match, so one exercise at a time may
 * have its sets open.
 */
const reps = (page: Page) => page.getByRole('textbox', { name: 'Подход 1, повторения' });

async function openWorkout(app: App, page: Page) {
  await app.open();
  await button(page, /^Тренировка.*Открыть$/).tap();
  await button(page, /^Активность.*Открыть$/).tap();
  await expect(page.getByRole('heading', { name: 'План тренировки' })).toBeVisible();
}

test('sets saved in a cellar outlive the app, and the rest is right after the phone was locked', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await openWorkout(app, page);
  await checkScreen(page, { inSight: [button(page, 'Отметить разминку выполненной')] });
  await app.close();
  await app.goOffline();
  await openWorkout(app, page);
  await button(page, 'Отметить разминку выполненной').tap();
  await openSets(page, 1);
  await button(row(page, 1), /^Начать отдых/).tap();
  await reps(page).tap();
  // Enter moves on from each field: 8 × 47,5, 8 × 47,5, 7 × 47,5. The last one saves, as no button
  // is tapped before the unsent mark is expected.
  await page.keyboard.type('8\n47,5\n8\n47,5\n7\n47,5\n');
  await expect(page.getByText('не отправлены', { exact: true })).toBeInViewport();
  await expect(page.getByText('Идёт отдых')).toBeVisible();
  await checkScreen(page);
  await app.passTime(3 * MINUTE_MS);
  await expect(page.getByText('Отдых завершён')).toBeVisible();
  for (const at of [2, 3]) {
    await openSets(page, at);
    await reps(page).tap();
    // Types 12 in row 2 and 13 in row 3, so that each row's result can be told apart later.
    await page.keyboard.type(`1${at}`);
    await button(page, 'Сохранить').tap();
    await expect(row(page, at)).toContainText('Подходы не отправлены');
  }

  await app.close();
  await app.goOnline();
  await openWorkout(app, page);
  await expect(button(page, 'Разминка выполнена')).toBeVisible();
  await expect(page.getByText('Подходы не отправлены')).toHaveCount(3);
  // A tap selects what the field holds, so typing replaces it.
  await openSets(page, 1);
  await reps(page).tap();
  await page.keyboard.type('10');
  // The typed 10 is not saved yet and has to survive this tap and the reopening in the loop.
  await openSets(page, 1);
  // Index 0 is row 1, whose first set changed from 8 to 10 while the others kept their saved
  // values.
  for (const [at, fact] of ['10 / 8 / 7 · 47.5 кг', '12', '13'].entries()) {
    await openSets(page, at + 1);
    await button(page, 'Сохранить').tap();
    await expect(row(page, at + 1)).toContainText(`Факт: ${fact}`);
    await expect(page.getByText(`Факт: ${fact}`)).toBeInViewport();
  }
  await expect(page.getByText('Подходы не отправлены')).toHaveCount(0);
  // One request for each of the three exercises; the attempts made offline don't count.
  expect(service.requests('POST /training/complete')).toHaveLength(3);
});

test('in the third week an exercise is swapped, taken back and swapped again', async ({ app, page }) => {
  await app.signInAs('solo');
  await openWorkout(app, page);
  // Read before the first swap, since both the "Было" text and the undo are compared with it.
  const planned = (await row(page, 2).getAttribute('aria-label')) ?? '';

  async function swap() {
    await button(row(page, 2), 'Замена').tap();
    await button(page, 'Применить в план').first().tap();
    await button(page, 'Ок').tap();
    await expect(row(page, 2)).toContainText(`Было: ${planned}`);
  }

  await swap();
  await button(row(page, 2), 'Управлять').tap();
  await expect(button(page, 'Заменить текущую').first()).toBeVisible();
  await checkScreen(page);
  await button(page, /^Отменить/).tap();
  await button(page, 'Ок').tap();
  await expect(row(page, 2)).toHaveAttribute('aria-label', planned);
  await swap();
  await checkScreen(page);
});
