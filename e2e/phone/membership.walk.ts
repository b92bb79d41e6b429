import { test } from './support/walk';

test('a member saves their data in the cabinet, and opens their application', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open('/membership');
  await phone.sees(/№ 101/);
  await phone.tap(/Редактировать профиль/);
  await phone.tap(/Сохранить изменения/);
  await phone.sees(/Профиль членства сохранён/);
  await phone.tap(/Понятно/);

  phone.open('/membership/status');
  await phone.tap(/Открыть текст заявления/);
  await phone.sees(/ФИО: Алексей/);
});
