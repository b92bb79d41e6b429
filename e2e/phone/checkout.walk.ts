/*
 * One walk pays for an order and waits for the shipments; the other opens the order page at its
 * older address.
 */
import { test } from './support/walk';

test('a member pays for an order, and is taken to the shipments when the bank has the money', async ({
  phone,
  service,
}) => {
  await phone.signInAs('solo');
  phone.open('/supply/confirm?enrollmentId=enr_solo_ozon');
  await phone.sees(/^Изменить выбор$/);
  // The recipient comes from the member's profile.
  await phone.settle();
  await phone.tap(/^Оплатить$/);
  await phone.sees(/^После оплаты вернитесь в приложение/);
  await service.control('POST /__control/supply/payment', { email: 'solo@velmolab.example', status: 'paid' });
  // Nothing is tapped after the payment is marked as paid, so the app has to find out and move on
  // by itself.
  await phone.sees(/^Доставка$/);
});

test('an old address still shows its order', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open('/supply/confirm.legacy?enrollmentId=enr_solo_ozon');
  await phone.sees(/^Целевой взнос$/);
});
