/*
 * Opens a request to one trainer without sending it, then restarts the app on the inbox and
 * accepts an offer there.
 */
import { expect, test } from './support/walk';

test('a member looks at a trainer, and takes the offer of another', async ({ phone, service }) => {
  await phone.signInAs('solo');
  phone.open('/more/trainers');
  await phone.tap(/^Вера Соколова\./);
  await phone.sees(/Результаты подопечных/);
  await phone.tap(/^Выбрать тренера · отправить запрос$/);
  await phone.sees(/^Отправить запрос$/);

  phone.open('/more/trainers?inbox=1');
  await phone.tap(/^Питание$/);
  await phone.tap(/^Принимаю условия подключения и выбранного доступа$/);
  await phone.tap(/^Подключиться к тренеру$/);
  await phone.sees(/^Вы подключены к тренеру\./);
  const [command] = service.requests('POST /coaching');
  // Other fields of the command are free, but a list has to match whole: exactly these two scopes.
  expect(command?.body).toMatchObject({ connect_access: { scopes: ['food.read', 'food.assign'] } });
});
