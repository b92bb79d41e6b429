import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { drag } from './support/drag';
import { expect, test } from './support/journey';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const chip = (page: Page, name: string) => page.getByRole('radio', { name, exact: true });
const pull = (page: Page) => drag(page, { fromY: 200, toY: 600 });

test('an invitation code asked for twice is one code, here, in a message and after a restart', async ({
  app,
  context,
  page,
  service,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await app.signInAs('solo');
  await app.open('/more/benefits');
  service.fault('POST /referrals', { lose: 'answer' });
  await button(page, 'Получить мой код').tap();
  await expect(page.getByRole('alert')).toContainText('Нет связи с сервером');

  await button(page, 'Получить мой код').tap();
  await button(page, 'Скопировать код').tap();
  await expect(page.getByText('Код скопирован. Отправьте его другу.')).toBeVisible();
  const code = await page.evaluate(() => navigator.clipboard.readText());
  const ids = service.requests('POST /referrals').map(({ body }) => body);
  expect(ids).toEqual([ids[0], ids[0]]);

  await app.toBackground();
  await app.toForeground();
  await expect(page.getByLabel(`Мой реферальный код ${code}`)).toBeVisible();
  await app.open('/more/benefits');
  await expect(page.getByLabel(`Мой реферальный код ${code}`)).toBeVisible();
  await button(page, /Как сохранить уровень/).tap();
  await expect(page.getByText(/180–∞ дней/)).toBeVisible();
  await checkScreen(page);
});

test('a member follows a parcel from the payment to the pickup point', async ({
  app,
  context,
  page,
  service,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await context.route('https://boxberry.ru/**', (route) => route.fulfill({ body: 'Tracking' }));
  await app.signInAs('trainer');
  await app.open('/more/delivery');
  await chip(page, 'Оплачено').tap();
  await expect(page.getByText('Ожидает отправки')).toBeVisible();
  await checkScreen(page, { inSight: [page.getByText('Ожидает отправки')] });

  const move = (stage: string) =>
    service.control('POST /__control/shipments', { email: 'trainer', stage }) as Promise<{
      tracking_number: string;
    }>;
  const { tracking_number } = await move('dispatched');
  await pull(page);
  await expect(page.getByText('Отправлений пока нет')).toBeVisible();
  await chip(page, 'Отправлено').tap();
  await page.getByLabel('Поиск').fill(tracking_number);
  await expect(page.getByText(tracking_number, { exact: true })).toBeVisible();
  await expect(button(page, 'Скопировать')).toHaveCount(1);
  await button(page, 'Скопировать').tap();
  await button(page, 'Понятно').tap();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(tracking_number);

  const opening = page.waitForEvent('popup');
  await button(page, /Отследить/).tap();
  const tracking = await opening;
  await tracking.waitForURL(`https://boxberry.ru/tracking-page?id=${tracking_number}`);
  await tracking.close();

  await move('arrived');
  await pull(page);
  await expect(page.getByText(tracking_number, { exact: true })).toBeVisible();
  await move('delivered');
  await pull(page);
  await expect(page.getByText('Отправлений пока нет')).toBeVisible();
  await chip(page, 'Вручено').tap();
  await expect(page.getByText(/^Оплачено: .*\nПередано в логистику: .*\nВручено: /)).toBeVisible();

  await page.getByRole('tab', { name: 'Снабжение' }).tap();
  await button(page, 'Меню').tap();
  await button(page, /^Доставки/).tap();
  await expect(chip(page, 'Все')).toBeChecked();
});

const PAGES = [
  ['/more/connections', 'Повторить', /История пока пуста/],
  ['/more/delivery', 'Повторить', /Отправлений пока нет/],
  ['/more/documents', 'Повторить', /Записей пока нет/],
  ['/more/history', 'Повторить', /Записей нет/],
  ['/more/quotas', 'Повторить', /У вас пока нет активных квот/],
  ['/more/benefits', 'Обновить', /Начислений пока нет/],
] as const;

test('each page says so when there is no connection and when there is nothing yet', async ({ app, page }) => {
  await app.signInAs('ward');
  for (const [route, retry, nothing] of PAGES) {
    await test.step(route, async () => {
      await app.goOffline();
      await app.open(route);
      await expect(page.getByText('Нет связи с сервером. Проверь подключение к интернету.')).toBeVisible();
      await checkScreen(page, { inSight: [button(page, retry)] });
      await app.goOnline();
      await button(page, retry).tap();
      await expect(page.getByText(nothing)).toBeVisible();
      await checkScreen(page);
    });
  }
});

test('everything else in the menu leads somewhere: lists with entries, help and contacts', async ({
  app,
  page,
}) => {
  await app.signInAs('trainer');
  await app.open('/more');
  await expect(button(page, /^Паевой фонд.*₽ доступно$/)).toBeVisible();
  await checkScreen(page);
  await button(page, /^Мои подключения/).tap();
  await button(page, /^История участия/).tap();
  await chip(page, 'Ожидает').tap();
  await expect(page.getByText('Ожидает подтверждения')).toBeVisible();
  await checkScreen(page, { inSight: [page.getByText('Ожидает подтверждения')] });

  for (const [route, text] of [
    ['/more/documents', 'Принято перед оплатой. Ожидает подтверждения платежа.'],
    ['/more/quotas', 'Креатин моногидрат • Уровень M'],
    ['/more/benefits', 'Ваша льгота — 2.5%'],
    ['/more/support', 'support@velmolab.example'],
  ] as const) {
    await app.open(route);
    await expect(page.getByText(text)).toBeVisible();
    await checkScreen(page);
  }

  await app.open('/more/instructions');
  await checkScreen(page);
  await page.getByLabel('Поиск').fill(' РЕЗЕРВ ');
  await button(page, /^Что такое квота/).tap();
  await expect(page.getByText(/Пример\. По профилю/)).toBeVisible();
  await checkScreen(page);
  await page.getByRole('textbox', { name: 'Поиск' }).fill('нет такого');
  await expect(page.getByText('Ничего не нашлось')).toBeVisible();
  await button(page, 'Очистить поиск').tap();
  await expect(page.getByText('Что такое Velmo')).toBeVisible();
  await expect(page.getByText(/Пример\. По профилю/)).toBeHidden();
});
