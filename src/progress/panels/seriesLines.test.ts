/*
 * Checks where the points of a line are placed and how the time it covers is put into words.
 */
import { linePoints } from './linePoints';
import { seriesSpan } from './seriesSpan';

/**
 * Three values are 67 apart, half the width of 134; `level` is the middle of the height, 5 + 17.
 */
const frame = { left: 3, right: 137, top: 5, bottom: 39, level: 22 };

test.each([
  [
    [1, 2, 3],
    [
      [3, 39],
      [70, 22],
      [137, 5],
    ],
  ],
  [
    [80, 80, 80],
    [
      [3, 22],
      [70, 22],
      [137, 22],
    ],
  ],
  [[80], [[3, 22]]],
])('the line of %j runs through %j', (values, points) => {
  expect(linePoints(values, frame)).toEqual(points);
});

// 28 days make 4 weeks. The last row has 182 days, or 26 weeks, which is too many for weeks and
// becomes 182 / 30.44, about 6 months; its two years also bring the year into the dates.
test.each([
  [
    ['2025-03-03', '2025-03-10', '2025-03-31'],
    ['3 марта', '31 марта', '4 недели'],
  ],
  [
    ['2025-03-29', '2025-03-31'],
    ['29 марта', '31 марта', '2 дня'],
  ],
  [
    ['2024-12-30', '2025-06-30'],
    ['30.12.2024', '30.06.2025', '6 месяцев'],
  ],
])('what was measured on %j ran %j', (days, words) => {
  const span = seriesSpan(days.map((date) => ({ date, value: 80 })));
  expect(Object.values(span ?? {})).toEqual(words);
});

test('a series with an unreadable day says nothing of the time', () => {
  expect(seriesSpan([{ date: '', value: 80 }])).toBeNull();
});
