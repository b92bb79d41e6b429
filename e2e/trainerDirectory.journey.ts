import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import type { TestService } from '@testing/startService';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const PHOTO = join(__dirname, '../assets/brand/icon.png');
const CONNECT = 'POST /coaching';
const ASK = 'POST /coaching/directory/inquiries';
const MEDIA = 'POST /coaching/directory/media';

/** The list shows the beginning of a trainer's own words. */
const BIO = /тренировки/i;

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const box = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true });

const connections = (service: TestService) =>
  service
    .attempts(CONNECT)
    .filter(({ path }) => path === '/coaching')
    .map(({ body }) => body as Record<string, unknown>);

test('a member finds a trainer, asks, and is coached with the access they chose', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('family');
  await app.open('/more/trainers');
  const first = button(page, /^Дмитрий Гринёв\./);
  await field(page, 'Поиск тренера по имени').fill('гринёв');
  await box(page, 'Только с отзывами').tap();
  await expect(button(page, /Отзывы и результаты$/)).toHaveCount(1);
  await checkScreen(page, { inSight: [page.getByRole('img', { name: 'Опубликованная фотография' })] });
  await first.tap();
  await expect(page.getByText('Результаты подопечных')).toBeVisible();
  await checkScreen(page, { inSight: [button(page, 'Выбрать тренера · отправить запрос')] });

  await button(page, 'Выбрать тренера · отправить запрос').tap();
  await field(page, 'Telegram: @username').fill('@marina');
  await field(page, 'Цель и пожелания').fill('Хочу сильную спину');
  await app.toBackground();
  await app.toForeground();
  await expect(field(page, 'Цель и пожелания')).toHaveValue('Хочу сильную спину');
  await box(page, 'Принимаю условия и разрешаю передать мой контакт этому тренеру.').tap();
  service.fault(ASK, { lose: 'answer' });
  await button(page, 'Отправить запрос').tap();
  const earlier = button(page, 'Проверить предыдущий запрос').last();
  await checkScreen(page, { inSight: [button(page, 'Отправить запрос'), earlier] });
  await expect(field(page, 'Цель и пожелания')).not.toBeEditable();
  await earlier.tap();
  await expect(page.getByText('Ожидает ответа', { exact: true })).toBeVisible();

  const { reply_code: code } = await service.control('POST /__control/coaching/inquiry', {
    trainer: 'trainer',
    author: 'family',
  });
  await app.passTime(30_000);
  await expect(field(page, 'Код тренера')).toHaveValue(code);
  await box(page, 'Питание').tap();
  await box(page, 'Замеры').tap();
  await box(page, 'Принимаю условия подключения и выбранного доступа').tap();
  await checkScreen(page);
  await button(page, 'Подключиться к тренеру').tap();
  await expect(page.getByText('Вы подключены к тренеру. Выбранные разрешения сохранены.')).toBeVisible();
  expect(connections(service)).toMatchObject([
    {
      action: 'connect',
      code,
      connect_access: {
        expected_trainer_id: 'usr_trainer',
        scopes: ['food.read', 'food.assign', 'measurements.read'],
      },
    },
  ]);

  await button(page, 'Закрыть панель').tap();
  await page.getByRole('tab', { name: 'Сегодня' }).tap();
  await expect(page.getByRole('radio', { name: 'С тренером' })).toBeVisible();
});

test('the next trainers begin with the first of them, and so does the way back', async ({ app, page }) => {
  await app.signInAs('solo');
  await app.open('/more/trainers');
  const first = button(page, /Отзывы и результаты$/).first();
  for (const turn of ['Следующие тренеры', 'К началу рейтинга', 'К началу рейтинга']) {
    await button(page, turn).tap();
    await expect(first).toBeInViewport();
  }
});

test('of two offers only the one that was pressed is taken, although its answer is lost', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.open('/more/trainers?inbox=1');
  const terms = box(page, 'Принимаю условия подключения и выбранного доступа');
  await expect(terms).toHaveCount(2);

  await terms.first().tap();
  service.fault(CONNECT, { lose: 'answer' });
  await button(page, 'Подключиться к тренеру').first().tap();
  await expect(button(page, 'Проверить подключение')).toBeVisible();

  await terms.nth(1).tap();
  await button(page, 'Подключиться к тренеру').tap();
  await expect(page.getByText(/^Завершите предыдущее действие/)).toBeVisible();
  expect(connections(service)).toHaveLength(1);

  await button(page, 'Проверить подключение').first().tap();
  await expect(page.getByText('Вы подключены к тренеру. Выбранные разрешения сохранены.')).toBeVisible();
  const [sent, ...again] = connections(service);
  expect(again).toEqual([sent]);
  expect(sent).toMatchObject({ connect_access: { expected_trainer_id: 'usr_trainer2' } });
});

test("a photo for a trainer's card is never chosen twice, however its sending goes", async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('trainer');
  await app.open('/more/trainers');
  await button(page, /^Моя карточка тренера/).tap();
  const picture = readFileSync(PHOTO);

  /** The gallery is an app of its own, so ours is out of sight meanwhile. */
  async function choose(bytes: number) {
    const buffer = Buffer.concat([picture, Buffer.alloc(bytes - picture.length)]);
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      button(page, 'Выбрать фото').tap(),
    ]);
    await app.toBackground();
    await app.toForeground();
    await chooser.setFiles({ name: 'photo.png', mimeType: 'image/png', buffer });
  }

  await choose(3_000_001);
  await expect(page.getByText('Выберите фотографию до 3 МБ.')).toBeVisible();
  expect(service.attempts(MEDIA)).toEqual([]);

  const sending = service.hold(MEDIA, 'request');
  await choose(3_000_000);
  await sending.arrived;
  await app.passTime(16_000);
  const repeat = button(page, 'Повторить загрузку фото');
  service.fault(MEDIA, { status: 429, body: { error: 'coaching_photo_daily_limit' } });
  await repeat.tap();
  await expect(page.getByText('Лимит фотографий на сегодня исчерпан.')).toBeVisible();
  service.fault(MEDIA, { status: 422, body: { error: 'coaching_photo_invalid' } });
  await repeat.tap();
  await expect(page.getByText('Не удалось прочитать фото. Выберите другое изображение.')).toBeVisible();
  sending.lose();
  const [first, ...again] = service.attempts(MEDIA).map(({ body }) => body);
  expect(again).toEqual([first, first]);

  await choose(picture.length);
  await expect.poll(() => service.attempts(MEDIA)).toHaveLength(4);
  await expect(button(page, 'Выбрать фото')).toBeEnabled();
});

test('a trainer renews their card from a draft and answers a request', async ({ app, page, service }) => {
  await app.signInAs('trainer');
  await app.open('/more/trainers');
  await button(page, 'Моя карточка тренера ↗. Ожидают ответа: 2').tap();
  await checkScreen(page, { inSight: [button(page, 'Опубликовать карточку')], mayBeShortened: BIO });
  await field(page, 'Специализация и подход').fill('Сила без спешки.');
  await app.close();
  await app.open('/more/trainers');
  await button(page, /^Моя карточка тренера/).tap();
  await expect(field(page, 'Специализация и подход')).toHaveValue('Сила без спешки.');
  await box(page, 'Принимаю условия раздела и публикую эту карточку для пользователей площадки.').tap();
  await button(page, 'Опубликовать карточку').tap();
  await expect(button(page, 'Опубликовать карточку')).toBeHidden();

  await button(page, /^Моя карточка тренера/).tap();
  await expect(field(page, 'Специализация и подход')).toHaveValue('Сила без спешки.');
  await button(page, /^Входящие запросы на сопровождение/).tap();
  await button(page, 'Ответить · условия и код').first().tap();
  await field(page, 'Условия сопровождения').fill('Начнём с пробной недели.');
  await field(page, 'Контакт @username').fill('@grinev');
  await checkScreen(page, { mayBeShortened: BIO });
  service.fault('POST /coaching/directory/inquiries/action', { lose: 'answer' });
  await button(page, 'Отправить условия').tap();
  await expect(field(page, 'Условия сопровождения')).not.toBeEditable();
  await button(page, 'Проверить предыдущий запрос').last().tap();
  await expect(page.getByText('Ответ тренера', { exact: true }).first()).toBeVisible();
  await expect(page.getByText('Начнём с пробной недели.')).toBeVisible();
});

test('who signs in on a trainer’s phone meets nothing of them, and their card is published on their return', async ({
  app,
  page,
  service,
}) => {
  const PUBLISH = 'POST /coaching/directory/profile';
  const check = button(page, 'Проверить предыдущий запрос').first();
  const leaders = page.getByText(/^Ваше место/);
  await app.signInAs('trainer');
  await app.open('/more/trainers');
  await button(page, /^Моя карточка тренера/).tap();
  await box(page, 'Принимаю условия раздела и публикую эту карточку для пользователей площадки.').tap();
  service.fault(PUBLISH, { lose: 'request' });
  await button(page, 'Опубликовать карточку').tap();
  await expect(check).toBeVisible();

  await app.open('/more/coaching');
  await button(page, 'Таблица лидеров ↗').tap();
  await expect(leaders).toBeVisible();
  service.refuseTokens('trainer', 'token_expired');
  await app.toBackground();
  await app.passTime(61_000);
  await app.toForeground();
  await expect(page.getByRole('tab', { name: 'Сегодня', selected: true })).toBeVisible();
  await expect(leaders).toHaveCount(0);

  await app.signInAs('solo');
  await app.open('/more/trainers');
  await expect(button(page, /Отзывы и результаты$/).first()).toBeVisible();
  await expect(check).toHaveCount(0);
  expect(service.attempts(PUBLISH)).toHaveLength(1);

  await app.signInAs('trainer');
  await app.open('/more/trainers');
  await check.tap();
  await expect(check).toHaveCount(0);
  const [lost, ...sent] = service.attempts(PUBLISH).map(({ body }) => body);
  expect(sent).toEqual([lost]);
});

test("a member's review counts at once in the list behind the trainer's card", async ({ app, page }) => {
  await app.signInAs('ward');
  await app.open('/more/trainers');
  await field(page, 'Поиск тренера по имени').fill('гринёв');
  await button(page, 'Найти').tap();
  const row = button(page, /^Дмитрий Гринёв\./);
  await expect(row).toContainText('4.7 · 3 отзывов');
  await row.tap();
  await button(page, 'Оставить или изменить отзыв').tap();
  await page.getByRole('radio', { name: '2 из 5 звёзд' }).tap();
  await field(page, 'Публичное имя или псевдоним').fill('Марина');
  await button(page, 'Опубликовать отзыв').tap();
  await expect(page.getByText('Отзыв опубликован.')).toBeVisible();
  await button(page, 'Закрыть панель').tap();
  await expect(row).toContainText('4.0 · 4 отзывов');
});
