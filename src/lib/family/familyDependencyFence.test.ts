/*
 * Checks how a fence is read from unchecked data and how two fences are compared.
 */
import { fenceOf } from './familyDependencyFence.fixture';
import { familyDependencyFenceAtLeast, normalizeFamilyDependencyFence } from './familyDependencyFence';

// Null and the empty text count as 0, while `undefined` voids the fence. `true` isn't converted to
// 1, and 2 ** 53 is just past the safe integers.
test.each([
  ['7', 7],
  [null, 0],
  ['', 0],
  [undefined, null],
  [-1, null],
  [1.5, null],
  ['seven', null],
  [true, null],
  [2 ** 53, null],
])('a counter given as %p reads as %p, and one that is no counter voids the fence', (given, read) => {
  // The extra `note` must not survive, and one bad counter voids the four good ones.
  const fence = normalizeFamilyDependencyFence({ ...fenceOf(3), inventory_revision: given, note: 'extra' });
  expect(fence).toEqual(read === null ? null : fenceOf(3, read));
});

// Plan 2 is ahead of 1 but inventory 0 is behind 1, so neither fence covers the other; a fence
// does cover its equal.
test('each of two fences can be ahead of the other', () => {
  expect(familyDependencyFenceAtLeast(fenceOf(2, 0), fenceOf(1, 1))).toBe(false);
  expect(familyDependencyFenceAtLeast(fenceOf(1, 1), fenceOf(2, 0))).toBe(false);
  expect(familyDependencyFenceAtLeast(fenceOf(2, 1), fenceOf(2, 1))).toBe(true);
});
