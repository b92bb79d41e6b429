/*
 * Goes from a programme to one of its products, and expects the back button to return to the
 * programme.
 */
import { test } from './support/walk';

test('a member reads a programme, opens one of its products, and comes back', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open('/supply/creatine_module');
  await phone.sees(/Вариант креатинового обеспечения/);
  await phone.tap(/^Без вкуса/);
  await phone.back();
  await phone.sees(/Доступный максимум/);
});
