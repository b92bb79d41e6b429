/*
 * One walk sends a girth and two photos for analysis and checks the stored run; the other checks
 * that plain pages open and react to taps.
 */
import { photoRunsOf } from '@service/world/progress/photoRuns';
import { expect, test } from './support/walk';

test('a member types a girth, picks two photos and learns their body fat', async ({ phone, service }) => {
  service.member().planStartDay = null;
  await phone.signInAs('solo');
  phone.open('/screens/BodyInputScreen');
  await phone.type(/Обхват грудь/, '103,5');
  await phone.tap(/^Фото спереди$/);
  await phone.tap(/^Фото сбоку$/);
  await phone.tap(/^Отправить на анализ/);
  await phone.sees(/Жир по данным AI/);
  // The typed "103,5" has to arrive as the number 103.5.
  expect(photoRunsOf(service.member()).at(-1)?.body.chest_cm).toBe(103.5);
});

test('the plain pages of the analysis open on the phone', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open('/screens/ProfileScreen');
  await phone.tap(/Напомнить через неделю/i);
  await phone.sees(/Напоминание установлено/);
  await phone.tap(/^Понятно/);
  phone.open('/screens/UploadScreen');
  await phone.tap(/^Фото анфас$/i);
  await phone.tap(/^Отправить$/i);
  // Only one photo was picked, so sending has to end in a request for both.
  await phone.sees(/выбери оба фото/);
});
