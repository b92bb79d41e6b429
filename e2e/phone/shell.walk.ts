import { test } from './support/walk';

test('from a fresh install through welcome and sign-in to Today and its menu', async ({ phone }) => {
  phone.open();
  await phone.tap(/^Принимаю .*оглашени/);
  await phone.tap(/^Принимаю .*олитик/);
  await phone.tap(/^Принимаю .*бета/);
  await phone.tap(/Начать настройку/);
  await phone.tap(/Войти по email/);
  await phone.enterEmailAndCode('solo');
  await phone.tap(/^Сегодня/);
  await phone.sees(/ккал/);

  await phone.tap(/^Меню/);
  await phone.tap(/Доставки/);
  await phone.back();
  await phone.sees(/ккал/);
});
