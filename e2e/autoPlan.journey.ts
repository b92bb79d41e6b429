/*
 * Follows a member through the editor for a meal of the plan, from an offer to the food log. The
 * tests cover replacements, changes taken offline, reloads, typing by hand, and what stays in
 * sight on small screens or with large text. Each starts signed in as `solo`; offers and faults
 * are set on the test service before the step that meets them, and results are checked on the
 * screen and, where it matters, in what the service or the device has stored.
 */
import type { Page } from '@playwright/test';
import type { LocalDay } from '@/lib/localDay';
import { loggedItems } from '@service/world/foodLog';
import { offerPatch, offerPatches } from '@testing/planOffers';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';
import { PHONE, SMALL_VIEWPORT } from './support/phone';

const TODAY = '2026-03-11' as LocalDay;
const HEIGHT_ABOVE_KEYBOARD = 520;

/**
 * `exact` matters for strings only; Playwright ignores it for a pattern.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const choice = (page: Page, name: string | RegExp) => page.getByRole('radio', { name, exact: true });
/**
 * `hasText` looks for a part of the text, so a short name also finds a row with a longer one.
 */
const food = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name });
const dayCalories = (page: Page) => page.getByRole('progressbar', { name: /^Калории/ });

/**
 * Each entry becomes a test of its own, and its `route` is also where the way back has to lead.
 */
const OPENERS = [
  { from: 'Today', route: '/', opener: /СЕЙЧАС/ },
  { from: 'the plan tab', route: '/plan', opener: /^AI план$/ },
];

test.beforeEach(({ app }) => app.signInAs('solo'));

for (const { from, route, opener } of OPENERS) {
  test(`from ${from}, a quick replacement has the same figures in editor, plan and log`, async ({
    app,
    page,
    service,
  }) => {
    await offerPatch(service, {
      kind: 'dish',
      slots: ['breakfast'],
      food_id: 'chicken_breast_baked',
      from_grams: 150,
    });
    // Without candidates the editor falls back to the quick replacements, which this test is
    // about.
    service.tamper('GET /nutrition/replacement-candidates', () => ({ items: [] }));
    await app.open(route);
    await button(page, opener).tap();
    // 150 g at 159 kcal per 100 g make 238.5.
    await expect(food(page, 'Куриная грудка')).toContainText('238,5 ккал');
    await checkScreen(page, { inSight: [food(page, 'Куриная грудка'), button(page, 'Подтвердить')] });

    await button(page, 'Заменить: Куриная грудка запечённая').tap();
    await expect(page.getByText('Точных вариантов нет, показываю быстрые замены.')).toBeVisible();
    await choice(page, /^Яйцо варёное/).tap();
    await checkScreen(page);
    await button(page, 'Заменить').tap();
    await expect(food(page, 'Яйцо варёное')).toContainText('2 шт (≈ 113 г) · замена');
    await expect(food(page, 'Яйцо варёное')).toContainText('248,5 ккал');
    await expect(page.getByRole('dialog')).toBeHidden();
    await checkScreen(page);

    await button(page, 'Подтвердить').tap();
    // Once confirmed, the figures are checked again, since they could be worked out anew at this
    // step.
    await expect(button(page, 'Готово')).toBeDisabled();
    await expect(food(page, 'Яйцо варёное')).toContainText('2 шт (≈ 113 г)');
    await expect(food(page, 'Яйцо варёное')).toContainText('248,5 ккал');
    // Read from the service's own log, so a screen that merely repeats its guess would not pass.
    const logged = loggedItems(service.member('solo'), TODAY);
    expect(logged[0]).toMatchObject({ name: 'Яйцо варёное', grams: 113, macros: { kcal: 248.5 } });
    // Added up before any rounding. A sum of 512.36 is expected as 512,4 in the day's calories and
    // as 512 in the plan.
    const mealKcal = logged.reduce((sum, { macros }) => sum + macros.kcal, 0);
    await expect(dayCalories(page)).toHaveAccessibleName(
      new RegExp(`^Калории: ${mealKcal.toFixed(1).replace('.', ',')} из`),
    );

    await button(page, 'Назад').tap();
    await expect(page).toHaveURL(route);
    await page.getByRole('tab', { name: 'План' }).tap();
    await expect(
      page.getByRole('group', { name: `Завтрак, ${Math.round(mealKcal)} ккал, съедено` }),
    ).toBeVisible();
  });
}

test('portions taken offline outlive a restart, and go back with one alert when the service refuses them', async ({
  app,
  page,
  service,
}) => {
  const APPLY = 'POST /plan/remaining-meal/rebalance/apply';
  // Gives the text of the outbox as the device holds it, or null once it is gone.
  const storedOutbox = () => app.stored('dorvak:mutation-outbox:v1:usr_solo');
  async function openDinner() {
    await button(page, 'AI план').tap();
    await choice(page, 'Ужин').tap();
  }

  // The portion goes from 80 g to 55 g; these two figures tell below whether the change stands.
  await offerPatch(service, { slots: ['dinner'], food_id: 'rice_boiled', from_grams: 80, to_grams: 55 });
  await app.open('/plan');
  await expect(button(page, 'AI план')).toBeVisible();
  // Going offline before the plan is stored would leave the restart with nothing to show.
  await expect.poll(() => app.stored('dorvak:plan-store:index:v1')).not.toBeNull();
  await app.goOffline();

  await openDinner();
  await expect(food(page, 'Рис отварной')).toContainText('80 г готового');
  await checkScreen(page);
  await button(page, 'Подстроить ужин').tap();
  await expect(food(page, 'Рис отварной')).toContainText('55 г готового');

  // Starts the app again while still offline, so the 55 g can come only from the device.
  await app.open('/plan');
  await openDinner();
  await expect(food(page, 'Рис отварной')).toContainText('55 г готового');
  await expect(button(page, 'Подстроить ужин')).toBeHidden();
  // The change is still waiting to be sent; the screen alone would not show that.
  expect(await storedOutbox()).toContain('op_id');

  // Set before the connection returns, so that the first attempt to send is the one refused.
  service.fault(APPLY, { status: 409, code: 'stale_base_revision' });
  await app.goOnline();
  const alert = page.getByRole('dialog');
  await expect(alert).toContainText('План уже изменился');
  await button(page, 'Понятно').tap();
  // The refusal undoes the change on the screen, and the outbox is emptied too, or it would be
  // sent again.
  await expect(food(page, 'Рис отварной')).toContainText('80 г готового');
  await expect.poll(storedOutbox).toBeNull();
  // Gives a second alert or another attempt the time to turn up; the single request below rules
  // out the latter.
  await app.passTime(5000);
  await expect(alert).toBeHidden();
  expect(service.requests(APPLY)).toHaveLength(1);
});

test('the editor outlives a reload, though its address carries the whole day', async ({ app, page }) => {
  await app.open('/plan');
  await button(page, 'AI план').tap();
  await expect(button(page, 'Подтвердить')).toBeEnabled();
  // Counted only after the button is enabled, when the meal is there to be counted.
  const foods = await page.getByRole('listitem').count();

  await page.reload();
  // The same number of rows means that the meal came back whole, not just the screen.
  await expect(page.getByRole('listitem')).toHaveCount(foods);
  await expect(button(page, 'Подтвердить')).toBeEnabled();
});

test('with the keyboard up, a found food and the footer stay in sight at any text size', async ({
  app,
  page,
}) => {
  await app.open('/plan');
  await button(page, 'AI план').tap();
  await button(page, 'Добавить продукт').tap();
  // The typing below goes to whatever has the focus, not to a named field.
  await expect(page.getByPlaceholder('Найти продукт')).toBeFocused();
  await page.keyboard.type('мясо');
  const found = choice(page, /ккал/);
  await expect(found.first()).toBeVisible();
  await checkScreen(page);
  // Of the thirty and more that were found, only those near the view are drawn.
  expect(await found.count()).toBeLessThan(30);

  // Lowering the view stands in for the keyboard, which takes the lower part of the screen.
  await page.setViewportSize({ ...SMALL_VIEWPORT, height: HEIGHT_ABOVE_KEYBOARD });
  // 100 comes last, so that the rest of the test runs at the usual text size.
  for (const percent of [200, 100]) {
    await app.setTextSize(percent);
    // A food may be cut off a little, but the button below has to be seen whole.
    await expect(found.first()).toBeInViewport({ ratio: 0.8 });
    await expect(button(page, 'Добавить')).toBeInViewport({ ratio: 1 });
  }
  await choice(page, 'Вручную').tap();
  await page.getByPlaceholder('Название продукта').fill('Протеин ванильный');
  await checkScreen(page);
});

test('a food is typed in by hand without leaving the keyboard', async ({ app, page }) => {
  await page.setViewportSize(SMALL_VIEWPORT);
  await app.open('/plan');
  await button(page, 'AI план').tap();
  await button(page, 'Добавить продукт').tap();
  await choice(page, 'Вручную').tap();
  // The order counts: it is the order in which Enter has to lead through the fields.
  for (const [name, text] of Object.entries({
    Название: 'Пастила',
    Граммы: '50',
    Ккал: '320',
    'Б /': '1',
    'Ж /': '0',
    'У /': '80',
  })) {
    const field = page.getByRole('textbox', { name });
    // Checked before filling, because `fill` would focus the field itself and hide a broken step.
    await expect(field).toBeFocused();
    await field.fill(text);
    await page.keyboard.press('Enter');
  }
  // The figures typed are per 100 g, so 50 g make half: 320 kcal become 160, 1 g of protein 0.5
  // and 80 g of carbohydrates 40.
  await expect(food(page, 'Пастила')).toContainText('160 ккал · Б 0,5 · Ж 0 · У 40');
  await expect(button(page, 'Подтвердить')).toBeInViewport({ ratio: 1 });
});

test('the card that a first edit brings in leaves the edited row under the finger', async ({ app, page }) => {
  const row = page.getByRole('listitem').nth(2);
  // Rounded to whole pixels, so that a shift by a fraction does not count as a move.
  const place = async () => Math.round((await row.boundingBox())?.y ?? NaN);
  const card = page.getByText('Нужно пересчитать остаток дня');
  await app.open('/plan');
  await button(page, 'AI план').tap();
  // So tall that the meal alone gives the page nothing to scroll.
  await page.setViewportSize({ ...PHONE.viewport, height: 1100 });
  await expect(button(page, 'Добавить продукт')).toBeInViewport({ ratio: 1 });
  const before = await place();

  // A removed food keeps its row, now with a button to bring it back, so `row` still means the
  // same one.
  await row.getByRole('button', { name: /^Убрать/ }).tap();
  await expect(card).toBeVisible();
  expect(await place()).toBe(before);
  await row.getByRole('button', { name: /^Вернуть/ }).tap();
  await expect(card).toBeHidden();
  // The card's leaving must not move the row either.
  expect(await place()).toBe(before);
});

test('the answer to «Блюдо» opens in sight, though it stands at the end of the page', async ({
  app,
  page,
}) => {
  // On a small screen the end of the page lies out of sight, so the answer shows only if the page
  // scrolls to it.
  await page.setViewportSize(SMALL_VIEWPORT);
  await app.open('/plan');
  await button(page, 'AI план').tap();
  await button(page, 'Блюдо').tap();
  await expect(button(page, 'Добавьте рецепт')).toBeInViewport({ ratio: 1 });
});

test('an offer that names three meals fits at any text size', async ({ app, page, service }) => {
  // Replaces the member signed in before each test, since this offer is made to `family`.
  await app.signInAs('family');
  await offerPatches(service, { who: 'family', kind: 'stock', slots: ['lunch', 'snack', 'dinner'] });
  await app.open();
  await button(page, /СЕЙЧАС/).tap();
  // The button names all three meals, the long label that `checkScreen` then has to find fitting.
  await expect(button(page, 'Пересобрать для семьи: обед, полдник, ужин')).toBeEnabled();
  await checkScreen(page);
});
