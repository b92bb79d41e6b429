/*
 * Checks the Today screen while time, network and service change around it: a night passes, a
 * refresh is slow or fails, a family's menu comes late or broken. The tests set up held, failing
 * or altered answers before the step that requests them, then compare what the screen shows before
 * and after. Phone and service share one clock, so a date in an address or a storage key can be
 * foretold.
 */
import type { Page } from '@playwright/test';
import { HOUR_MS } from '@/lib/clock';
import { eatMeals } from '@testing/planOffers';
import { checkScreen } from './support/checks';
import { drag } from './support/drag';
import { expect, test } from './support/journey';

type Week = { family_id?: string; week_plan: { ymd: string }[] };

const meal = (page: Page) => page.getByRole('button', { name: /СЕЙЧАС|ПИТАНИЕ ГРУППЫ/ });
const drop = (page: Page) => page.getByRole('button', { name: /^Вода/ });
const spinner = (page: Page) => page.getByRole('progressbar', { name: 'Обновление' });
const addGlass = (page: Page) => page.getByRole('button', { name: '+250 мл воды' }).tap();
/**
 * The finger goes down 300 pixels in ten moves, touching at 60, 90, 120 and so on to 360.
 */
const pull = (page: Page) => drag(page, { fromY: 60, toY: 360 });

/** Where each part of the day begins. */
function places(page: Page) {
  const texts = ['Вечерняя карта', 'Собрать рацион вручную', 'Цели дня', 'Шаги', 'Тренировка'];
  // The heights count from the top of the viewport, so scrolling would show as a move too. A text
  // that is not visible yields undefined instead of a number.
  return Promise.all(
    texts.map(async (text) => (await page.getByText(text, { exact: true }).boundingBox())?.y),
  );
}

test.describe('after an evening with the app', () => {
  test.use({ now: '2026-03-11T21:00:00+03:00' });

  test('a morning without a network shows the new day, and keeps what is entered', async ({ app, page }) => {
    await app.signInAs('solo');
    await app.open();
    await expect(meal(page)).toContainText('Ужин');
    await expect(page.getByText('готова к заполнению')).toBeVisible();
    await addGlass(page);
    // Polled, because the tap may return before the amount is stored, and closing the app sooner
    // could lose it.
    await expect.poll(() => app.stored('velmo_water_ml_by_ymd:2026-03-11')).toBe('250');

    await app.close();
    await app.goOffline();
    // 21:00 and 11 hours make 08:00 on 12 March, hence breakfast below. The app is closed
    // meanwhile, so it meets the new date only as it starts.
    await app.passTime(11 * HOUR_MS);
    await app.open();
    await expect(page.getByText('Day17 · 2026-03-12 · Ходьба на сегодня')).toBeVisible();
    await expect(meal(page)).toContainText('Завтрак');
    await expect(drop(page)).toHaveAccessibleName(/^Вода: 0 из/);
    await expect(page.getByRole('alert')).toContainText('Проверь подключение');
    await checkScreen(page);

    await addGlass(page);
    await addGlass(page);
    await meal(page).tap();
    await expect(page).toHaveURL(/\/plan\/auto-plan\?ymd=2026-03-12&meal_slot=breakfast&.*items_snapshot=/);

    await app.goOnline();
    await app.open();
    // Two glasses of 250 ml were added offline on the 12th. The 11th keeps its own 250, because
    // each day has its own key.
    await expect(drop(page)).toHaveAccessibleName(/^Вода: 500 из/);
    expect(await app.stored('velmo_water_ml_by_ymd:2026-03-11')).toBe('250');
  });

  test('left open overnight, Today turns to the new day when the member comes back', async ({
    app,
    page,
  }) => {
    await app.signInAs('solo');
    await app.open();
    await expect(meal(page)).toContainText('Ужин');
    await addGlass(page);

    await app.toBackground();
    // Unlike in the test above, the page is not loaded again, so the running app itself has to
    // notice the date.
    await app.passTime(11 * HOUR_MS);
    await app.toForeground();
    await expect(page.getByText(/^Day17 · 2026-03-12/)).toBeVisible();
    await expect(drop(page)).toHaveAccessibleName(/^Вода: 0 из/);
  });
});

test('a pull keeps the day in place until a slow service has answered; after one that fails the next helps', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await eatMeals(service, ['breakfast']);
  await app.open();
  await expect(page.getByText('съедено 1/4')).toBeVisible();
  await expect(meal(page)).toContainText('Завтрак');
  await checkScreen(page, {
    inSight: [meal(page), page.getByRole('button', { name: /Калории$/ }), drop(page)],
  });
  const before = await places(page);

  await eatMeals(service, ['lunch']);
  await service.control('POST /__control/evening', { email: 'solo', steps: 4200 });
  const lastAnswer = service.hold('GET /day-reviews/today');
  // Listening starts before the pull, as an answer that came sooner would be missed.
  const logAnswered = page.waitForEvent('requestfinished', (request) =>
    request.url().includes('/nutrition/log/day'),
  );
  const earlier = service.requests().length;
  await pull(page);
  await Promise.all([lastAnswer.arrived, logAnswered]);
  await expect(spinner(page)).toBeVisible();
  // The food log has been answered by now and the day review has not. The screen must still show
  // the old day whole, not a mixture of both.
  expect(await places(page)).toEqual(before);
  await expect(meal(page)).toContainText('Завтрак');
  await expect(page.getByText('съедено 1/4')).toBeVisible();

  lastAnswer.release();
  await expect(spinner(page)).toBeHidden();
  for (const text of ['съедено 2/4', '4200 / 7 000', 'сохранена сегодня'])
    await expect(page.getByText(text)).toBeVisible();
  expect(await places(page)).toEqual(before);
  const reads = service
    .requests()
    .slice(earlier)
    .filter(({ method }) => method === 'GET')
    .map(({ path }) => path);
  // Sorting makes the order of the requests irrelevant, but a path read twice would stand here
  // twice and fail the test.
  expect(reads.filter((path) => !/^\/(app|auth|membership|profile)\b/.test(path)).sort()).toEqual([
    '/day-reviews/today',
    '/family/me',
    '/nutrition/log/day',
    '/plan',
    '/progress/usr_solo/checkins',
    '/strength/goal/me',
  ]);

  // The body runs to more than 2,600 characters, a hard case for checkScreen should it reach the
  // screen. The browser's own log line about the 500 does not count as a console error.
  service.fault('GET /plan', { status: 500, body: `<html>${'Server error '.repeat(200)}</html>` });
  await pull(page);
  await expect(page.getByRole('alert')).toContainText('Не удалось');
  await expect(page.getByText('съедено 2/4')).toBeInViewport();
  await checkScreen(page);

  await pull(page);
  await expect(page.getByRole('alert')).toBeHidden();
});

for (const percent of [100, 130, 200]) {
  test(`nothing moves when the family's menu arrives, at ${percent} % text`, async ({
    app,
    page,
    service,
  }) => {
    await app.signInAs('family');
    // Set before the app opens, so that the first drawing already has this size and the change of
    // size is not taken for a move.
    await app.setTextSize(percent);
    const family = service.hold('GET /family/me');
    await app.open();
    await expect(meal(page)).toContainText('Обновляю семейный рацион…');
    const before = await places(page);

    family.release();
    await expect(meal(page)).toContainText('Завтрак');
    expect(await places(page)).toEqual(before);
    if (percent === 100) await checkScreen(page);
  });
}

test('a broken family week shows no menu, and the ration can still be put together by hand', async ({
  app,
  page,
  service,
}) => {
  // Changes the answer in place: days 9, 10, 11 become 9, 9, 11. Answers without a family_id or
  // with fewer than two days stay as they are.
  const repeatFirstDate = ({ family_id, week_plan: [first, second] }: Week) => {
    if (family_id && first && second) second.ymd = first.ymd;
  };
  service.tamper('GET /v2/plan/snapshot', repeatFirstDate, { times: 9 });
  service.tamper('GET /family/nutrition/week-plan', repeatFirstDate, { times: 9 });
  await app.signInAs('family');
  await app.open();

  await expect(meal(page)).toContainText('Семейный рацион для текущей недели ещё не готов.');
  await checkScreen(page);
  await expect(meal(page)).toBeDisabled();
  // Without force, Playwright would wait for the button to become enabled until the test timed
  // out. The tap must lead nowhere, as the next step needs the same screen.
  await meal(page).tap({ force: true });
  await page.getByRole('button', { name: 'Собрать рацион вручную' }).tap();
  await expect(page).toHaveURL(/\/plan\/ration-builder\?ymd=2026-03-11&open_slot=breakfast/);
});
