/*
 * Doubles an order, pays for it and has the service confirm the payment before the app checks it.
 */
import { test } from './support/walk';

test('a member orders two packages and pays for them', async ({ phone, service }) => {
  await phone.signInAs('solo');
  phone.open('/supply/confirm?enrollmentId=enr_solo_fivepost');
  await phone.sees(/^3\s250\s₽$/);
  await phone.tap(/^Увеличить количество$/);
  // The second package adds 3 000 ₽, so 250 ₽ of the first total doesn't grow with the quantity.
  await phone.sees(/^6\s250\s₽$/);
  await phone.tap(/^Продолжить$/);
  await phone.tap(/^Принимаю условия участия$/);
  await phone.tap(/^Оплатить 6\s250\s₽$/);
  await phone.settle();
  await service.control('POST /__control/supply/payment', { email: 'solo@velmolab.example', status: 'paid' });
  await phone.tap(/^Проверить оплату$/);
  await phone.sees(/^Ваш заказ принят$/);
});
