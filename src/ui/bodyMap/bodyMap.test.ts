/*
 * Checks how girths are shown and how labels are kept apart.
 */
import { bodyLabelPositions, displayBodyValue } from './bodyMap';

test.each([
  [' 72,5 ', '72,5'],
  [72.5, '72.5'],
  [undefined, '—'],
  ['0', '—'],
  [-3, '—'],
  ['72 см', '—'],
  ['1,2,3', '—'],
])('the value %p is shown as %s', (value, shown) => {
  expect(displayBodyValue(value)).toBe(shown);
});

// The scale is 0.25. The chest's label would stand at 96.25, but the neck's ends at 95.25 and the
// gap of 4 pushes it to 99.25.
test('labels stand level with their bands, unless the one above is in the way', () => {
  expect(bodyLabelPositions(300).map(({ top }) => top)).toEqual([52.25, 72, 99.25, 150, 197]);
});
