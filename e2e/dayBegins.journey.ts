import type { Page } from '@playwright/test';
import { HOUR_MS } from '@/lib/clock';
import type { LocalDay } from '@/lib/localDay';
import { loggedItems } from '@service/world/foodLog';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';
import { pickFirstFood } from './support/pickFood';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const meal = (page: Page) => button(page, /СЕЙЧАС/);

test.describe('after the last evening of a week', () => {
  test.use({ now: '2026-03-15T21:00:00+03:00' });

  test('the new week begins without a connection, with its meals and its workout', async ({
    app,
    page,
    service,
  }) => {
    await service.control('POST /__control/plan/day', { email: 'solo', week_index: 2, day_index: 6 });
    await app.signInAs('solo');
    await app.open();
    await expect(meal(page)).toContainText('Ужин');
    const nextWeek = () => service.requests('GET /plan').filter(({ query }) => query.week_index === '3');
    await expect.poll(nextWeek).toHaveLength(1);
    // It is stored a moment after it has come.
    await page.waitForTimeout(1000);

    await app.close();
    await app.goOffline();
    await app.passTime(11 * HOUR_MS);
    await app.open();
    await expect(page.getByText(/^Day21 · 2026-03-16/)).toBeVisible();
    await expect(meal(page)).toContainText('Завтрак');
    await checkScreen(page, { inSight: [meal(page)] });
    await meal(page).tap();
    await expect(page).toHaveURL(/ymd=2026-03-16&meal_slot=breakfast/);
    await expect(page.getByRole('listitem').first()).toBeVisible();

    await app.open('/plan');
    await expect(button(page, /^Д21, 16\.03, сегодня/)).toHaveAttribute('aria-expanded', 'true');
    await checkScreen(page, { inSight: [page.getByRole('group', { name: /^Завтрак/ })] });
    await page.getByRole('radio', { name: 'Тренинг' }).tap();
    await button(page, 'Открыть тренировку').tap();
    // The first group is the warm-up.
    await page.getByRole('group').nth(1).getByRole('button').first().tap();
    await page.getByRole('textbox', { name: 'Подход 1, повторения' }).tap();
    await page.keyboard.type('8\n47,5\n8\n47,5\n7\n47,5\n');
    await expect(page.getByText('не отправлены', { exact: true })).toBeVisible();
    await app.goOnline();
    await button(page, 'Сохранить').tap();
    const sent = () => service.requests('POST /training/complete').map(({ body }) => body);
    await expect.poll(sent).toEqual([expect.objectContaining({ ymd: '2026-03-16', week_index: 3 })]);
  });
});

test.describe('at half past seven in Kamchatka, with the service in Moscow', () => {
  test.use({ now: '2026-03-12T07:30:00+12:00', timezoneId: 'Asia/Kamchatka' });

  test('what is eaten is logged for the new day, and the evening has not come', async ({
    app,
    page,
    service,
  }) => {
    const logged = (day: string) => loggedItems(service.member('solo'), day as LocalDay).length;
    const loggedYesterday = logged('2026-03-11');
    await app.signInAs('solo');
    await app.open();
    await expect(page.getByText(/^Day17 · 2026-03-12/)).toBeVisible();
    await expect(page.getByText('сегодня — после ужина')).toBeVisible();
    await meal(page).tap();
    await button(page, 'Подтвердить').tap();
    await expect(button(page, 'Готово')).toBeVisible();
    const breakfast = logged('2026-03-12');
    expect(breakfast).toBeGreaterThan(0);

    await page.getByRole('tab', { name: 'Сегодня' }).tap();
    await expect(page.getByText('съедено 1/4')).toBeVisible();
    await button(page, 'Собрать рацион вручную').tap();
    await page.getByRole('radio', { name: 'Обед' }).tap();
    await button(page, 'Добавить продукт').tap();
    await page.keyboard.type('банан');
    await pickFirstFood(page);
    await page.keyboard.type('1');
    await page.keyboard.press('Enter');
    await expect(page.getByRole('dialog')).toBeHidden();
    await button(page, 'Подтвердить').tap();
    await expect(button(page, 'Съедено')).toBeVisible();
    expect([logged('2026-03-11'), logged('2026-03-12')]).toEqual([loggedYesterday, breakfast + 1]);
  });
});
