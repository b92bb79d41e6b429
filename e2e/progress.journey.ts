import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const PHOTO = join(__dirname, '../assets/brand/icon.png');

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const save = (page: Page) => button(page, 'Сохранить недельное обновление');

test.beforeEach(async ({ app, page, service }) => {
  // The last day of the fourth week.
  await service.control('POST /__control/progress/weeks', {
    email: 'solo@velmolab.example',
    bodies: [{ weight_kg: 82 }, { weight_kg: 81 }, { weight_kg: 80.5 }, { weight_kg: 80 }],
    day_index: 6,
  });
  await app.signInAs('solo');
});

test('a week ends with its report: measured, photographed, and with the days to train on next week', async ({
  app,
  page,
  service,
}) => {
  await app.store('dorvak.progress_intro_seen.v1', '');
  await app.open('/plan');
  await expect(button(page, /^Д27,/)).toBeVisible();
  await page.getByRole('tab', { name: 'Прогресс' }).tap();
  await checkScreen(page, { inSight: [button(page, 'Продолжить')] });
  await button(page, 'Продолжить').tap();
  await expect(page.getByText('80.0 кг')).toBeVisible();
  await checkScreen(page, { inSight: [button(page, /^Фото и замеры ·/)], mayBeShortened: /./ });
  await button(page, 'Фото и замеры · доступно').tap();

  await button(page, /^Тренировочные дни/).tap();
  await page.getByRole('checkbox', { name: 'день 34' }).tap();
  await expect(page.getByText('Неделя 4 · выбрано 4/7')).toBeVisible();
  await checkScreen(page, { inSight: [page.getByRole('checkbox').first(), save(page)] });
  await button(page, /^Тренировочные дни/).tap();

  await button(page, /^Фото и замеры Заполните/).tap();
  for (const side of ['Спереди', 'Сбоку']) {
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      button(page, `${side}: выбрать фото`).tap(),
    ]);
    await chooser.setFiles(PHOTO);
    await expect(button(page, `${side}: фото есть`)).toBeVisible();
  }
  await field(page, 'Вес, кг').fill('82,5');
  await field(page, 'Талия, см').fill('87');
  await checkScreen(page, { inSight: [save(page)] });
  const saving = service.hold('POST /progress/usr_solo/checkin');
  await save(page).tap();
  await saving.arrived;
  await expect(field(page, 'Талия, см')).not.toBeEditable();
  saving.release();
  await expect(page.getByText('Недельное обновление сохранено')).toBeVisible();
  expect(service.requests('POST /upload-photos/')).toHaveLength(1);
  expect(service.requests('POST /progress/usr_solo/checkin')).toHaveLength(1);
  await button(page, 'Понятно').tap();
  await expect(page.getByText('готово', { exact: true })).toBeVisible();
  await button(page, 'Закрыть панель').tap();
  await expect(page.getByText('82.5 кг')).toBeVisible();

  await page.getByRole('tab', { name: 'План' }).tap();
  await button(page, /^Д33,/).tap();
  await expect(page.getByText('Тренинг', { exact: true })).toBeVisible();
});

test('without a connection the figures are there, and what is typed waits for a better moment', async ({
  app,
  page,
}) => {
  await app.open('/progress');
  await expect(page.getByText('80.0 кг')).toBeVisible();
  await expect.poll(() => app.stored('dorvak:progress-snapshot:v1:usr_solo')).toContain('weekTransition');
  await app.goOffline();
  await app.open('/progress');
  await button(page, 'Фото и замеры · доступно').tap();
  await button(page, /^Фото и замеры Заполните/).tap();
  await field(page, 'Шея, см').fill('38,5');
  await save(page).tap();
  await expect(page.getByText(/Нет связи с сервером/)).toBeVisible();
  await button(page, 'Понятно').tap();
  await expect(field(page, 'Шея, см')).toHaveValue('38,5');

  await app.goOnline();
  await save(page).tap();
  await expect(page.getByText('Недельное обновление сохранено')).toBeVisible();
  await button(page, 'Понятно').tap();
  await page.keyboard.press('Escape');
  await expect(field(page, 'Шея, см')).toBeHidden();
  await expect(page).toHaveURL(/\/progress$/);
});
