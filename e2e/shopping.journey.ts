import type { Page } from '@playwright/test';
import { DAY_MS, MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { readRecord } from '@/lib/read';
import { emailOf } from '@service/world/accounts';
import type { TestService } from '@testing/startService';
import type { App } from './support/app';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const MARK = 'PUT /nutrition/shopping-list/week/item';
const REPLACE = 'POST /family/nutrition/replace-base-food/batch';
const FAMILY_LIST = 'GET /family/nutrition/shopping-list/week';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const choice = (page: Page, name: string | RegExp) => page.getByRole('radio', { name, exact: true });
const box = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true });
const rows = (page: Page) => page.getByTestId('shopping-row');
const progress = (page: Page) => page.getByRole('progressbar', { name: /^Куплено/ });
const sentIds = (service: TestService) =>
  service.requests(MARK).map(({ body }) => readRecord(body).request_id);

async function openShopping(page: Page, app: App) {
  await app.open('/plan');
  await expect(button(page, 'AI план')).toBeVisible();
  await button(page, 'Закупка').tap();
  await expect(rows(page).first()).toBeVisible();
}

/** Gives the product's name. */
async function tickFirst(page: Page) {
  const name = (await page.getByRole('checkbox').first().getAttribute('aria-label')) ?? '';
  await box(page, name).tap();
  await expect(box(page, name)).toBeHidden();
  return name;
}

for (const who of ['solo', 'family']) {
  test(`${who} sees a product at once on a small phone, also without a connection`, async ({ app, page }) => {
    await app.signInAs(who);
    await openShopping(page, app);
    await checkScreen(page, { inSight: [rows(page).nth(1)] });
    await app.goOffline();
    await openShopping(page, app);
    await expect(page.getByText('Не удалось обновить данные')).toBeVisible();
    await checkScreen(page, { inSight: [rows(page).first()] });
  });
}

test('a double tap on a check box buys one product, and no tick moves the rows below it', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await openShopping(page, app);
  const [first, second] = [rows(page).first(), rows(page).nth(1)];
  const name = (await first.getByRole('checkbox').getAttribute('aria-label')) ?? '';
  const place = await second.boundingBox();
  const { x, y } = (await box(page, name).boundingBox()) ?? { x: 0, y: 0 };
  // Both taps fall within the second for which the row stays, however slow the machine is.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 5 * SECOND_MS);
  await page.touchscreen.tap(x + 5, y + 5);
  await expect(box(page, name)).toBeChecked();
  await expect(box(page, name)).toBeEnabled();
  await page.touchscreen.tap(x + 5, y + 5);
  expect(await second.boundingBox()).toEqual(place);
  await page.clock.resume();
  await expect(box(page, name)).toBeHidden();
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect.poll(() => sentIds(service)).toHaveLength(1);
  await expect(progress(page)).toHaveAccessibleName(/^Куплено: 1 из/);

  await choice(page, 'Все').tap();
  for (const [at, percent] of [
    [1, 100],
    [2, 200],
  ] as const) {
    await app.setTextSize(percent);
    const row = rows(page).nth(at);
    await row.getByRole('checkbox').tap({ trial: true });
    const height = (await row.boundingBox())?.height;
    await row.getByRole('checkbox').tap();
    await expect(row).toContainText(/осталось \d/);
    expect((await row.boundingBox())?.height).toBe(height);
  }
});

test('with nothing loaded, what is left to buy is unknown and not zero, till it is asked for again', async ({
  app,
  page,
}) => {
  await app.signInAs('solo');
  await app.goOffline();
  await app.open('/plan/shopping-week');
  await expect(page.getByText('Закупка не загрузилась')).toBeVisible();
  await expect(page.getByText('Осталось купить').locator('..')).toHaveText(/—$/);
  await checkScreen(page);
  await app.goOnline();
  await button(page, 'Обновить').tap();
  await expect(rows(page).first()).toBeVisible();
});

test('ticks made without a connection survive a restart and arrive once', async ({ app, page, service }) => {
  await app.signInAs('solo');
  await openShopping(page, app);
  await app.goOffline();
  const names = [await tickFirst(page), await tickFirst(page)];
  await expect(page.getByText(/^Нет ответа от сервера · повторю автоматически/)).toBeVisible();

  await openShopping(page, app);
  await expect(page.getByText('Не удалось обновить данные')).toBeVisible();
  await expect(progress(page)).toHaveAccessibleName(/^Куплено: 2 из/);
  await choice(page, 'Все').tap();
  for (const name of names) await expect(box(page, name)).toBeChecked();
  await expect(page.getByText('осталось —')).toBeHidden();
  await checkScreen(page);

  service.fault(MARK, { lose: 'answer' });
  // Time must not jump while the list is on its way, or that request would miss its deadline.
  const refreshed = page.waitForEvent(
    'requestfinished',
    (request) => request.method() === 'GET' && request.url().includes('/shopping-list/week'),
  );
  await app.goOnline();
  await button(page, 'Обновить').tap();
  await refreshed;
  await expect(async () => {
    await app.passTime(MINUTE_MS);
    // Three at least: a slow machine's answer may come too late for the jump in time, and is asked for again.
    expect(sentIds(service).length).toBeGreaterThanOrEqual(3);
  }).toPass();
  await expect(page.getByText(/^(Нет ответа от сервера|Отправляю изменение)/)).toBeHidden();
  const applications = await service.control('GET /__control/applications');
  expect([...new Set(sentIds(service))].map((id) => applications[String(id)])).toEqual([1, 1]);

  await expect(page.getByText('Не удалось обновить данные')).toBeHidden();
  for (const name of names)
    await expect(rows(page).filter({ has: box(page, name) })).toContainText(/осталось \d/);
  await expect(progress(page)).toHaveAccessibleName(/^Куплено: 2 из/);
});

test('a list left open follows the end of the week', async ({ app, page, service }) => {
  await app.signInAs('solo');
  await openShopping(page, app);
  await app.toBackground();
  await app.passTime(5 * DAY_MS);
  await app.toForeground();
  await expect(page.getByText('16.03 — 22.03', { exact: true })).toBeVisible();
  await button(page, 'Распределить по порциям').tap();
  await expect
    .poll(() => service.requests('POST /nutrition/food-inventory/week/preview'))
    .toMatchObject([{ body: { week_index: 3 } }]);
});

test('a tick that needs a new sign-in waits for it, and then goes out under the same id', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await openShopping(page, app);
  service.refuseTokens('solo', 'reauthentication_required');
  const name = await tickFirst(page);
  await expect(page.getByText('Изменение ждёт авторизации').first()).toBeVisible();
  await expect(page.getByText(/после повторного входа · 1$/)).toBeVisible();
  await app.passTime(10 * MINUTE_MS);
  await checkScreen(page);
  const [parkedId, ...repeats] = sentIds(service);
  expect(repeats).toEqual([]);

  await app.open('/auth/email');
  await page.getByRole('textbox', { name: 'Email' }).fill(emailOf('solo'));
  await button(page, 'Получить код').tap();
  await page.getByRole('dialog').getByRole('button').tap();
  await page.getByRole('textbox', { name: 'Код из письма' }).fill(service.code('solo'));
  await button(page, 'Войти').tap();
  await page.getByRole('dialog').getByRole('button').tap();

  await page.getByRole('tab', { name: 'План' }).tap();
  await button(page, 'Закупка').tap();
  await choice(page, 'Все').tap();
  await expect(box(page, name)).toBeChecked();
  await expect(page.getByText('Изменение ждёт авторизации')).toBeHidden();
  await expect.poll(() => service.control('GET /__control/applications')).toEqual({ [String(parkedId)]: 1 });
});

test('a refused tick goes back, and can be sent again or given up', async ({ app, page, service }) => {
  await app.signInAs('solo');
  await openShopping(page, app);
  const problem = page.getByText('Есть несохранённые изменения').first();
  await choice(page, 'Все').tap();
  const tick = page.getByRole('checkbox').first();
  const other = page.getByRole('checkbox').nth(1);

  service.fault(MARK, { status: 422 });
  await tick.tap();
  await expect(problem).toBeVisible();
  await checkScreen(page, { inSight: [tick, button(page, 'Повторить')] });
  await expect(tick).not.toBeChecked();
  await expect(page.getByText('Не удалось обновить данные')).toBeHidden();
  await button(page, 'Повторить').tap();
  await expect(tick).toBeChecked();
  await expect.poll(() => sentIds(service)).toHaveLength(2);

  service.fault(MARK, { status: 422 });
  await other.tap();
  await button(page, 'Отменить').tap();
  await expect(problem).toBeHidden();
  await expect(other).not.toBeChecked();
  await expect(progress(page)).toHaveAccessibleName(/^Куплено: 1 из/);
});

test("a replacement in the family's list shows at once, then as accepted, then plainly", async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('family');
  await openShopping(page, app);
  await expect(choice(page, 'Группа')).toBeChecked();
  await page.getByPlaceholder('Поиск продукта').fill('хлопья');
  await button(page, 'Действия: Овсяные хлопья').tap();
  await button(page, /^Заменить продукт/).tap();
  await page
    .getByRole('dialog')
    .getByRole('radio', { name: /^Гречневые хлопья/ })
    .tap();

  const write = service.hold(REPLACE, 'request');
  service.fault(FAMILY_LIST, { status: 409, code: 'family_snapshot_not_ready', times: 2 });
  const thirdRead = service.hold(FAMILY_LIST);
  await button(page, 'Заменить').tap();
  await expect(page.getByRole('dialog')).toBeHidden();
  const buckwheat = rows(page).filter({ hasText: 'Гречневые хлопья' });
  const waiting = buckwheat.filter({ hasText: 'Рассчитываю…' });
  await expect(waiting).toContainText('сохраняется…');
  await expect(waiting.getByRole('checkbox')).toBeDisabled();
  await expect(waiting.getByRole('button')).toBeDisabled();
  await expect(button(page, 'Добавить')).toBeDisabled();

  write.release();
  await expect(buckwheat.first()).toContainText('Обновляется…');
  await expect(buckwheat.first()).toContainText('сохранено · обновляю количество');
  await thirdRead.arrived;
  await expect(buckwheat.first()).toContainText('Обновляется…');

  thirdRead.release();
  await expect(buckwheat).toHaveText(/\d к?г/);
  await expect(buckwheat).not.toContainText(/обновля/i);
  await expect(buckwheat.getByRole('checkbox')).toBeEnabled();
  await expect(button(page, 'Добавить')).toBeEnabled();
  await expect(box(page, 'Овсяные хлопья')).toBeHidden();
  expect(service.requests(REPLACE)).toHaveLength(1);
  await checkScreen(page);
});

test("a member who is not the head can look at the family's list, but not change it", async ({
  app,
  page,
}) => {
  await app.signInAs('family2');
  await openShopping(page, app);
  await button(page, /^В списке только вес/).tap();
  await expect(page.getByText(/^Когда группа включена/)).toBeVisible();
  await checkScreen(page);

  await choice(page, 'Группа').tap();
  await expect(rows(page).first().getByRole('button')).toBeDisabled();
  await expect(button(page, 'Добавить')).toBeHidden();
  await choice(page, 'Мой рацион').tap();
  await expect(button(page, /^В списке только вес/)).toHaveAttribute('aria-expanded', 'false');
});
