/*
 * Writes a workout, kills the app, and saves the workout from the draft that is found on the next
 * start.
 */
import { expect, test } from './support/walk';

test('a workout that is being written is there after the app was killed', async ({ phone, service }) => {
  await phone.signInAs('trainer');
  // Each call starts the app afresh, so the second one can't find anything left in memory.
  const openEditor = async () => {
    phone.open('/more/coaching');
    await phone.tap(/^Открыть профиль: Вероника Лапина$/);
    await phone.tap(/^Тренировки$/);
    await phone.tap(/^＋ Добавить тренировку$/);
    await phone.sees(/Черновик сохраняется/);
  };
  await openEditor();
  await phone.type(/^Название тренировки$/, 'Ноги');
  await phone.tap(/^＋ Упражнение$/);
  await phone.tap(/^Добавить: Жим ногами$/);
  await phone.tap(/^Готово/);
  await phone.type(/^Подход 1: Вес$/, '102,5');
  // The draft has to reach the storage before the kill; without this wait the last weight could be
  // lost.
  await phone.settle();
  phone.close();

  await openEditor();
  await phone.sees(/Жим ногами/);
  await phone.tap(/^Сохранить тренировку$/);
  await phone.sees(/^Изменить тренировку или дату$/);
  const [saved] = service.requests('POST /coaching/workouts');
  // The weight typed with a comma, 102,5, is sent as the number 102.5.
  expect(saved?.body).toMatchObject({ title: 'Ноги', exercises: [{ sets: [{ load_kg: 102.5 }] }] });
});
