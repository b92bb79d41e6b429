import { formatKopecks } from './money';
import { formatGrouped, formatNumber, parseTypedNumber } from './numbers';
import { plural } from './plural';
import { readLenientNumber, readWholeNumber } from './read';

test.each([
  ['72,5', 72.5],
  [' 72.5 ', 72.5],
  ['72,', 72],
  ['1 200', 1200],
  ['', null],
  ['1,2,3', null],
  ['1e3', null],
])('typing %p gives %p', (text, expected) => {
  expect(parseTypedNumber(text)).toBe(expected);
});

test.each([
  [72.55, 1, '72,6'],
  [1.005, 2, '1,01'],
  [80.04, 1, '80'],
  [-0.04, 1, '0'],
])('%p to %p decimals is shown as %p', (value, decimals, text) => {
  expect(formatNumber(value, decimals)).toBe(text);
});

test.each([
  [999.5, 0, '1 000'],
  [1000.5, 3, '1 000,5'],
  [1234567.8916, 3, '1 234 567,892'],
])('%p with at most %p decimals is grouped as %p', (value, decimals, text) => {
  expect(formatGrouped(value, decimals)).toBe(text.replaceAll(' ', '\u00a0'));
});

test.each([
  ['82,5', 82.5, null],
  ['12', 12, 12],
  [-1, -1, null],
  [2 ** 53, 2 ** 53, null],
  [' ', null, null],
  [null, null, null],
  [true, null, null],
  [NaN, null, null],
])('%p from outside is the number %p and the whole number %p', (value, lenient, whole) => {
  expect([readLenientNumber(value), readWholeNumber(value)]).toEqual([lenient, whole]);
});

test.each([
  [125050, '1 250,50 ₽'],
  [5, '0,05 ₽'],
  [-99, '−0,99 ₽'],
])('%p kopecks are %p', (kopecks, text) => {
  expect(formatKopecks(kopecks)).toBe(text.replaceAll(' ', '\u00a0'));
});

test('plurals follow the one, few and many rule', () => {
  const forms = [0, 1, 2, 5, 11, 14, 21, 22, 111, 1.5].map((count) => plural(count, 'день', 'дня', 'дней'));
  expect(forms.join(' ')).toBe('дней день дня дней дней дней день дня дней дня');
});
