/*
 * Compares the line's height with worked values to three decimals, then checks the two ends of the
 * path and when it stays empty.
 */
import { pulseY, wavePath } from './pulseLine';

const pointsOf = (path: string) => path.slice(1).split('L');

test.each([
  [0, 0, 0, 22],
  [2.7, 0, 0, 7.599],
  [37.5, 1, 4294967295, 22.53],
  [64, 2, 123456789, 21.252],
  [98, 3, 2166136261, 32.19],
])('at %d %% of row %d with seed %d the line is at %d', (x, row, seed, y) => {
  expect(pulseY(x, row, seed)).toBeCloseTo(y, 3);
});

test('a line runs from its first share exactly to its last, and no further than the chart', () => {
  const points = pointsOf(wavePath(0.5, 3, 0, true, 7));
  expect(points.slice(0, 2)).toEqual(['120 21', '121.1 21']);
  expect(points.at(-1)).toBe('240 21');
});

// The chart is 240 wide, so the first pair spans 0.192, just within the 0.2 left undrawn.
test.each([
  [0.5, 0.5008],
  [0.6, 0.4],
  [1, 1.05],
])('nothing is drawn from %d to %d', (from, to) => {
  expect(wavePath(from, to, 0, false, 7)).toBe('');
});
