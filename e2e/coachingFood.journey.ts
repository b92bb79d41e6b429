/*
 * Follows food and targets between a trainer, the members coached and the service. The early
 * journeys lose the answer or the request of a diary command and count the attempts, to show that
 * a change is sent again unchanged, applied once, and only for its owner. The later ones cover an
 * unfinished search, targets that start at midnight and food confirmed in the regime. Changes are
 * made through the screens, while the fault and the clock are set from outside.
 */
import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const COMMAND = 'POST /nutrition/personal/command';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const rows = (page: Page) => page.getByRole('listitem');

/**
 * Takes the first food found and its first unit, so the query decides what is added. The bare
 * keyboard input relies on focus landing in the search field and later in the amount.
 */
async function addFood(page: Page, query: string, amount: string) {
  const found = page.getByLabel('Найденные продукты');
  await button(page, 'Добавить продукт').tap();
  await expect(page.getByPlaceholder('Найти продукт')).toBeFocused();
  await page.keyboard.type(query);
  await found.getByRole('button').first().tap();
  await found.getByRole('radio').first().tap();
  await page.keyboard.type(amount);
  await page.keyboard.press('Enter');
}

test('a change of the coached diary whose answer was lost is confirmed after a restart, and counts once', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('ward');
  await app.open('/coached-ration');
  await page.getByRole('radio', { name: 'Обед' }).tap();
  await addFood(page, 'рис', '100');
  // A list given to toHaveText must match the number of rows as well, so this also proves that
  // there is just one.
  await expect(rows(page)).toHaveText([/100 г/]);
  await checkScreen(page, { inSight: [button(page, 'Добавить продукт')] });

  // Set after the rice has been saved, so it hits the next command, the increase by 10 g, whose
  // outcome the app then cannot know.
  service.fault(COMMAND, { lose: 'answer' });
  await button(page, /^Больше: /).tap();
  await expect(rows(page)).toHaveText([/100 г/]);
  // Another change is refused while that outcome is open. The attempts stay at two: the rice and
  // the unanswered increase.
  await addFood(page, 'банан', '1');
  await expect(page.getByText('Сначала обновите экран для проверки предыдущего сохранения.')).toBeVisible();
  expect(service.attempts(COMMAND)).toHaveLength(2);

  await app.close();
  await app.open('/coached-ration');
  await page.getByRole('radio', { name: 'Обед' }).tap();
  // 100 g and one increase make 110 g. Had the repeated command been applied twice, the row would
  // read 120 g.
  await expect(rows(page)).toHaveText([/110 г/]);
  // Skips the first attempt, the rice, and compares the other two. The repeat must have the same
  // body as the unanswered command, not one built anew.
  const [, lost, confirmed] = service.attempts(COMMAND).map(({ body }) => body);
  expect(confirmed).toEqual(lost);
  await addFood(page, 'банан', '1');
  await expect(rows(page)).toHaveText([/110 г/, /1 шт/]);
});

test("what one member's diary still has to confirm never goes out as another's", async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('ward');
  await app.open('/coached-ration');
  await addFood(page, 'рис', '100');
  await expect(rows(page)).toHaveText([/100 г/]);
  // This time the request itself is lost, so the increase still has to be sent when its owner
  // comes back.
  service.fault(COMMAND, { lose: 'request' });
  await button(page, /^Больше: /).tap();
  await expect(rows(page)).toHaveText([/100 г/]);

  await app.signInAs('ward2');
  await app.open('/coached-ration');
  await expect(page.getByText(/^Есть незавершённое сохранение другого аккаунта\./)).toBeVisible();
  // Still two attempts after the other member opened the diary: the pending change was neither
  // sent for them nor dropped, as the 110 g after the owner's return shows.
  expect(service.attempts(COMMAND)).toHaveLength(2);

  await app.signInAs('ward');
  await app.open('/coached-ration');
  await expect(rows(page)).toHaveText([/110 г/]);
});

test('food that is being added makes way for another screen, and is still there afterwards', async ({
  app,
  page,
}) => {
  await app.signInAs('ward');
  await app.open();
  await button(page, 'Добавить еду · мой рацион').tap();
  await button(page, 'Добавить продукт').tap();
  const query = page.getByPlaceholder('Найти продукт');
  await query.fill('рис');
  // As a notification would: the sheet itself hears nothing of it.
  await page.evaluate(() => history.back());
  await expect(page.getByRole('heading', { name: 'Тренировки тренера' })).toBeVisible();
  await expect(query).toBeHidden();
  await page.evaluate(() => history.forward());
  // The typed query is still there after going back and forward, so the sheet was put aside and
  // not reset.
  await expect(query).toHaveValue('рис');
});

test("a trainer's targets from tomorrow hold from midnight, on a screen that was left open", async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('trainer');
  await app.open('/more/coaching');
  await button(page, 'Открыть профиль: Марина').tap();
  await button(page, 'Настроить КБЖУ').tap();
  // Several buttons carry this name; the last one is used for the start date.
  await button(page, 'Выбрать дату тренировки').last().tap();
  await page.getByRole('radio', { name: '12.03.2026' }).tap();
  await expect(page.getByText('12.03.2026', { exact: true })).toBeVisible();
  await page.getByLabel('Ккал', { exact: true }).fill('2000');
  await page.getByLabel('Белки, г').fill('150');
  await page.getByLabel('Жиры, г').fill('60');
  await page.getByLabel('Углеводы, г').fill('220');
  await button(page, 'Сохранить цели').tap();
  await expect(page.getByText('Цели сохранены.')).toBeVisible();

  await app.signInAs('ward');
  await app.open();
  await expect(page.getByText('Цели тренера действуют с 05.03.2026.')).toBeVisible();
  // Fifteen hours carry the clock past midnight into 12 March. The screen is not reopened, so it
  // has to notice the new day by itself.
  await app.passTime(15 * 60 * 60 * 1000);
  await expect(page.getByText('Цели тренера действуют с 12.03.2026.')).toBeVisible();

  await button(page, 'Добавить еду · мой рацион').tap();
  await expect(page.getByText('2000 ккал', { exact: true })).toBeVisible();
  // Another full day leads to 13 March, and the ration screen, also left open, must change its
  // date.
  await app.passTime(24 * 60 * 60 * 1000);
  await expect(page.getByText('2026-03-13 · сборка еды вручную')).toBeVisible();
});

test('food that is marked as eaten in the regime counts on Today too', async ({ app, page }) => {
  await app.signInAs('solo');
  await app.open('/more/my-regime');
  await page.getByLabel('Найти еду').fill('банан');
  await button(page, /^Банан/)
    .first()
    .tap();
  await expect(page.getByLabel('Количество, г')).toBeFocused();
  await page.keyboard.type('150');
  await page.keyboard.press('Enter');
  await button(page, 'Съел — подтвердить приём пищи').tap();
  await expect(page.getByText('Съедено', { exact: true })).toBeVisible();
  await checkScreen(page);
  await page.getByRole('tab', { name: 'Сегодня' }).tap();
  // The 150 g confirmed in the regime appear as 138 kcal, which is 92 per 100 g. The tab is
  // reached by a tap, without reopening the app, so Today has to pick up the change while running.
  await expect(button(page, /Открыть разбор: Калории/)).toContainText('138');
});
