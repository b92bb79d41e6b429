/*
 * Checks where the seven-day window starts for anchors inside, near the end of and outside the
 * rows.
 */
import { selectRollingPlanWindow } from './rollingWindow';

const rowsOf = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ ymd: `2025-03-${10 + index}` }));

// 2025-03-22 is at index 12 of 14, but the start stops at 14 - 7 = 7.
test.each([
  [5, '2025-03-12', 0, 5],
  [14, '2025-03-13T08:00', 3, 7],
  [14, '2025-03-22', 7, 7],
  [14, '2025-04-01', 0, 7],
  [14, null, 0, 7],
])('of %i days, the window anchored at %s begins at day %i and holds %i', (count, anchor, first, size) => {
  const rows = rowsOf(count);
  const shown = rows.map((day, sourceIndex) => ({ day, sourceIndex })).slice(first, first + size);
  expect(selectRollingPlanWindow(rows, anchor)).toEqual(shown);
});
