import { createHash } from 'node:crypto';

/** Gives a place in a list of that length, the same one for the same seed. */
export type Pick = <Item>(items: readonly Item[]) => Item;

interface Place {
  holder: Record<string, unknown>;
  key: string;
}

const WRONG_VALUES = [
  undefined,
  null,
  true,
  '',
  'нечто',
  'я'.repeat(5_000),
  0,
  -1,
  1e300,
  [],
  [null],
  ['нечто', 7],
  {},
  { value: { value: 'нечто' } },
];

export function createPick(seed: string): Pick {
  let turn = 0;
  return (items) => {
    const digest = createHash('sha256').update(`${seed}/${turn++}`).digest();
    return items[digest.readUInt32BE() % items.length]!;
  };
}

/** Every field of the answer by its path; those of a list's entries share one, so that a long list isn't favoured. */
function placesIn(holder: object, path = '', found = new Map<string, Place[]>()): Map<string, Place[]> {
  for (const [key, value] of Object.entries(holder)) {
    const ownPath = path + (Array.isArray(holder) ? '[]' : `.${key}`);
    found.set(ownPath, [...(found.get(ownPath) ?? []), { holder: holder as Place['holder'], key }]);
    if (value && typeof value === 'object') placesIn(value, ownPath, found);
  }
  return found;
}

/** Damages an answer's text, always the same way for the same picks, and says how. */
export function damage(text: string, pick: Pick): { text: string; how: string } {
  const kind = pick(['page', 'half', ...Array<'field'>(18).fill('field')]);
  if (kind === 'page') return { text: '<!doctype html><html><body>Wi-Fi</body></html>', how: 'a page' };
  if (kind === 'half') return { text: text.slice(0, text.length / 2), how: 'half of it' };

  const answer = { body: JSON.parse(text) };
  const [path, places] = pick([...placesIn(answer)]);
  // An answer about another member isn't damaged, and rightly ends a session.
  const values = path.endsWith('user_id')
    ? WRONG_VALUES.filter((value) => typeof value !== 'string')
    : WRONG_VALUES;
  const value = pick(values);
  for (const { holder, key } of pick([places, [pick(places)]])) holder[key] = value;
  const count = places.length > 1 ? ` (of ${places.length})` : '';
  return {
    text: JSON.stringify(answer.body) ?? '',
    how: `${path}${count} = ${JSON.stringify(value)?.slice(0, 40)}`,
  };
}
