import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { DAY_MS } from '@/lib/clock';
import type { App } from './support/app';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const PHOTO = join(__dirname, '../assets/brand/icon.png');
const REPORT = 'POST /coaching/workspace/weekly-report';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

/** On a phone the gallery is an app of its own, so ours is out of sight until the photo is chosen. */
async function pickPhoto(page: Page, app: App, name: string) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, name).tap()]);
  await app.toBackground();
  await expect(field(page, 'Вес, кг')).toBeHidden();
  await app.toForeground();
  await chooser.setFiles(PHOTO);
}

test.beforeEach(async ({ app, page, service }) => {
  // The third week's report is due.
  await service.control('POST /__control/plan/day', { email: 'ward', week_index: 2, day_index: 6 });
  await app.signInAs('ward');
  await app.open('/progress');
});

test('a weekly report keeps its photos while the gallery is open, and they are sent once', async ({
  app,
  page,
  service,
}) => {
  await checkScreen(page, { inSight: [button(page, 'Недельный отчёт · фото и замеры ↗')] });
  await button(page, 'Недельный отчёт · фото и замеры ↗').tap();
  await button(page, 'Добавить недельный отчёт').tap();
  const body = {
    'Вес, кг': '61,5',
    'Талия, см': '70',
    'Шея, см': '32',
    'Бёдра, см': '95',
    'Грудь, см': '88',
  };
  for (const [name, text] of Object.entries(body)) await field(page, name).fill(text);
  await field(page, 'Бицепс, см').fill('27');
  await pickPhoto(page, app, 'Фото спереди Выбрать из галереи');
  await pickPhoto(page, app, 'Фото сбоку Выбрать из галереи');
  await expect(button(page, /^Фото (спереди|сбоку) Выбрано · заменить$/)).toHaveCount(2);
  await expect(field(page, 'Вес, кг')).toHaveValue('61,5');
  await checkScreen(page, { inSight: [button(page, 'Сохранить недельный отчёт')] });

  const sending = service.hold(REPORT, 'request');
  await button(page, 'Сохранить недельный отчёт').tap();
  await sending.arrived;
  await app.passTime(16_000);
  await expect(button(page, 'Повторить сохранение отчёта')).toBeVisible();
  sending.lose();

  await app.close();
  await app.open('/progress');
  await button(page, 'Недельный отчёт · фото и замеры ↗').tap();
  service.fault(REPORT, { status: 503 });
  await button(page, 'Повторить сохранение отчёта').tap();
  await expect(page.getByText('Не удалось сохранить отчёт. Повторите отправку.')).toBeVisible();
  service.fault(REPORT, { status: 422 });
  await button(page, 'Повторить сохранение отчёта').tap();
  await expect(page.getByText('Проверьте замеры, рост и возраст в профиле.')).toBeVisible();

  expect(service.requests('POST /upload-photos/')).toHaveLength(1);
  const [first, ...again] = service.attempts(REPORT).map((request) => request.body);
  expect(first).toMatchObject({ photo_run_id: expect.any(String) });
  expect(again).toEqual([first, first]);
});

test('a measurement and a photo reach the trainer, and the history shows them', async ({
  app,
  page,
  service,
}) => {
  // The phone has lain there overnight, with the page open.
  await expect(button(page, 'Карта замеров и история ↗')).toBeVisible();
  await app.toBackground();
  await app.passTime(DAY_MS);
  await app.toForeground();
  await button(page, 'Карта замеров и история ↗').tap();
  await button(page, '＋ Добавить замер').tap();
  await expect(page.getByText('12.03.2026', { exact: true })).toBeVisible();
  await field(page, 'Вес, кг').fill('61,5');
  await field(page, 'Вес, кг').press('Enter');
  await expect(field(page, 'Талия, см')).toBeFocused();
  await app.toBackground();
  await app.toForeground();
  await expect(field(page, 'Вес, кг')).toHaveValue('61,5');
  await checkScreen(page, { inSight: [button(page, 'Сохранить замер')] });
  await button(page, 'Сохранить замер').tap();
  await expect(page.getByText('Замер сохранён.')).toBeVisible();
  await expect(page.getByText('Вес, кг: 61.5', { exact: true })).toBeVisible();
  await button(page, 'Закрыть панель').tap();
  await expect(button(page, /^Вес 61\.5 кг/)).toBeVisible();

  await button(page, 'Отчёты и выполненные упражнения ↗').tap();
  await expect(page.getByText('Недельные отчёты')).toBeVisible();
  await checkScreen(page);
  await button(page, 'Закрыть панель').tap();

  await button(page, 'Фотоотчёт тренеру ↗').tap();
  const choice = page.waitForEvent('filechooser');
  await button(page, 'Новый фотоотчёт · выбрать фото').tap();
  await app.toBackground();
  await app.toForeground();
  await (await choice).setFiles(PHOTO);
  await expect(page.getByText('Фото отправлено. Отчёт можно дополнить позже.')).toBeVisible();
  await expect(page.getByText(/· 1 фото$/)).toBeVisible();
  await checkScreen(page);
  expect(service.requests('POST /coaching/workspace/photo-reports')).toHaveLength(1);
  await button(page, 'Открыть фото на весь экран').first().tap();
  await expect(page.getByRole('img', { name: 'Фото' })).toBeVisible();
  await button(page, 'Закрыть ×').tap();
  await expect(button(page, 'Закрыть ×')).toBeHidden();
});
