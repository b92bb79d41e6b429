import { fmt, num, optionalPer100Value } from './figures';

test.each([
  [' 1,5 ', 1.5],
  ['1e3', 1000],
  [0, 0],
  ['1,5,6', 9],
  ['', 9],
  [null, 9],
  [Infinity, 9],
  [true, 9],
])('%p is read as %p when the fallback is 9', (value, number) => {
  expect(num(value, 9)).toBe(number);
});

test.each([
  [2.04, '2'],
  [2.06, '2,1'],
  [0.96, '1'],
  [1234.56, '1234,6'],
  [12.25, '12,3'],
  [-12.25, '-12,2'],
  [-0.04, '0'],
  ['abc', '0'],
])('%p is written as %p', (value, text) => {
  expect(fmt(value)).toBe(text);
});

test('a blank nutrient is 0, a negative or unreadable one is unknown', () => {
  expect(['', null, '2,5', '-1', 'мало'].map(optionalPer100Value)).toEqual([0, 0, 2.5, undefined, undefined]);
});
