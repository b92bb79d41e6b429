/*
 * Checks the masking of a typed birth date, its ISO form and the age on a given day, passed in so
 * that no result depends on the clock.
 */
import { ageFromBirthDate, birthDateToIso, formatBirthDateInput } from './birthDate';
import type { LocalDay } from './localDay';

// A dot appears only with the digit after it, and digits beyond eight are dropped.
test.each([
  ['12', '12'],
  ['12.', '12'],
  ['120', '12.0'],
  ['1203199055', '12.03.1990'],
  [' 1990-03-12T00:00:00Z', '12.03.1990'],
])('"%s" in the birth date field reads "%s"', (text, masked) => {
  expect(formatBirthDateInput(text)).toBe(masked);
});

test.each([
  [' 12.03.1990 ', '1990-03-12'],
  ['29/02/2000', '2000-02-29'],
  ['1990-03-12', '1990-03-12'],
  ['31.02.2000', ''],
  ['2000-13-40', ''],
  ['12.03.199', ''],
])('"%s" is sent as "%s"', (text, sent) => {
  expect(birthDateToIso(text)).toBe(sent);
});

test.each([
  ['12.03.2010', '2026-03-11', 15],
  ['12.03.2010', '2026-03-12', 16],
  ['2008-02-29', '2026-02-28', 17],
  ['2008-02-29', '2026-03-01', 18],
  ['30.02.2008', '2026-03-01', null],
])('born on %s, on %s one is %s', (born, today, age) => {
  expect(ageFromBirthDate(born, today as LocalDay)).toBe(age);
});
