/*
 * Checks which view a member gets, the trainer's or their own, as coaching ends, as the member
 * switches, and as the connection comes and goes. The ward journeys move between the tabs and
 * compare them with the headings in one shared map. Restarts, background spells and offline
 * periods fall between the steps, so a choice has to outlive the running app. The last journey has
 * no trainer at all and must see no trace of these checks.
 */
import type { Page } from '@playwright/test';
import { HOUR_MS, MINUTE_MS } from '@/lib/clock';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

/**
 * Exactness applies to string names only; Playwright ignores it when the name is a pattern.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const choice = (page: Page, name: string) => page.getByRole('radio', { name, exact: true });
const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).tap();
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });

const endNotice = (page: Page) =>
  page.getByRole('status').filter({ hasText: 'Сопровождение сейчас не действует' });

/**
 * Keyed by tab label, so the first journey can walk through the entries, opening each tab and
 * checking its content, while the others pick out one tab.
 */
const coached = {
  Сегодня: (page: Page) => heading(page, 'Питание сегодня'),
  План: (page: Page) => heading(page, 'Режим тренера'),
  Прогресс: (page: Page) => heading(page, 'Наблюдение тренера'),
};

test('whose coaching has ended is told so on each tab, and goes on with a plan of their own', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('ward');
  await app.open('/');
  for (const [tab, content] of Object.entries(coached)) {
    await openTab(page, tab);
    await expect(content(page)).toBeVisible();
  }

  // Coaching ends while the app is in the background, so the notice can only come from what the
  // app does on its return.
  await app.toBackground();
  await service.control('POST /__control/coaching/end', { ward: 'ward' });
  await app.toForeground();
  await expect(endNotice(page)).toBeVisible();
  await button(page, 'Продолжить самостоятельно').tap();
  await expect(endNotice(page)).toBeHidden();
  // Dismissing the notice on one tab does not settle it for the others: it is expected again here,
  // and Today asks once more further down.
  await openTab(page, 'План');
  await expect(endNotice(page)).toBeVisible();
  await checkScreen(page, { inSight: [button(page, 'Открыть самостоятельный план')] });
  await button(page, 'Открыть самостоятельный план').tap();
  await expect(button(page, 'AI план')).toBeVisible();
  await openTab(page, 'Сегодня');
  await expect(button(page, 'Продолжить самостоятельно')).toBeVisible();
  await button(page, 'Продолжить самостоятельно').tap();
  await expect(button(page, /^сейчас/i)).toBeVisible();
  await expect(choice(page, 'С тренером')).toBeHidden();

  await app.open('/coached-ration');
  await expect(page.getByText(/Личное питание сохранено\./)).toBeVisible();
});

test('a coached member who chooses their own view has it on every tab, and after a restart', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('ward');
  await app.open('/');
  await expect(coached.Сегодня(page)).toBeVisible();
  await checkScreen(page, { inSight: [button(page, 'Добавить еду · мой рацион')] });
  // Water added in the trainer's view has to appear in the member's own as well, as 250, which
  // shows that both count the same drink.
  await button(page, '+250 мл').tap();
  await choice(page, 'Самостоятельно').tap();
  await expect(button(page, /^сейчас/i)).toBeVisible();
  await expect(button(page, /^Вода: 250 из/)).toBeVisible();

  const DAY = 'GET /coaching/workspace/detail';
  // The baseline for the trainer's day. The number must be unchanged after the member's own view
  // has been used on other tabs, closed and reopened.
  const asked = service.requests(DAY).length;
  await openTab(page, 'План');
  await choice(page, 'Тренинг').tap();
  await expect(button(page, /Силовая Спина и плечи/)).toBeVisible();
  await openTab(page, 'Прогресс');
  await expect(coached.Прогресс(page)).toBeHidden();

  await app.close();
  // Offline before reopening, so the remembered choice must come from the device.
  await app.goOffline();
  await app.open('/plan');
  await expect(button(page, 'Закупка')).toBeVisible();
  await expect(choice(page, 'Самостоятельно')).toBeChecked();
  expect(service.requests(DAY)).toHaveLength(asked);

  // Going back to the trainer's view without a connection leads to a retry button, and the view
  // itself appears only after a retry online.
  await choice(page, 'С тренером').tap();
  await expect(button(page, 'Повторить проверку')).toBeVisible();
  await app.goOnline();
  await button(page, 'Повторить проверку').tap();
  await expect(coached.План(page)).toBeVisible();
  // With the trainer's view active, the member's own shopping week stays closed even when opened
  // by address, and offers the way back instead.
  await app.open('/plan/shopping-week');
  await expect(button(page, 'К режиму тренера')).toBeVisible();
  await expect(page.getByText('Недельная закупка')).toHaveCount(0);
  // Android's back button.
  await page.keyboard.press('Escape');
  await expect(page).toHaveURL(/\/plan$/);
  await expect(coached.План(page)).toBeVisible();
});

test('a member without a trainer notices nothing, with a connection or without', async ({ app, page }) => {
  await app.signInAs('solo');
  await app.open('/plan/shopping-week');
  await expect(page.getByTestId('shopping-row').first()).toBeVisible();
  // Waits until the shopping list index is stored on the device. Closing sooner could leave
  // nothing to show once offline.
  await expect.poll(() => app.stored('dorvak:shopping-list-store:index:v1')).toBeTruthy();
  await app.open('/');
  await expect(button(page, /^сейчас/i)).toBeVisible();

  await app.close();
  await app.goOffline();
  await app.passTime(10 * HOUR_MS);
  await app.open('/');
  await button(page, /^Вода: 0 из/).tap();
  await expect(button(page, /^Вода: 250 из/)).toBeVisible();
  await openTab(page, 'План');
  await choice(page, 'Тренинг').tap();
  await expect(choice(page, 'Тренинг')).toBeChecked();

  // By key: the plan may still be scrolling to the window just chosen, away from under a finger.
  await button(page, 'Закупка').press('Enter');
  const title = heading(page, 'Недельная закупка');
  const ticks = page.getByRole('checkbox');
  // Runs the same check twice, first still offline and then after reconnecting. The functions are
  // called without their object, so they must not depend on this.
  for (const reconnect of [app.goOffline, app.goOnline]) {
    await reconnect();
    const place = await title.boundingBox();
    // Twenty single minutes instead of one jump, giving repeated background work a chance to run
    // at each step.
    for (let minute = 0; minute < 20; minute += 1) await app.passTime(MINUTE_MS);
    await expect(page.getByText(/проверк|проверяем/i)).toHaveCount(0);
    // An equal box means that nothing was inserted above the title or pushed it aside, even
    // briefly enough to leave no text behind but a shifted layout.
    expect(await title.boundingBox()).toEqual(place);
    // The name is read before the tap because the locator is resolved anew each time: once the
    // ticked row has gone, first() would point to the next one.
    const name = (await ticks.first().getAttribute('aria-label')) ?? '';
    await ticks.first().tap();
    await expect(page.getByRole('checkbox', { name, exact: true })).toBeHidden();
  }
});
