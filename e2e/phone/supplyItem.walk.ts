/*
 * Checks what a link may decide on the page of a supply item, and what the member has to do there.
 * Two walks put an accepted consent into the address and still expect to be asked for it; the
 * third gives it by hand and reaches the confirmation.
 */
import { expect, test } from './support/walk';

const ITEM = '/supply/protein_module/item/whey_flavored_protein';

test('a link chooses neither the address of an order nor accepts its rules', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open(`${ITEM}?rulesAccepted=1&selectedPickupPointId=ozon:77&selectedPickupPointAddressLine=Чужая`);
  await phone.sees(/ул\. Садовая, д\. 12/);
  // texts() looks once and doesn't wait, so the member's own address has to be seen first: a page
  // still loading would pass this check too.
  expect(phone.texts().join()).not.toContain('Чужая');
  await phone.tap(/^Подключиться к модулю/);
  await phone.tap(/Понятно/);
  await phone.sees(/^Подтвердите условия программы$/);
});

test('nor does a link do so on the way through a picker', async ({ phone }) => {
  await phone.signInAs('solo');
  const item = 'returnProgramId=protein_module&returnItemId=whey_flavored_protein';
  phone.open(`/supply/pickup-points?${item}&city=Примерск&rulesAccepted=1&selectedTierId=l`);
  await phone.tap(/Постамат на Лесной/);
  await phone.tap(/^Выбрать этот ПВЗ$/);
  await phone.tap(/^Подключиться к модулю/);
  await phone.tap(/Понятно/);
  await phone.sees(/^Подтвердите условия программы$/);
});

test('a member picks a level, reads the rules, accepts them and goes on to the confirmation', async ({
  phone,
}) => {
  await phone.signInAs('solo');
  phone.open(ITEM);
  await phone.tap(/^Выбрать уровень M, .*подробности$/);
  await phone.sees(/^Списание белковой квоты$/);
  await phone.tap(/^Изменить ПВЗ 5Post$/);
  await phone.tap(/Постамат на Лесной/);
  await phone.tap(/^Выбрать этот ПВЗ$/);
  await phone.sees(/^Постамат на Лесной · Постамат · ул\. Лесная, д\. 13$/);
  await phone.tap(/^Положение о целевой программе/);
  await phone.sees(/^Общие положения|^1\. Общие положения/);
  await phone.back();
  await phone.tap(/^Да, подтверждаю участие/);
  // The dot stands for whatever one character parts the thousands.
  await phone.tap(/^Подключиться к модулю • 3.250/);
  await phone.sees(/^Проверка заказа$/);
  await phone.back();
  // The price is on the button again, so the chosen level has outlived the way there and back.
  await phone.sees(/^Подключиться к модулю • 3.250/);
});
