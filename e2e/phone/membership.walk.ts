/*
 * Covers a member's own records: saving the profile, reading the text of the application, and
 * sending a rejected application again. The last walk holds back the service's answer until the
 * member has left the form.
 */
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

test('an application that is answered after Back leaves the member where they went', async ({
  phone,
  service,
}) => {
  const rejection = { email: 'solo', state: 'application_rejected', listed_as_member: true };
  await service.control('POST /__control/membership', rejection);
  await phone.signInAs('solo');
  phone.open('/');
  await phone.sees(/Вечерняя карта/);
  phone.follow('/membership');
  await phone.tap(/Заполнить заявку заново/);
  await phone.sees(/Принял все условия/);
  phone.press(/^Нет$/);
  await phone.tap(/Принял все условия/);
  // The hold is set before the tap, so the request cannot slip past it. Waiting for `arrived`
  // makes sure that Back comes after the request has gone out, and `release` lets the answer in
  // only once the earlier screen is seen again.
  const application = service.hold('POST /membership/apply');
  await phone.tap(/Отправить заявку/);
  await application.arrived;
  await phone.back();
  await phone.sees(/Вечерняя карта/);
  application.release();
  await phone.tap(/Понятно/);
  await phone.sees(/Вечерняя карта/);
});
