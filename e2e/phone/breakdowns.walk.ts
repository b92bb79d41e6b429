/*
 * Opens the breakdown of a meal, confirms that meal, and then opens the day's breakdown from a
 * fresh start.
 */
import { test } from './support/walk';

test('a meal and the day are broken down', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open();
  await phone.tap(/СЕЙЧАС/);
  await phone.tap(/ккал\s· Б/);
  await phone.sees(/Микронутриенты на 100 г/);
  await phone.tap(/^Отклик приёма: \d/);
  await phone.sees(/Главный вывод/);
  await phone.back();
  await phone.tap(/^Подтвердить/);
  await phone.sees(/Подтверждено за день/);
  // Lets the confirmation finish before the app is opened anew.
  await phone.settle();

  phone.open();
  await phone.tap(/Открыть разбор: Калории/);
  await phone.sees(/% нормы/);
});
