/*
 * Changes two sections of the profile before a single save, so the new height must survive going
 * back from its panel.
 */
import { test } from './support/walk';

test('a member changes their height and a restriction, and saves', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open('/profile');
  await phone.tap(/^Параметры тела\./);
  await phone.type(/Рост в сантиметрах/, '191');
  await phone.back();
  await phone.tap(/^Исключения\./);
  await phone.tap(/Без орехов/);
  await phone.tap(/^Сохранить профиль/);
  await phone.sees(/Изменения сохранены/);
});
