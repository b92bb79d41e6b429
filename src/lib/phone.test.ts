/*
 * Checks the phone mask on pasted and typed text, and the strict form that is sent.
 */
import { formatRussianPhoneInput, normalizeRussianPhoneE164 } from './phone';

/**
 * Each key is added to text already masked: after "8" the field reads "+7 8", and the "9" that
 * follows turns "+7 89" into "+7 9".
 */
const typed = (keys: string) => [...keys].reduce((field, key) => formatRussianPhoneInput(field + key), '+7');

test.each([
  ['', '+7'],
  ['+', '+7'],
  ['9', '+7 9'],
  ['9001', '+7 900 1'],
  ['8 900 123 45 67', '+7 900 123-45-67'],
  ['+7 (900) 123-45-67 доб. 12', '+7 900 123-45-67'],
  ['+7+7 900 123-45-67', '+7 900 123-45-67'],
])('"%s" in the phone field reads "%s"', (text, masked) => {
  expect(formatRussianPhoneInput(text)).toBe(masked);
  expect(formatRussianPhoneInput(masked)).toBe(masked);
});

test.each([
  ['89991234567', '+7 999 123-45-67'],
  ['79991234567', '+7 999 123-45-67'],
  ['8121234567', '+7 812 123-45-67'],
])('%s typed key by key after the field\'s "+7" gives %s', (keys, masked) => {
  expect(typed(keys)).toBe(masked);
});

// Ten digits pass without a prefix only when they begin with 9, so "495 123 45 67" gives nothing
// while "+7 495 123-45-67" is accepted.
test.each([
  ['+7 900 123-45-67', '+79001234567'],
  ['8 (900) 123 45 67', '+79001234567'],
  ['900 123 45 67', '+79001234567'],
  ['+7 495 123-45-67', '+74951234567'],
  ['495 123 45 67', ''],
  ['+7 900 123-45-6', ''],
  ['+1 900 123 45 67', ''],
])('"%s" is sent as "%s"', (text, sent) => {
  expect(normalizeRussianPhoneE164(text)).toBe(sent);
});
