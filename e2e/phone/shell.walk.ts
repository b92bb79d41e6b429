/*
 * Signs in by hand on a phone that holds nothing yet, so the welcome and its consents come first;
 * signInAs would skip them.
 */
import { test } from './support/walk';

test('from a fresh install through welcome and sign-in to Today and its menu', async ({ phone, service }) => {
  phone.open();
  await phone.tap(/^Принимаю .*оглашени/);
  await phone.tap(/^Принимаю .*олитик/);
  await phone.tap(/^Принимаю .*бета/);
  await phone.tap(/Начать настройку/);
  await phone.tap(/^Начать$/);
  await phone.tap(/Войти по почте/);
  await phone.type(/Электронная почта/, 'solo@velmolab.example');
  await phone.tap(/Получить код/);
  await phone.tap(/Понятно/);
  // The service is asked for the code only here, after the app has requested one.
  await phone.type(/Код из письма/, service.code('solo'));
  await phone.tap(/^Подтвердить почту$/);
  await phone.tap(/Понятно/);
  await phone.tap(/^Сегодня/);
  await phone.sees(/ккал/);

  await phone.tap(/^Меню/);
  await phone.tap(/Доставки/);
  await phone.back();
  await phone.sees(/ккал/);
});
