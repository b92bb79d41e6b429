import type { Page } from '@playwright/test';
import { emailOf } from '@service/world/accounts';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const ITEM = '/supply/protein_module/item/whey_flavored_protein?flavorMode=flavored';
/** As a picker hands it back. */
const OZON_POINT = new URLSearchParams({
  selectedPickupPointId: 'ozon:77001',
  selectedPickupPointTitle: 'Пункт Ozon на Речной',
  selectedPickupPointAddressLine: 'ул. Речная, д. 3',
  selectedPickupPointCarrierCode: 'ozon',
  selectedPickupPointProviderId: '77001',
});

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const level = (page: Page, name: string) => page.getByRole('radio', { name: `Выбрать уровень ${name},` });
const flavor = (page: Page, name: string) => page.getByRole('radio', { name, exact: true });
const rules = (page: Page) => page.getByRole('checkbox', { name: /^Да, подтверждаю участие/ });

test('a guest signs in on the way to an order, and finds the item as they have set it up', async ({
  app,
  page,
  service,
}) => {
  await app.store('has_seen_welcome', 'true');
  await app.open(`${ITEM}&${OZON_POINT}`);
  await expect(page.getByText('Заполните профиль до конца')).toBeVisible();
  await checkScreen(page, { inSight: [page.getByText('Доступный максимум по профилю')] });
  await flavor(page, 'Ваниль').tap();
  await level(page, 'M').tap();
  await rules(page).tap();

  await button(page, 'Войдите, чтобы продолжить').tap();
  await button(page, 'Войти').tap();
  await page.getByRole('textbox', { name: 'Email' }).fill(emailOf('solo'));
  await button(page, 'Получить код').tap();
  await button(page, 'Понятно').tap();
  await page.getByRole('textbox', { name: 'Код из письма' }).fill(service.code('solo'));
  await button(page, 'Войти').tap();
  await button(page, 'Понятно').tap();

  await expect(button(page, 'Подключиться к модулю • 3 190 ₽')).toBeVisible();
  await expect(level(page, 'M')).toBeChecked();
  await expect(flavor(page, 'Ваниль')).toBeChecked();
  await expect(page.getByText('Пункт Ozon на Речной · ул. Речная, д. 3')).toBeVisible();
  await expect(rules(page)).toBeChecked();
});

test('a member compares the carriers, is told what is missing, and orders at the price on the button', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.open(`${ITEM}&selectedTierId=m`);
  await expect(page.getByText('3 250 ₽', { exact: true })).toHaveCount(2);
  await expect(page.getByText('3 190 ₽', { exact: true })).toBeVisible();
  await expect(page.getByText('Заполните профиль до конца')).toHaveCount(0);
  await checkScreen(page, { inSight: [button(page, /^Подключиться к модулю/)] });

  await page.getByRole('radio', { name: 'Применить доставку Ozon к оплате' }).tap();
  await button(page, /^Выбрать уровень L,/).tap();
  await expect(page.getByText('Списание белковой квоты')).toBeVisible();
  await button(page, 'Подключиться к модулю • 5 190 ₽').tap();
  await button(page, 'Понятно').tap();
  await expect(page.getByText('Перед подключением проверьте:')).toBeInViewport();
  await checkScreen(page);

  await rules(page).tap();
  await expect(page.getByText('Перед подключением проверьте:')).toHaveCount(0);
  await button(page, 'Подключиться к модулю • 5 190 ₽').tap();
  await expect(page).toHaveURL(/\/supply\/confirm\?enrollmentId=/);
  const id = new URL(page.url()).searchParams.get('enrollmentId');
  const { body } = await service.call('solo', `GET /supply/enrollments/${id}`);
  expect(body.enrollment).toMatchObject({ total_payable_rub: 5190, tier: { title: 'L' } });
});

test('what is sold out says so, and the other levels are still for the taking', async ({
  app,
  page,
  service,
}) => {
  await service.control('POST /__control/supply/tier', {
    ...{ item_id: 'whey_flavored_protein', tier_id: 's', terms: { stock: { qty_available: 0 } } },
  });
  await app.signInAs('solo');
  await app.open(ITEM);
  await expect(button(page, 'Нет в наличии')).toBeVisible();
  await expect(level(page, 'S')).toHaveCount(0);
  await checkScreen(page);
  await level(page, 'M').tap();
  await expect(button(page, 'Подключиться к модулю • 3 250 ₽')).toBeVisible();
});

test('a price that can’t be had says so, and another level asks for one again', async ({ app, page }) => {
  await app.signInAs('solo');
  await app.open(ITEM);
  await expect(button(page, 'Подключиться к модулю • 1 850 ₽')).toBeVisible();
  await app.goOffline();
  await level(page, 'M').tap();
  await expect(page.getByText('Не удалось рассчитать доставку.')).toBeVisible();
  await expect(page.getByText('Заполните профиль до конца')).toHaveCount(0);
  await app.goOnline();
  await level(page, 'L').tap();
  await expect(button(page, 'Подключиться к модулю • 5 250 ₽')).toBeVisible();
});
