/*
 * Feeds typed texts to `parseRest` and what it returns to `formatRest`, so that each row shows
 * both directions at once, and checks the two refusals by their words. The last table lays out
 * whole months with `monthDays` and counts the empty cells around the days.
 */
import { monthDays } from './monthDays';
import { formatRest, parseRest } from './restTime';

test.each([
  ['', null, ''],
  ['  ', null, ''],
  ['3', 180, '3:00'],
  ['2:30', 150, '2:30'],
  ['2.30', 150, '2:30'],
  [' 2,30 ', 150, '2:30'],
  ['0', 0, '0:00'],
  ['0:59', 59, '0:59'],
  ['60', 3600, '60:00'],
])('a rest typed as "%s" is %s seconds, shown as "%s"', (typed, seconds, shown) => {
  expect(parseRest(typed)).toBe(seconds);
  expect(formatRest(seconds)).toBe(shown);
});

test.each(['2:5', '2:60', '1000', '1:2:3', '-1', 'abc', '3 мин'])('"%s" is no rest', (typed) => {
  expect(() => parseRest(typed)).toThrow('Отдых: 3 — три минуты; 2:30 — две минуты 30 секунд.');
});

test.each(['61', '60:01'])('a rest of %s is too long', (typed) => {
  expect(() => parseRest(typed)).toThrow('Отдых — не больше 60:00.');
});

// Year, month counted from 0, empty cells before, days, empty cells after. February 2024 began on
// a Thursday: 3 + 29 + 3 = 35 cells, five weeks. December, month 11, has its length measured up to
// month 12, which `Date` rolls over into January.
test.each([
  [2024, 1, 3, 29, 3],
  [2024, 8, 6, 30, 6],
  [2021, 1, 0, 28, 0],
  [2025, 11, 0, 31, 4],
])('the weeks of %i, month %i', (year, month, before, length, after) => {
  const cells = monthDays(year, month);
  const days = cells.filter((cell) => cell !== null);
  expect([cells.indexOf(days[0] ?? null), days.length, cells.length]).toEqual([
    before,
    length,
    before + length + after,
  ]);
  const ym = `${year}-${String(month + 1).padStart(2, '0')}`;
  expect([days[0], days.at(-1)]).toEqual([`${ym}-01`, `${ym}-${length}`]);
});
