/*
 * Checks that the back button leads from a programme to the catalogue that lists it.
 */
import { test } from './support/walk';

test('a member opens a programme and comes back to the catalogue', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open('/supply');
  await phone.tap(/^Белковый модуль/);
  await phone.back();
  await phone.sees(/^Углеводный модуль/);
});
