/*
 * Checks the decoder of the compact shopping week from three sides: a sound week regains its named
 * sources, an answer that isn't compact comes back as it is, and a compact week with any listed
 * defect is refused. Each bad case changes one thing in a sound week, so a failing case points at
 * the check that was lost.
 */
import { decodeFamilyWeekShoppingMobileCompact as decode } from './compactShoppingWeek';
import { compactShoppingWeek as compact, fullShoppingWeek } from './shoppingWeek.fixture';

/**
 * Written out here and not imported, so that a changed code in the decoder fails these tests.
 */
const INVALID = 'family_week_shopping_mobile_compact_decode_invalid';
const names = compact().mobile_compact_metadata.source_fields;
const nulls = (count: number) => Array<null>(count).fill(null);

/** A week of one row and one source by its counts, so that only the given groups can be at fault. */
const withGroups = (groups: unknown) => ({
  ...compact({ items_count: 1, sources_count: 1 }),
  items_count: 1,
  groups,
});
/**
 * Wraps one source in one row of one group, which agrees with the counts that `withGroups`
 * declares.
 */
const withSource = (source: unknown) => withGroups([{ items: [{ sources: [source] }] }]);

test('a compact week gives the rows of the full one and is itself left as it was', () => {
  const answer = compact();
  // A second `compact()` gives the expected fields, so that only the groups may differ from what
  // was sent.
  expect(decode(answer)).toStrictEqual({ ...compact(), groups: fullShoppingWeek().groups });
  // The decoder must build new groups: filling in the names in place would alter the caller's
  // answer.
  expect(answer).toStrictEqual(compact());
});

test('a source may have no values and a week no groups', () => {
  // Null stands for an absent field, so 23 nulls give a source with no keys and not one with 23
  // null values.
  expect(decode(withSource(nulls(23))).groups).toStrictEqual([{ items: [{ sources: [{}] }] }]);
  // Zero rows are sound as long as both row counts and the source count say 0 too.
  const empty = { ...compact({ items_count: 0, sources_count: 0 }), items_count: 0, groups: [] };
  expect(decode(empty)).toEqual(empty);
});

// Compared with `toBe`, because the very same value must come back, not a copy of it. Another
// `response_contract` belongs here and not among the refusals: only a week that claims the known
// contract is held to its rules.
test.each([[null], [7], [[]], [fullShoppingWeek()], [{ ...compact(), response_contract: 'compact_v2' }]])(
  'an answer in any other form passes untouched (%#)',
  (answer) => expect(decode(answer)).toBe(answer),
);

// The header cases come first, then the shape of groups, rows and tuples, then the counts. A
// record with a `length` of 23 is there because the length alone doesn't make a tuple.
test.each([
  ['a flat list', { ...compact(), items: [{}] }],
  ['no word of the omitted items', { ...compact(), items_omitted_from_compact: undefined }],
  ['its rows somewhere else', { ...compact(), compact_items_source: 'items' }],
  ['no metadata', { ...compact(), mobile_compact_metadata: null }],
  ['metadata of another contract', compact({ contract: 'compact_v2' })],
  ['another encoding', compact({ source_encoding: 'tuple_v2' })],
  ['the names in another order', compact({ source_fields: [...names].reverse() })],
  ['a 24th name', compact({ source_fields: [...names, 'price'] })],
  ['no list of groups', withGroups({})],
  ['a group that is null', withGroups([null])],
  ['a row without sources', withGroups([{ items: [{}] }])],
  ['a tuple of 22', withSource(nulls(22))],
  ['a tuple of 24', withSource(nulls(24))],
  ['a record for a tuple', withSource({ length: 23 })],
  ['a count sent as text', { ...compact(), items_count: '3' }],
  ['its sources counted in text', compact({ sources_count: '5' })],
  ['a row too few', compact({ items_count: 4 })],
  ['a source too few', compact({ sources_count: 6 })],
])('a compact week with %s is refused whole', (_, answer) => {
  // The code is expected both as the message and as `code`, so a caller can tell this failure by
  // either.
  expect(() => decode(answer)).toThrow(expect.objectContaining({ message: INVALID, code: INVALID }));
});
