/*
 * Takes the ration builder from its empty state to a confirmed meal. Every tap and look waits for
 * what it names.
 */
import { test } from './support/walk';

test('a member finds a food, logs it, confirms the meal and takes one more', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open('/plan/ration-builder');
  await phone.sees(/Пока пусто/);
  await phone.tap(/^Добавить продукт$/);
  await phone.type(/Найти продукт/, 'яйцо');
  await phone.tap(/^Яйцо куриное:/);
  await phone.tap(/^Яйцо куриное варёное/);
  await phone.type(/Штуки/, '2');
  await phone.tap(/^Добавить$/);
  await phone.sees(/1 поз\./);
  await phone.settle();
  await phone.tap(/^Подтвердить$/);
  await phone.sees(/Съедено/);
  // One more on top of the 2 pieces typed above makes the 3 on the next line.
  await phone.tap(/^Больше:/);
  await phone.sees(/^3 шт$/);
});
