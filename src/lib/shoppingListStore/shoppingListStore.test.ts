/*
 * Tests the list store through its public functions, over a disk held in memory that tests can
 * inspect, alter and make fail. Before each test the clock is set, the store is loaded anew and
 * member a is signed in. `relaunch` stands for a restart, so a read after it shows what the disk
 * holds and not what the store remembers. `before` slips an event in front of one disk access,
 * which is how sign-outs and failures are timed.
 */
import { disk, type DiskAccess } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';
import { MINUTE_MS } from '../clock';
import { fullShoppingWeek } from '../family/shoppingWeek.fixture';
import type { JsonRecord } from '../read';
import type { ShoppingListQuery } from './shoppingListQuery';

const NOW = Date.parse('2026-03-11T10:00:00Z');
/**
 * Keys are spelled out here and not imported, so a changed key, which would lose the lists on
 * members' phones, makes these tests fail.
 */
const INDEX_KEY = 'dorvak:shopping-list-store:index:v1';
const PREFIX = 'dorvak:shopping-list-store:snapshot:v1:';
/**
 * The ending `0:1:v2` holds the defaults: week index 0, automatic week on, planner v2.
 */
const FAMILY_KEY = `${PREFIX}acc_a:usr_a:family:family:fam_1:0:1:v2`;

const ownerOf = (who: string) => ({ accountId: `acc_${who}`, userId: `usr_${who}` });
const personal = (requestedWeekIndex = 0, who = 'a') =>
  ({ ...ownerOf(who), context: 'personal', mode: 'mine', requestedWeekIndex }) as const;
const family = { ...ownerOf('a'), context: 'family', mode: 'family', familyId: 'fam_1' } as const;
/**
 * The fixture's week belongs to fam_1. A personal list must name no family, and null reads as
 * none.
 */
const personalWeek = (fields: JsonRecord = {}) => ({ ...fullShoppingWeek(), family_id: null, ...fields });
const familyWeek = (revision: unknown) => ({ ...fullShoppingWeek(), family_plan_revision: revision });

let app: typeof import('./shoppingListStore');

const write = (query: ShoppingListQuery, data: unknown, isCurrent?: () => boolean) =>
  app.writeShoppingListSnapshot({ query, data, isCurrent });
const read = (query: ShoppingListQuery) => app.readShoppingListSnapshot(query);
const update = (change: (data: JsonRecord) => JsonRecord | null, { userId }: ShoppingListQuery = family) =>
  app.updateShoppingListSnapshots(({ user_id }) => user_id === userId, change);
const keptRevision = async () => (await read(family))?.data.family_plan_revision;
const storedKeys = () => [...disk.entries.keys()].filter((key) => key.startsWith(PREFIX));
/** Such as "a2" for member a's third week. */
const storedWeeks = () => storedKeys().map((key) => key.replace(/.*:usr_(\w):personal:mine::(\d).*/, '$1$2'));

/** Only the session changes, so that the store's own checks are all that keeps members apart. */
async function become(who: string | null) {
  // Imported at the call and not at the top, so that it comes from the same module registry as the
  // store that `relaunch` loaded last.
  const { setAuthSession } = await import('../session/authSession');
  const session = { logged_in: true, email_verified: true, user_id: `usr_${who}`, account_id: `acc_${who}` };
  await setAuthSession(who ? session : null);
}

async function relaunch() {
  restartApp();
  app = await import('./shoppingListStore');
}

/** Runs `act` before the next access of this kind to the key. */
function before(kind: DiskAccess['kind'], key: string, act: () => unknown) {
  disk.before = async (access) => {
    if (access.kind !== kind || !access.keys.includes(key)) return;
    // Removed before `act` runs, so that disk accesses made by `act` itself, or later in the test,
    // go through untouched.
    disk.before = () => {};
    await act();
  };
}

const failure = () => Promise.reject(new Error('I/O error'));

/**
 * Changes the disk behind the store's back. It shows only while the store has no copy in memory,
 * so a relaunch has to come first.
 */
function alterStored(key: string, fields: JsonRecord) {
  disk.entries.set(key, JSON.stringify({ ...JSON.parse(disk.entries.get(key) ?? ''), ...fields }));
}

async function writeWeeks(who: string, weeks: number[], fields?: JsonRecord) {
  await become(who);
  for (const week of weeks) {
    // Gives each list its own time. With equal times the order in the index, not the age, would
    // decide which list goes.
    jest.advanceTimersByTime(1);
    expect(await write(personal(week, who), personalWeek(fields))).toBe(true);
  }
}

beforeEach(async () => {
  jest.useFakeTimers({ now: NOW });
  await relaunch();
  await become('a');
});

test('a list is there after a restart, and no reader or writer shares a record with the store', async () => {
  const data = familyWeek(12);
  const written = write(family, data);
  // Emptied before the write is awaited. The full list is still expected below, so the store must
  // take its copy during the call itself, not after a first wait.
  data.items.length = 0;
  expect(await written).toBe(true);
  Object.assign((await read(family))?.data ?? {}, { groups: [] });

  const snapshot = {
    query: { ...family, requestedWeekIndex: 0, autoWeek: true, planner: 'v2' },
    weekKey: '2025-03-03',
    storedAt: NOW,
    data: familyWeek(12),
  };
  expect(await read(family)).toEqual(snapshot);
  await relaunch();
  expect(await read(family)).toEqual(snapshot);
});

// Week -2 is raised to 0 and 2.7 is cut to 2. The user id loses its spaces, and a personal list
// drops its family, which leaves the empty part between the two colons.
test.each<[Partial<ShoppingListQuery>, string]>([
  [{ familyId: 'fam_1', requestedWeekIndex: -2, userId: ' usr_a ' }, '0:1:v2'],
  [{ requestedWeekIndex: 2.7, autoWeek: false, planner: 'v:3' }, '2:0:v%3A3'],
])('the personal query %j is kept as %s', async (fields, ending) => {
  await write({ ...personal(), ...fields }, personalWeek());
  expect(storedKeys()).toEqual([`${PREFIX}acc_a:usr_a:personal:mine::${ending}`]);
});

// Each case breaks one rule. The family list of no family carries a week without a family, so the
// data fits the query and the scope alone can refuse it.
test.each<[string, ShoppingListQuery, unknown]>([
  ['the family list in the mode "mine"', { ...family, mode: 'mine' }, familyWeek(1)],
  ['a personal list in the mode "family"', { ...personal(), mode: 'family' }, personalWeek()],
  ['a family list of no family', { ...family, familyId: '' }, personalWeek()],
  ["another family's list", { ...family, familyId: 'fam_2' }, familyWeek(1)],
  ['a family list as the personal one', personal(), familyWeek(1)],
  ["another member's list", personal(), personalWeek({ user_id: 'usr_b' })],
  ['a list under another account', { ...personal(), accountId: 'acc_b' }, personalWeek()],
  ['a refusal', personal(), personalWeek({ ok: false })],
  ['a list of no week', personal(), personalWeek({ week_key: '' })],
  ['a list without groups', personal(), personalWeek({ groups: null })],
  ['a list that is too long', personal(), personalWeek({ note: 'x'.repeat(750_000) })],
])('%s is not kept', async (_name, query, data) => {
  expect(await write(query, data)).toBe(false);
  expect(storedKeys()).toEqual([]);
});

test("a list is its owner's alone, a guest's included", async () => {
  const guest = { ...personal(), accountId: 'guest:u_1', userId: 'u_1' };
  await write(personal(), personalWeek());
  await become(null);
  expect(await write(guest, personalWeek())).toBe(true);
  expect(await read(personal())).toBeNull();

  await become('a');
  expect(await read(guest)).toBeNull();
  expect(await update((data) => data, guest)).toBe(false);
  expect(await read(personal())).not.toBeNull();
});

// Revision 9 is kept, 7 is behind it, and a second 9 is accepted because equal is not behind. The
// text '8' is compared as a number. A list without a revision cannot be called behind, so it
// replaces the 9.
test('a family list is never replaced by an earlier revision, in whatever order answers come', async () => {
  expect(await Promise.all([9, 7, 9].map((revision) => write(family, familyWeek(revision))))).toEqual([
    true,
    false,
    true,
  ]);
  await relaunch();
  expect(await write(family, familyWeek('8'))).toBe(false);
  expect(await update(() => familyWeek(8))).toBe(false);
  expect(await keptRevision()).toBe(9);
  expect(await write(family, familyWeek(undefined))).toBe(true);
});

test('updates build on one another, and one that declines or throws changes nothing', async () => {
  const raise = (data: JsonRecord) => familyWeek(Number(data.family_plan_revision) + 1);
  expect(await update(raise)).toBe(false);
  await write(family, familyWeek(1));
  jest.advanceTimersByTime(MINUTE_MS);

  // Started together, the updates must still run one after the other: 1 becomes 2, then 3. Had
  // both read revision 1, the result would be 2.
  await Promise.all([update(raise), update(raise)]);
  const second = await read(family);
  expect(second).toMatchObject({ storedAt: NOW + MINUTE_MS, data: familyWeek(3) });

  // Changes the record it was given and then declines with null. The kept list must not show that
  // change.
  expect(await update((data) => Object.assign(data, { ok: false }) && null)).toBe(false);
  await expect(update(() => JSON.parse('broken'))).rejects.toThrow('broken');
  expect(await read(family)).toEqual(second);
});

describe('making room', () => {
  test("a member's fifth list takes their oldest, and the phone's ninth takes the oldest of all", async () => {
    await writeWeeks('b', [0]);
    // Writing week 0 a second time makes it newer than week 1, so the fifth list pushes out week
    // 1.
    await writeWeeks('a', [0, 1, 2, 3, 0, 4]);
    expect(storedWeeks()).toEqual(['b0', 'a0', 'a2', 'a3', 'a4']);

    // Five lists and three of c's make eight. The ninth pushes out b's, the oldest, although b has
    // only that one.
    await writeWeeks('c', [0, 1, 2, 3]);
    expect(storedWeeks()).toEqual(['a0', 'a2', 'a3', 'a4', 'c0', 'c1', 'c2', 'c3']);
  });

  test('a fourth huge list takes the oldest huge one, and an older small one stays', async () => {
    await writeWeeks('b', [0]);
    // Three lists of 700,000 characters fit into the total of 2,500,000 and a fourth does not. The
    // small list of b is older than all of them but still finds room.
    await writeWeeks('a', [0, 1, 2, 3], { note: 'x'.repeat(700_000) });
    expect(storedWeeks()).toEqual(['b0', 'a1', 'a2', 'a3']);
    expect(await read(personal(0))).toBeNull();
  });
});

describe('an answer that goes stale', () => {
  test.each([
    ['before it is queued', 1],
    ['while it waits its turn', 2],
    ['while it is being stored', 3],
  ])('%s leaves the earlier list, also after a restart', async (_name, staleAtQuestion) => {
    await write(family, familyWeek(1));
    let questions = 0;
    // Answers no at the chosen question only. The third comes after the new text is on the disk,
    // so the earlier text has to be written back.
    expect(await write(family, familyWeek(2), () => ++questions !== staleAtQuestion)).toBe(false);

    expect(await keptRevision()).toBe(1);
    await relaunch();
    expect(await keptRevision()).toBe(1);
  });

  test('because its member has left meanwhile leaves nothing on the disk', async () => {
    // The member changes just before the text is written, so the check after the write finds
    // another owner. With no earlier list to put back, the key is removed.
    before('set', FAMILY_KEY, () => become('b'));
    expect(await write(family, familyWeek(1))).toBe(false);
    expect(storedKeys()).toEqual([]);
  });

  test('because its member has left during an update does not change the kept list', async () => {
    await write(family, familyWeek(1));
    before('set', FAMILY_KEY, () => become('b'));
    expect(await update(() => familyWeek(2))).toBe(false);

    // The list can be read by its owner only, so a must be signed in again to see that revision 1
    // is back.
    await become('a');
    expect(await keptRevision()).toBe(1);
  });
});

describe('a disk that cannot be trusted', () => {
  beforeEach(async () => {
    await write(personal(), personalWeek());
    await write(family, familyWeek(9));
    // Empties the store's memory, so that the reads below reach the disk.
    await relaunch();
  });

  test.each([
    ['the index', INDEX_KEY],
    ['the list', FAMILY_KEY],
  ])('a failed read of %s loses nothing and lets no earlier revision in', async (_name, key) => {
    // A read answers a failing disk with null, while a write passes the error on. Taking the
    // failure for an absent list would let revision 7 replace 9.
    before('get', key, failure);
    expect(await read(family)).toBeNull();
    before('get', key, failure);
    await expect(write(family, familyWeek(7))).rejects.toThrow('I/O error');

    expect(await keptRevision()).toBe(9);
    expect(await read(personal())).not.toBeNull();
  });

  test('a failed write reaches its caller and leaves the earlier list', async () => {
    before('set', FAMILY_KEY, failure);
    await expect(write(family, familyWeek(10))).rejects.toThrow('I/O error');
    expect(await keptRevision()).toBe(9);
  });

  test.each(['{"schema_ver', '{"schema_version":2,"entries":[]}'])(
    'the index %s takes every list with it',
    async (text) => {
      disk.entries.set(INDEX_KEY, text);
      expect(await read(family)).toBeNull();
      expect([...disk.entries.keys()]).toEqual(['velmo.auth.session']);
    },
  );

  test("an index entry that names somebody else's key is ignored, and that key left alone", async () => {
    // Both lists have the same time, and then the one written last stands first, so the altered
    // entry is the family's. Ignored, it also leaves the family list's own key on the disk.
    const [entry, ...others] = JSON.parse(disk.entries.get(INDEX_KEY) ?? '').entries;
    alterStored(INDEX_KEY, { entries: [{ ...entry, storage_key: 'velmo.auth.session' }, ...others] });
    await app.clearShoppingListSnapshotsForAccountUser(ownerOf('a'));
    expect([...disk.entries.keys()]).toEqual(expect.arrayContaining(['velmo.auth.session', FAMILY_KEY]));
  });

  // A clock may run a little ahead, so 4 minutes pass and 6 do not, and age alone removes nothing.
  // A list that fails is deleted by the read that finds it, and the personal list stays.
  test.each([
    ['dated 4 minutes ahead', { stored_at: NOW + 4 * MINUTE_MS }, true],
    ['a year old', { stored_at: NOW - 525_600 * MINUTE_MS }, true],
    ['dated 6 minutes ahead', { stored_at: NOW + 6 * MINUTE_MS }, false],
    ['of another version', { schema_version: 2 }, false],
    ['of another member', { user_id: 'usr_b' }, false],
    ['with broken rows', { data: { ...familyWeek(9), items: null } }, false],
  ])('a stored list %s is judged alone', async (_name, fields, stays) => {
    alterStored(FAMILY_KEY, fields);
    expect((await read(family)) !== null).toBe(stays);
    expect(disk.entries.has(FAMILY_KEY)).toBe(stays);
    expect(await read(personal())).not.toBeNull();
  });

  test('a slow read that finds a broken list does not take the new one with it', async () => {
    disk.entries.set(FAMILY_KEY, '{"sche');
    let written = Promise.resolve(false);
    // The hook starts the write without waiting for it. Waiting could block for good, since the
    // write may be queued behind the very read that is held up here.
    before('get', FAMILY_KEY, () => void (written = write(family, familyWeek(10))));
    expect(await read(family)).toBeNull();
    expect(await written).toBe(true);
    expect(await keptRevision()).toBe(10);
  });

  // Keys are normally found by listing the disk, and from the index when listing fails. Each case
  // cuts off one way, and the session's key must survive both.
  test.each<DiskAccess['kind']>(['get', 'keys'])(
    'clearing all works while every "%s" fails',
    async (kind) => {
      disk.before = (access) => (access.kind === kind ? failure() : undefined);
      await app.clearAllShoppingListSnapshots();
      expect([...disk.entries.keys()]).toEqual(['velmo.auth.session']);
    },
  );
});

test("one list, or one member's lists, can be removed whoever is signed in", async () => {
  await writeWeeks('a', [0, 1]);
  await writeWeeks('b', [0, 1]);
  await become(null);

  await app.removeShoppingListSnapshot(personal(0, 'b'));
  await app.clearShoppingListSnapshotsForAccountUser(ownerOf('a'));

  expect(storedWeeks()).toEqual(['b1']);
  // Signed in again, so that null means the list is gone and not that its reader was refused.
  await become('a');
  expect(await read(personal())).toBeNull();
});
