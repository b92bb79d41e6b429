/*
 * Replaces one food of a meal, adds another and confirms the meal, which the service must have
 * received once.
 */
import { expect, test } from './support/walk';

test('a meal is opened from the week, gets another food and is confirmed', async ({ phone, service }) => {
  await phone.signInAs('solo');
  phone.open('/plan');
  await phone.tap(/^AI план$/);
  await phone.tap(/^Заменить/);
  await phone.back();
  await phone.tap(/^Добавить продукт/);
  await phone.type(/Найти продукт/, 'мясо');
  await phone.tap(/ г · \+/);
  await phone.tap(/^Добавить$/);
  await phone.tap(/^Подтвердить/);
  // Polled, because the request can reach the service some time after the tap.
  await expect.poll(() => service.requests('POST /nutrition/log/meal/confirm')).toHaveLength(1);
  await phone.settle();
});
