/*
 * Goes from the trainer's list to a ward's profile, and on to the workout that can still be
 * changed or moved.
 */
import { test } from './support/walk';

test('a trainer opens a ward who skipped their workout, and looks at it', async ({ phone }) => {
  await phone.signInAs('trainer');
  phone.open('/more/coaching');
  await phone.sees(/Подопечные/);
  await phone.tap(/^Открыть профиль: Вероника Лапина$/);
  await phone.sees(/Режим подопечного/);
  await phone.tap(/^Тренировки$/);
  await phone.sees(/Изменить тренировку или дату/);
});
