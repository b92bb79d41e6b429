/*
 * Fills in a weekly report from the progress tab and looks for its weight afterwards. The service
 * is given weights of 82 and 81 kg before sign-in, so 80.5 can only come from this report.
 */
import { test } from './support/walk';

test('a member reports a week from the progress tab, and goes back panel by panel', async ({
  phone,
  service,
}) => {
  await service.control('POST /__control/progress/weeks', {
    email: 'solo@velmolab.example',
    bodies: [{ weight_kg: 82 }, { weight_kg: 81 }],
    day_index: 6,
  });
  await phone.signInAs('solo');
  phone.open('/progress');
  await phone.tap(/^Продолжить/);
  await phone.tap(/^Вес/);
  await phone.back();
  await phone.tap(/^Фото и замеры ·/);
  await phone.tap(/^Фото и замеры Заполните/);
  await phone.type(/^Вес, кг/, '80,5');
  await phone.tap(/^Сохранить недельное обновление/);
  await phone.sees(/^Недельное обновление сохранено/);
  await phone.tap(/^Понятно/);
  await phone.back();
  // Typed with a comma and shown with a point.
  await phone.sees(/80\.5 кг/);
});
