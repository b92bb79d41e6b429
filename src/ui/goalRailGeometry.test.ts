/*
 * Checks the over-goal threshold and the rail positions that build on it.
 */
import { goalRailGeometry } from './goalRailGeometry';
import { isOverGoal } from './isOverGoal';

// 77 of 70 is exactly 110 %, where a rounding error in the product could tip the comparison. A
// goal of zero or less is never exceeded.
test.each([
  [2200, 2000, false],
  [2201, 2000, true],
  [77, 70, false],
  [500, 0, false],
  [500, -10, false],
])('%d against a goal of %d is over it: %s', (value, goal, over) => {
  expect(isOverGoal(value, goal)).toBe(over);
});

// Positions run from 4 to 96. Just over, the ratio 1.12 is raised to 1.16 for the scale: the
// marker lies at 4 + 92 / 1.16 = 83.31 and the value at 4 + 92 * 1.12 / 1.16 = 92.83. At twice the
// goal the scale stops at 1.34, so the marker goes no further left than 72.66. A value at 7.68 has
// no dot, which needs more than 8.
test.each`
  name                                | current  | target       | risk     | marker   | fill     | end      | overflow | hasDot
  ${'half way'}                       | ${'50'}  | ${100}       | ${true}  | ${96}    | ${50}    | ${50}    | ${false} | ${true}
  ${'barely begun'}                   | ${4}     | ${100}       | ${true}  | ${96}    | ${7.68}  | ${7.68}  | ${false} | ${false}
  ${'at exactly 110 %'}               | ${110}   | ${100}       | ${true}  | ${96}    | ${96}    | ${96}    | ${false} | ${true}
  ${'just over'}                      | ${112}   | ${100}       | ${true}  | ${83.31} | ${83.31} | ${92.83} | ${true}  | ${true}
  ${'well over'}                      | ${120}   | ${100}       | ${true}  | ${80.67} | ${80.67} | ${96}    | ${true}  | ${true}
  ${'at twice the goal'}              | ${200}   | ${100}       | ${true}  | ${72.66} | ${72.66} | ${96}    | ${true}  | ${true}
  ${'over a goal that is no risk'}    | ${150}   | ${100}       | ${false} | ${96}    | ${96}    | ${96}    | ${false} | ${true}
  ${'without a goal'}                 | ${150}   | ${undefined} | ${true}  | ${96}    | ${4}     | ${4}     | ${false} | ${false}
  ${'with a negative value and goal'} | ${-150}  | ${-100}      | ${true}  | ${96}    | ${4}     | ${4}     | ${false} | ${false}
  ${'whose value is no number'}       | ${'abc'} | ${100}       | ${true}  | ${96}    | ${4}     | ${4}     | ${false} | ${false}
`('a rail $name', ({ current, target, risk, marker, fill, end, overflow, hasDot }) => {
  // The table's positions are rounded to two decimals, so they are compared loosely and the flags
  // exactly.
  expect(goalRailGeometry(current, target, risk)).toEqual({
    markerX: expect.closeTo(marker),
    fillX: expect.closeTo(fill),
    valueX: expect.closeTo(end),
    overflow,
    hasDot,
  });
});
