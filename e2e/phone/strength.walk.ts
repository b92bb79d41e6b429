/*
 * Starts the rest timer of the first set and, while it may still run, comments on the workout and
 * saves it.
 */
import { test } from './support/walk';

test('a member rests between sets and saves a strength day', async ({ phone }) => {
  await phone.signInAs('trainer');
  phone.open('/plan/strength');
  await phone.tap(/, тренировался$/);
  await phone.tap(/^Посмотреть тренировку/);
  await phone.tap(/^Таймер подхода 1/);
  await phone.sees(/Идёт отдых/);
  await phone.type(/Комментарий для системы/, 'Шло легко');
  await phone.tap(/^Сохранить результат/);
  await phone.sees(/Результат сохранён/);
});
