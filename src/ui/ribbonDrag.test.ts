/*
 * Feeds the dragged fraction into the release rule, as a real drag would.
 */
import { draggedFraction, opensOnRelease } from './ribbonDrag';

// 84 of 200 is exactly the threshold, 0.42; an unmeasured panel counts as 120, so 48 gives 0.4.
test.each([
  ['a slow pull past the threshold', 0, -84, 200, 0, true],
  ['a slow pull short of it', 0, -80, 200, -0.2, false],
  ['the same share of a panel not yet measured', 0, -48, 0, 0, false],
  ['a short flick up', 0, -10, 200, -0.3, true],
  ['a short flick down', 1, 10, 200, 0.3, false],
])('where the ribbon comes to rest after %s', (_, start, movement, height, speed, opens) => {
  expect(opensOnRelease(draggedFraction(start, movement, height), speed)).toBe(opens);
});
