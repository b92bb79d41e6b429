import { addDays, daysBetween, localDayAt, readLocalDay, weekdayIndex, type LocalDay } from './localDay';

const day = (text: string) => text as LocalDay;

test.each([
  ['into summer time', '2026-03-28', 2, '2026-03-30'],
  ['out of summer time', '2026-10-24', 2, '2026-10-26'],
  ['over a leap day', '2028-02-28', 2, '2028-03-01'],
  ['back into the old year', '2027-01-01', -1, '2026-12-31'],
])('days are counted %s', (_, from, count, to) => {
  expect(addDays(day(from), count)).toBe(to);
  expect(daysBetween(day(from), day(to))).toBe(count);
});

test('the day changes at the midnight of the device, not of UTC', () => {
  expect(localDayAt(new Date(2026, 6, 5, 23, 59).getTime())).toBe('2026-07-05');
  expect(localDayAt(new Date(2026, 6, 6, 0, 1).getTime())).toBe('2026-07-06');
});

test('the week runs from Monday to Sunday', () => {
  expect([day('2026-12-21'), day('2026-12-27')].map(weekdayIndex)).toEqual([0, 6]);
});

test.each([
  [' 2026-01-06T09:30:00Z', '2026-01-06'],
  ['2026-02-30', null],
  ['2026-13-01', null],
  ['06.01.2026', null],
  [undefined, null],
])('%p reads as the day %p', (value, expected) => {
  expect(readLocalDay(value)).toBe(expected);
});
