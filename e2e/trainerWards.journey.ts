import type { Page } from '@playwright/test';
import { DAY_MS } from '@/lib/clock';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });
const ward = (page: Page, name: string) => button(page, `Открыть профиль: ${name}`);
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });

test('a trainer finds who skipped their workout, opens their day and comes back to the same place', async ({
  app,
  page,
}) => {
  await app.signInAs('trainer');
  await app.open('/');
  await button(page, 'Меню').tap();
  await page.getByRole('dialog', { name: 'Меню' }).getByText('Тренерская', { exact: true }).tap();

  const skipped = ward(page, 'Игорь Чернов');
  await skipped.scrollIntoViewIfNeeded();
  await expect(skipped).toContainText('Пропустил');
  await checkScreen(page);
  await skipped.scrollIntoViewIfNeeded();
  const place = await skipped.boundingBox();
  await skipped.tap();
  await expect(heading(page, 'Режим подопечного')).toBeVisible();
  await tab(page, 'Тренировки').tap();
  await expect(button(page, 'Изменить тренировку или дату')).toBeVisible();
  await checkScreen(page, { inSight: [button(page, /Игорь Чернов/), tab(page, 'Питание')] });
  await page.keyboard.press('Escape');
  await expect(skipped).toBeInViewport();
  expect(await skipped.boundingBox()).toEqual(place);
});

test('a day that was planned the evening before has room for the trainer’s word in the morning', async ({
  app,
  page,
}) => {
  await app.signInAs('trainer');
  await app.open('/more/coaching');
  await ward(page, 'Марина').tap();
  await button(page, 'Выбрать дату тренировки').tap();
  await page.getByRole('dialog').getByText('12', { exact: true }).tap();
  const feedback = page.getByText('Обратная связь за 12.03.2026');
  await expect(page.getByText('Питание · 12.03.2026')).toBeVisible();
  await expect(feedback).toBeHidden();

  await app.toBackground();
  await app.passTime(DAY_MS);
  await app.toForeground();
  await expect(feedback).toBeVisible();
});

test('a ward who takes their training back closes the trainer’s editor, and the draft stays on the phone', async ({
  app,
  page,
  service,
}) => {
  const WARD = 'Ника, колено!';
  const bookable = page.getByRole('radio', { name: WARD, exact: true });
  await app.signInAs('trainer');
  await app.open('/more/coaching');
  await button(page, /Раскрыть день/).tap();
  await button(page, '＋ Записать').tap();
  await expect(bookable).toBeVisible();
  await page.keyboard.press('Escape');

  await ward(page, 'Вероника Лапина').tap();
  await tab(page, 'Тренировки').tap();
  await button(page, '＋ Добавить тренировку').tap();
  const title = page.getByRole('textbox', { name: 'Название тренировки' });
  await title.fill('Жим и тяга');
  await expect(page.getByText('Черновик сохраняется на этом устройстве.')).toBeVisible();

  await app.toBackground();
  await service.control('POST /__control/coaching/consent', { ward: 'ward3', scopes: ['food.read'] });
  await app.toForeground();
  await expect(title).toBeHidden();
  await expect(page.getByText('Доступ к тренировкам недоступен.')).toBeVisible();
  await button(page, '＋ Добавить тренировку').tap();
  await expect(page.getByText(/^Профиль недоступен/)).toBeVisible();
  await expect(title).toBeHidden();

  await page.keyboard.press('Escape');
  await button(page, '＋ Записать').tap();
  await expect(page.getByRole('radio', { name: 'Марина, вечер', exact: true })).toBeVisible();
  await expect(bookable).toBeHidden();
  expect(await app.stored('coaching.draft.v1.usr_trainer.usr_ward3.2026-03-11.0')).toContain('Жим и тяга');
});

test('a coached member takes their training back, and the trainer no longer sees it', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('ward');
  await app.open('/more/coaching');
  await button(page, /^Доступ тренеру/).tap();
  await page.getByRole('checkbox', { name: 'Тренировки', exact: true }).tap();
  await checkScreen(page);
  await button(page, 'Сохранить разрешения').tap();
  await expect(page.getByText('Разрешения сохранены.')).toBeVisible();
  await expect(button(page, /Тренировки —/)).toBeVisible();
  const { status } = await service.call(
    'trainer',
    'GET /coaching/workouts?day=2026-03-11&ward_id=usr_ward' as 'GET /coaching',
  );
  expect(status).toBe(403);
});
