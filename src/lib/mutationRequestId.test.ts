import { boundedMutationRequestId, makeMutationRequestId } from './mutationRequestId';

test('an id that the service can take is only trimmed, and a blank one is refused', () => {
  expect(boundedMutationRequestId('mark', ` ${'a'.repeat(128)} `)).toBe('a'.repeat(128));
  expect(() => boundedMutationRequestId('mark', '  ')).toThrow('mutation_request_id_required');
});

test('a longer id keeps its end behind a digest that later builds must repeat', () => {
  expect(boundedMutationRequestId('mark', `${'a'.repeat(126)}xyz`)).toBe(
    `mark:0zg142e1e5h7c2:${'a'.repeat(105)}xyz`,
  );
});

test('long ids that differ only in what is cut off stay different', () => {
  const [one, other] = ['1', '2'].map((start) => boundedMutationRequestId('mark', start + 'a'.repeat(200)));
  expect(one).not.toBe(other);
});

test.each([
  ['  ', 'mutation'],
  [' моя family: list-1 ', '_family_list-1'],
  ['remaining_meal_rebalance_apply', 'remaining_meal_rebalance'],
])('the prefix %p is written %p', (prefix, cleaned) => {
  const id = boundedMutationRequestId(prefix, 'a'.repeat(129));
  expect([id.split(':')[0], id.length]).toEqual([cleaned, 128]);
});

test('the same change made twice in one millisecond gets two ids', () => {
  jest.useFakeTimers({ now: 36 ** 7 });
  const [one, other] = [1, 2].map(() => makeMutationRequestId('mark', [' oats ', null, 0]));
  expect(one).toMatch(/^mark:10000000_[0-9a-z]{10}:oats::0$/);
  expect(other).not.toBe(one);
  expect(makeMutationRequestId('mark', ['a'.repeat(200)])).toHaveLength(128);
});
