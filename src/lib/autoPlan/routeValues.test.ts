/*
 * Checks how route values are turned into lists, records, texts and meal slots, and that stored
 * fields take the same text form. Unusable input has to end in an empty or missing value, not in
 * an exception.
 */
import {
  hasParamText,
  normalizeMealSlot,
  parseJsonArrayParam,
  parseJsonObjectParam,
  snapshotCacheParam,
} from './routeValues';

/**
 * Decoding the plain JSON first would fail on the lone percent sign after 5 and turn "%20" into a
 * blank, so these names show that plain JSON is left undecoded.
 */
const FOODS = [{ name: 'Творог 5%' }, { name: 'Скидка %20' }];
const JSON_TEXT = JSON.stringify(FOODS);

test.each<[string, unknown, unknown[]]>([
  ['plain JSON with percent signs in its names', JSON_TEXT, FOODS],
  ['percent-encoded JSON', encodeURIComponent(JSON_TEXT), FOODS],
  ['a repeated parameter', [JSON_TEXT, '[1]'], FOODS],
  ['a record', '{}', []],
  ['a broken escape', '%E0%A4%A', []],
  ['nothing', undefined, []],
])('a list is read from %s', (_name, value, list) => {
  expect(parseJsonArrayParam(value)).toEqual(list);
});

test('only a JSON record counts as a record', () => {
  expect(['{"a":1}', 'null', '[1]', '7', ''].map(parseJsonObjectParam)).toEqual([
    { a: 1 },
    null,
    null,
    null,
    null,
  ]);
});

test('a parameter of blanks has no text', () => {
  expect([' ', [], ['', 'x'], undefined, ['0']].map(hasParamText)).toEqual([
    false,
    false,
    false,
    false,
    true,
  ]);
});

test('a stored field reads as it would in the route', () => {
  const snapshot = { title: 'Обед', items: [1], stored_at: 0, contract: null };
  const read = (field: string) => snapshotCacheParam(snapshot, field);
  // Text stays bare and other values become JSON, so a stored 0 is "0" and not missing.
  expect([...Object.keys(snapshot), 'other'].map(read)).toEqual(['Обед', '[1]', '0', undefined, undefined]);
});

// Wording may match inside a longer title; unrecognized text comes back trimmed, in lower case and
// with "ё" as "е".
test.each([
  [' Ужин ', 'dinner'],
  ['Полдник', 'snack'],
  ['Обед 2', 'lunch'],
  ['Breakfast', 'breakfast'],
  ['breakfast_or_first_meal', 'breakfast_or_first_meal'],
  ['Первый приём', 'первый прием'],
  [null, ''],
])('the slot of %p is %p', (value, slot) => {
  expect(normalizeMealSlot(value)).toBe(slot);
});
