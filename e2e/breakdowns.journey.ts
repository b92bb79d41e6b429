/*
 * Follows a food or a day into its nutrition breakdown from three starting points: the plan
 * editor, Today and the ration builder. Each journey first brings a meal into being, either by a
 * control request to the service or by hand in the builder, because a breakdown needs something to
 * explain. They then check the figures shown and the way back. The one from Today also compares
 * the service's request log before and after.
 */
import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const button = (page: Page, name: RegExp) => page.getByRole('button', { name });
/**
 * Screens left underneath can hold the same words, so matches that are not visible are dropped
 * before anything is asserted.
 */
const text = (page: Page, words: string | RegExp) => page.getByText(words).filter({ visible: true });

test('a food tapped in the editor opens in the breakdown of its meal, which leads back to the plan', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('family');
  await service.control('POST /__control/confirm-meal', {
    email: 'family@velmolab.example',
    meal_slot: 'breakfast',
  });
  await app.open('/plan');
  await expect(page.getByRole('group', { name: /^Завтрак.*(съеден|подтвержд)/i })).toBeVisible();
  await button(page, /^AI план$/).tap();
  await page.getByRole('listitem').filter({ visible: true }).first().getByRole('button').first().tap();
  await expect(text(page, 'Личный вклад')).toBeInViewport();
  await expect(text(page, /· 2 участн\./).first()).toBeVisible();

  await expect(text(page, 'Микронутриенты на 100 г')).toBeVisible();
  await button(page, /^Отклик приёма: \d/).tap();
  await button(page, /^Отклик приёма: как читать/).tap();
  await expect(text(page, /смотри не на один продукт/)).toBeVisible();
  // Text that begins with a lower-case Russian word followed by a middle dot may be cut short with
  // an ellipsis on this screen; other text may not.
  await checkScreen(page, {
    inSight: [text(page, /^Цель (дня|приёма)/), button(page, /^Изменить$/)],
    mayBeShortened: /^[а-яё]+ · /,
  });

  await button(page, /^Изменить$/).tap();
  await expect(button(page, /^AI план$/)).toBeVisible();
});

test("the day's breakdown opens from Today without a request, and for nobody else", async ({
  app,
  page,
  service,
}) => {
  // Counts afresh on each call, so the same function gives both the baseline and the later figure.
  const reads = () => service.requests('GET /nutrition/log/day').length;
  await app.signInAs('solo');
  await service.control('POST /__control/confirm-meal', {
    email: 'solo@velmolab.example',
    meal_slot: 'breakfast',
  });
  await app.open();
  await expect(page.getByText('съедено 1/4')).toBeVisible();
  // The baseline is taken only once the network is quiet. A read by Today still under way would
  // otherwise be counted later and blamed on the breakdown.
  await page.waitForLoadState('networkidle');
  const readsOfToday = reads();

  await button(page, /Открыть разбор: Калории/).tap();
  await expect(text(page, /^1 приём · \d продукт/)).toBeVisible();
  await expect(text(page, /% нормы$/).first()).toBeVisible();
  await checkScreen(page, { inSight: [text(page, /^Углеводы$/)] });
  expect(reads()).toBe(readsOfToday);

  // Reuses the query of the breakdown just opened but swaps the member's id for another's. The
  // screen must then ask to be reopened from Today, show no confirmed meal, and send no request
  // that mentions the other id.
  await app.open(`/plan/nutrition-day${new URL(page.url()).search.replace('usr_solo', 'usr_ward')}`);
  await expect(text(page, 'Открой разбор заново из экрана «Сегодня».')).toBeVisible();
  await expect(text(page, /подтверждено$/)).toHaveCount(0);
  expect(JSON.stringify(service.requests())).not.toContain('usr_ward');
});

test('a food tapped in the builder opens in the breakdown, which leads back to the same place', async ({
  app,
  page,
}) => {
  await app.signInAs('solo');
  await app.open('/plan/ration-builder');
  await text(page, /^Ужин$/).tap();
  await button(page, /^Добавить продукт$/).tap();
  await page.getByPlaceholder('Найти продукт').fill('куриное бедро');
  const found = page.getByLabel('Найденные продукты');
  await found.getByRole('button', { name: /бедро/ }).first().tap();
  await found.getByRole('radio').first().tap();
  // Keys go to whatever has focus, so this also relies on the chosen unit moving focus to the
  // amount.
  await page.keyboard.type('150');
  await page.keyboard.press('Enter');
  const more = button(page, /^Больше: Куриное бедро/);
  await expect(more).toBeInViewport();

  await button(page, /^Куриное бедро.*Б \d/).tap();
  await expect(text(page, 'Личный вклад')).toBeInViewport();
  await expect(text(page, /^Ужин · \d{4}/)).toBeVisible();
  // Keeps a handle to a row of the builder while the breakdown covers it; includeHidden lets the
  // query match a row that is hidden from the accessibility tree.
  const rowLeftBehind = await page.getByRole('listitem', { includeHidden: true }).first().elementHandle();
  await button(page, /^Изменить$/).tap();
  await expect(more).toBeInViewport();
  // The handle stays bound to that one DOM element. Had the builder been rebuilt on return, the
  // old row would be detached and not visible, even if an identical one stood in its place.
  expect(await rowLeftBehind?.isVisible()).toBe(true);
});
