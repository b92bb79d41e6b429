import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const ITEM =
  '/supply/protein_module/item/whey_flavored_protein?flavorMode=flavored&selectedTierId=m&rulesAccepted=1';
const ADDRESS = 'ул. Лесная, д. 13';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const point = (page: Page, name: string | RegExp) => page.getByRole('radio', { name });
const carrier = (page: Page, name: string) =>
  page.getByRole('radio', { name: `Применить доставку ${name} к оплате` });

test('a point tapped on the 5Post map is the one on the item, in the order and on the parcel', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.open(ITEM);
  // The second half of a double tap arrives while the picker slides in.
  await button(page, 'Изменить ПВЗ 5Post').evaluate((element: HTMLElement) => {
    element.click();
    element.click();
  });
  const map = page.frameLocator('iframe');
  await map.getByRole('button', { name: /Постамат на Лесной/ }).tap();
  await expect(point(page, /Постамат на Лесной/)).toBeChecked();
  await button(page, 'Выбрать этот ПВЗ').tap();

  await expect(page).toHaveURL(/\/supply\/protein_module\/item\//);
  await expect(page.getByText(`Постамат на Лесной · Постамат · ${ADDRESS}`)).toBeVisible();
  await expect(page.getByRole('checkbox', { name: /^Да, подтверждаю участие/ })).toBeChecked();
  await carrier(page, 'Ozon').tap();
  await expect(button(page, 'Подключиться к модулю • 3 190 ₽')).toBeVisible();
  await carrier(page, '5Post').tap();
  await button(page, 'Подключиться к модулю • 3 250 ₽').tap();

  await expect(page).toHaveURL(/\/supply\/confirm\?enrollmentId=/);
  const id = new URL(page.url()).searchParams.get('enrollmentId');
  const { enrollment } = (await service.call('solo', `GET /supply/enrollments/${id}`)).body;
  expect(enrollment).toMatchObject({
    total_payable_rub: 3250,
    delivery_pickup_point_snapshot: { carrier_code: 'fivepost', address_line: ADDRESS },
  });
  await page.goBack();
  await expect(page).toHaveURL(/\/supply\/protein_module\/item\//);
  await page.goBack();
  await expect(page).not.toHaveURL(/pickup-points/);

  await app.open(`/supply/confirm?enrollmentId=${id}`);
  await button(page, 'Продолжить').tap();
  await expect(page.getByText(ADDRESS, { exact: true })).toBeVisible();
  await page.getByRole('checkbox', { name: 'Принимаю условия участия' }).tap();
  const opening = page.waitForEvent('popup');
  await button(page, 'Оплатить 3 250 ₽').tap();
  const bank = await opening;
  await app.toBackground();
  await button(bank, /^Оплатить$/).click();
  await expect(bank).toHaveURL(/payment-result/);
  await bank.close();
  await app.toForeground();
  await button(page, 'Мои доставки').tap();
  await expect(page.getByText(`Получение: Постамат на Лесной • Постамат • ${ADDRESS}`)).toBeVisible();
  const { payments } = await service.control('GET /__control/world?email=solo@velmolab.example');
  expect(payments).toMatchObject([{ status: 'paid', amount_minor: 325_000 }]);
});

test('without a map, a point is found by town and street and chosen from the list', async ({
  app,
  page,
  service,
}) => {
  service.fault('GET /supply/map-assets', { status: 503, times: 99 });
  // What tells one house from the next stands at the end of a long address.
  const lengthen = ({ items }: { items: { address_line: string }[] }) =>
    items.forEach((item) => (item.address_line += ', корпус 2, строение 1'));
  service.tamper('GET /supply/delivery/fivepost/pickup-points', lengthen, { times: 99 });
  await app.signInAs('solo');
  await app.open(ITEM);
  await button(page, 'Изменить ПВЗ 5Post').tap();
  await expect(page.getByText('Карта временно недоступна')).toBeVisible();
  await checkScreen(page, {
    inSight: [button(page, 'Применить сейчас'), page.getByText('Карта временно недоступна')],
  });

  const city = page.getByRole('textbox', { name: 'Город' });
  await city.fill('ростов');
  await button(page, /^Ростов-на-Дону/).tap();
  await page.getByRole('textbox', { name: 'Улица, код или название ПВЗ' }).fill('Речная');
  const found = point(page, /Ростов-на-Дону • ул. Речная/).first();
  await found.tap();
  await checkScreen(page, { inSight: [button(page, 'Выбрать этот ПВЗ')] });

  // A profile that can't be reached is no reason to choose again.
  service.fault('POST /supply/profile/pickup-points', { status: 503 });
  await button(page, 'Выбрать этот ПВЗ').tap();
  await expect(page.getByText(/· ул. Речная, д. \d+, корпус 2, строение 1$/)).toBeVisible();
  await expect(carrier(page, '5Post')).toBeChecked();

  // The same point again, after a look at the other carrier.
  await carrier(page, 'Ozon').tap();
  await button(page, 'Изменить ПВЗ 5Post').tap();
  await page.getByRole('textbox', { name: 'Улица, код или название ПВЗ' }).fill('Речная');
  await found.tap();
  await button(page, 'Выбрать этот ПВЗ').tap();
  await expect(carrier(page, '5Post')).toBeChecked();
});

test('a new address for the courier is checked, saved and taken back to the item', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  const item = 'returnProgramId=protein_module&returnItemId=whey_flavored_protein';
  await app.open(`/supply/pickup-points?${item}&userId=usr_solo&mode=door&city=Примерск`);
  await expect(page.getByText('Нет адресов')).toBeVisible();
  await checkScreen(page, { inSight: [button(page, 'Добавить адрес')] });
  await button(page, 'Добавить адрес').tap();

  const save = button(page, 'Сохранить адрес');
  await save.tap();
  await expect(page.getByText('Введите адрес')).toBeVisible();
  await button(page, 'Понятно').tap();
  await checkScreen(page, { inSight: [page.getByRole('textbox', { name: 'Название' }), save] });
  await page.getByRole('textbox', { name: 'Название' }).fill(' ');
  await page.getByRole('textbox', { name: 'Адрес' }).fill(' ул. Речная, д. 7 ');

  service.tamper('POST /supply/profile/delivery-addresses', () => ({ ok: true, item: {} }));
  await save.tap();
  await expect(page.getByText('Не удалось сохранить адрес').first()).toBeVisible();
  await button(page, 'Понятно').tap();
  await save.tap();
  await expect(page).toHaveURL(
    /\/item\/whey_flavored_protein\?.*selectedDeliveryMode=door&selectedAddressId=\w+/,
  );

  const { items } = (await service.call('solo', 'GET /supply/profile/delivery-addresses?user_id=usr_solo'))
    .body;
  expect(items.at(-1)).toMatchObject({
    ...{ title: 'Адрес доставки', country: 'RU', city: 'Примерск', address_line: 'ул. Речная, д. 7' },
    ...{ region: null, postal_code: null, recipient_name: null, recipient_phone: null, is_default: false },
  });
});
