/*
 * Goes from Today to the workout, ticks the warm-up, saves one set and opens the replacements for
 * an exercise.
 */
import { expect, test } from './support/walk';

test('a warm-up is ticked, a set is saved and an exercise is explained', async ({ phone, service }) => {
  await phone.signInAs('solo');
  phone.open('/');
  // With the s flag the dot also crosses line breaks within a button's name.
  await phone.tap(/^Тренировка.*Открыть$/s);
  await phone.tap(/^Активность.*Открыть$/s);
  await phone.tap(/^Отметить разминку/);
  await phone.tap(/сек отдых/);
  await phone.type(/Подход 1, повторения/, '8');
  await phone.tap(/^Начать отдых/);
  await phone.tap(/^Сохранить$/);
  await phone.sees(/Факт: 8/);
  await phone.tap(/^Замена$/);
  await phone.sees(/Возможные замены/);
  expect(service.requests('POST /training/complete')).toHaveLength(1);
});
