/*
 * Books a free half hour for a ward and cancels it again, all from the trainer's calendar. The
 * slot from 19:00 to 19:30 is what the last line shows as 30 minutes.
 */
import { test } from './support/walk';

test('a trainer books a ward for the time that is free, and takes the booking back', async ({ phone }) => {
  await phone.signInAs('trainer');
  phone.open('/more/coaching');
  await phone.tap(/^▸ Раскрыть день/);
  await phone.tap(/^19:00–19:30$/);
  await phone.tap(/^Денис, жим$/);
  await phone.tap(/^Пока без программы$/);
  await phone.tap(/^Сохранить запись$/);
  await phone.tap(/^19:00.*Денис, жим/);
  await phone.sees(/^Записан$/);
  await phone.tap(/^Отменить запись$/);
  await phone.tap(/^Подтвердить отмену записи$/);
  await phone.sees(/^Отменено · 30 мин$/);
});
