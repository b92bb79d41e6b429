/*
 * Looks up a town, takes one match by its region, then picks a street address and confirms it. The
 * walk ends when that address is seen as the chosen one.
 */
import { test } from './support/walk';

const ITEM = '/supply/protein_module/item/whey_flavored_protein';

test('a member picks the Ozon point that an order goes to from the list of its town', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open(ITEM);
  await phone.tap(/^Изменить ПВЗ Ozon$/);
  await phone.type(/^Город$/, 'Пушкино');
  await phone.tap(/^Пушкино Саратовская область/);
  await phone.tap(/Пушкино, ул\. Лесная/);
  await phone.tap(/^Выбрать этот ПВЗ$/);
  await phone.sees(/· ул\. Лесная, д\. \d+$/);
});
