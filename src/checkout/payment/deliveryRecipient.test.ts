import { deliveryRecipientRequest } from './deliveryRecipient';

test.each([
  ['  Анна   Иванова ', '8 (999) 123-45-67', { name: 'Анна Иванова', phone: '+79991234567' }],
  ['Li', '999 123 45 67', { name: 'Li', phone: '+79991234567' }],
  ['А', '+7 999 123-45-67', null],
  ['12 №', '+7 999 123-45-67', null],
  ['Анна', '+7 999 123-45-6', null],
  ['Анна', '+380 99 123 45 67', null],
])('«%s» with «%s» is a recipient only when both can be true', (fullName, phone, expected) => {
  expect(deliveryRecipientRequest({ fullName, phone })).toEqual(
    expected && { recipient_full_name: expected.name, recipient_phone_e164: expected.phone },
  );
});
