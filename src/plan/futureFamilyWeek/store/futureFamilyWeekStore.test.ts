/*
 * Runs the store against an in-memory disk, from publishing a week to finding it again after a
 * restart. The cases cover which copies are kept, hidden, thrown away or pushed out, and what is
 * shown when the disk fails. The last ones hold back a disk read while the week changes in memory,
 * to prove that the late result does not win. Tests inspect the disk only after persistence has
 * finished.
 */
import { fenceOf } from '@/lib/family/familyDependencyFence.fixture';
import { disk, keyValueStore } from '@/platform/keyValueStore.memory';
import { addDays } from '@/lib/localDay';
import { type JsonRecord, readRecord } from '@/lib/read';
import { createFutureFamilyWeekStore, type FutureFamilyWeekStore } from './futureFamilyWeekStore';
import { annaOn, identityOf, MONDAY, SUNDAY_BEFORE, weekOf } from './futureWeek.fixture';
import type { FutureFamilyWeekIdentity } from './futureWeekIdentity';
import { prepareFutureFamilyWeekPublish } from './publishDecision';

const INDEX_KEY = 'dorvak:future-family-week:index:v1';
const lookup = { identity: identityOf(), minimumFence: fenceOf(5), todayYmd: SUNDAY_BEFORE };

let store: FutureFamilyWeekStore;
/**
 * A new store over the same disk: what was in memory is gone, while the stored entries remain.
 */
const restart = () => (store = createFutureFamilyWeekStore(keyValueStore));
beforeEach(() => void restart());

/**
 * Goes through the real publish decision, so the fields must form an acceptable week. The minimum
 * fence of 0 keeps the freshness check out of the way, and `now` becomes the copy's `stored_at`.
 */
function publish(
  fields: JsonRecord = {},
  {
    identity = identityOf(),
    etag = '"one"',
    now = 1000,
  }: { identity?: FutureFamilyWeekIdentity; etag?: string; now?: number } = {},
) {
  const decision = prepareFutureFamilyWeekPublish({
    requestedIdentity: identity,
    activeIdentity: identity,
    response: weekOf(fields, identity),
    minimumFence: fenceOf(0),
    todayYmd: SUNDAY_BEFORE,
  });
  return store.publish({ decision, etag, now });
}

const copyKeys = () => [...disk.entries.keys()].filter((key) => key !== INDEX_KEY);
const storedCopies = () => copyKeys().map((key) => JSON.parse(disk.entries.get(key) ?? ''));

/** Holds back the reading of a copy until the returned function is called. */
async function whileReadingCopy<Result>(read: () => Promise<Result>) {
  let release = () => {};
  // Reads of the index pass freely. The first read of a copy resolves `reached` and then waits for
  // `release`, which lets a test act exactly between the start and the end of a read.
  const reached = new Promise<void>((arrive) => {
    disk.before = ({ kind, keys }) => {
      if (kind !== 'get' || keys[0] === INDEX_KEY) return undefined;
      arrive();
      return new Promise<void>((resolve) => (release = resolve));
    };
  });
  // The read must start before `reached` is awaited, since only the read can resolve it.
  const result = read();
  await reached;
  return () => {
    release();
    return result;
  };
}

test('a published week is there at once, and the same after a restart', async () => {
  const { state, persisted } = publish();
  // The request token is no part of what identifies a held week, so another request gets the very
  // same state object.
  expect(store.getState(identityOf({ requestToken: 'another request' }))).toBe(state);
  expect(await persisted).toBe(true);
  // The key ends in the fence and the strategy revision, so copies of one week with different
  // fences have different keys.
  expect(copyKeys().map(decodeURIComponent)).toEqual([
    expect.stringMatching(/^dorvak:future-family-week:snapshot:v1:\[.+,"\[5,0,0,0,0\]","strategy_1"\]$/),
  ]);

  restart();
  expect(await store.hydrate(lookup)).toMatchObject({
    status: 'ready_cached',
    snapshot: { source: 'persisted', etag: '"one"', storedAt: 1000, rows: state.snapshot?.rows },
  });
});

test('a newer copy of a week takes the place of the older one', async () => {
  publish();
  // Fence 6 gives the copy a new key, so it does not simply overwrite the old entry. One remaining
  // copy shows that the older one was removed.
  await publish({ family_dependency_fence: fenceOf(6) }).persisted;
  expect(storedCopies()).toMatchObject([{ family_dependency_fence: fenceOf(6) }]);
});

test.each([
  ['behind the current week', { minimumFence: fenceOf(5, 1) }],
  ['of another strategy', { expectedViewerStrategyRevision: 'strategy_2' }],
  ['of another viewer', { identity: identityOf({ userId: 'boris' }) }],
])('a copy %s is neither shown nor removed', async (_, change) => {
  // These copies are sound and merely do not fit what is asked for now, so they stay on the disk
  // for a lookup that they do fit.
  await publish().persisted;
  expect(await store.hydrate({ ...lookup, ...change })).toMatchObject({ status: 'empty', hydrated: true });
  await store.waitForPersistence();
  expect(copyKeys()).toHaveLength(1);
});

test.each<[string, (copy: JsonRecord) => JsonRecord | string]>([
  ['cut short', (copy) => JSON.stringify(copy).slice(0, -9)],
  ['of another schema', (copy) => ({ ...copy, schema_version: 2 })],
  [
    "another member's",
    (copy) => ({ ...copy, payload: { ...readRecord(copy.payload), viewer_user_id: 'boris' } }),
  ],
  ['at odds with its own week', (copy) => ({ ...copy, viewer_strategy_display_mode: 'adaptive' })],
  [
    'not the one its key names',
    (copy) => {
      // Copy and payload get the same fence, so the copy agrees with itself. Only its key, which
      // still says fence 5, gives it away.
      const fence = { family_dependency_fence: fenceOf(6) };
      return { ...copy, ...fence, payload: { ...readRecord(copy.payload), ...fence } };
    },
  ],
])('a stored copy that is %s is thrown away', async (_, spoil) => {
  await publish().persisted;
  const spoilt = spoil(storedCopies()[0]);
  // With a single copy on the disk, `join` yields just its key.
  disk.entries.set(copyKeys().join(), typeof spoilt === 'string' ? spoilt : JSON.stringify(spoilt));

  restart();
  expect((await store.hydrate(lookup)).snapshot).toBeNull();
  await store.waitForPersistence();
  // The index entry has to go along with the copy, or it would point at nothing.
  expect([...disk.entries]).toEqual([[INDEX_KEY, '{"schema_version":1,"entries":[]}']]);
});

const weekOfFamily = (familyId: string, sourceWeekIndex = 4) =>
  identityOf({ familyId, sourceWeekIndex, targetWeekIndex: sourceWeekIndex + 1 });

// Each row goes one copy past a limit: seven families where six fit, three weeks where two fit,
// and three copies of over 1.2 million characters, which make more than 3.6 million, while two
// stay near 2.4.
test.each([
  ['six on the phone', [...'abcdefg'].map((family) => weekOfFamily(family)), 0],
  ['two of one viewer and family', [1, 2, 3].map((week) => weekOfFamily('a', week)), 0],
  ['3.5 million characters', [...'abc'].map((family) => weekOfFamily(family)), 1_200_000],
])('beyond %s the oldest copy goes', async (_, identities, chars) => {
  // The publishes follow one another without waiting for the disk, and the rising `now` values fix
  // which copy is the oldest.
  identities.forEach((identity, index) => publish({ note: 'x'.repeat(chars) }, { identity, now: index + 1 }));
  await store.waitForPersistence();
  expect(storedCopies().map((copy) => copy.stored_at)).toEqual(
    identities.map((_, index) => index + 1).slice(1),
  );
});

// 1.5 million characters are well below the limit for all copies together, so this row meets a
// limit on the single copy. The 1.2 million of the test above still fit.
test.each([
  ['is too large', 1_500_000, () => {}],
  ['meets a full disk', 0, () => Promise.reject(new Error('disk is full'))],
])('a week that %s is shown from memory', async (_, chars, before) => {
  disk.before = before;
  expect(await publish({ note: 'x'.repeat(chars) }).persisted).toBe(false);
  expect(store.getState(lookup.identity)).toMatchObject({
    status: 'ready_cached',
    persistenceError: 'future_family_snapshot_not_persisted',
  });
  // Neither a copy nor an index entry may be left behind by a write that failed.
  expect(disk.entries.size).toBe(0);
});

test('"not modified" renews the held copy and keeps its tag, and is of no use without one', async () => {
  expect(store.confirmNotModified({ lookup })).toBeNull();

  publish();
  // The null tag stands for an answer that brought none. The old tag must survive it, or the next
  // request could not be conditional. Only `validated_at` moves to 2000; the copy keeps its age.
  await store.confirmNotModified({ lookup, etag: null, now: 2000 })?.persisted;
  expect(storedCopies()).toMatchObject([{ stored_at: 1000, validated_at: 2000 }]);
  expect(store.conditionalHeaders(lookup)).toEqual({ 'If-None-Match': '"one"' });
});

// A line break inside a tag would start a new header line when it is sent back. Without a usable
// tag the next request is unconditional.
test.each(['"a"\r\nX: 1', 'x'.repeat(513)])('a tag that cannot be sent back is not kept', (etag) => {
  publish({}, { etag });
  expect(store.conditionalHeaders(lookup)).toEqual({});
});

test('a failed refresh leaves the week that was held', () => {
  const { snapshot } = publish().state;
  expect(store.beginRefresh(lookup.identity).status).toBe('refreshing_cached');
  // The error's code is recorded rather than its message, and the status returns to what it was
  // before the refresh.
  expect(store.failRefresh(lookup.identity, { code: 'HTTP_500', message: 'Ошибка' })).toMatchObject({
    status: 'ready_cached',
    snapshot,
    refreshError: 'HTTP_500',
  });
});

// The handed-over week is good for its seven days: Monday plus 6 still finds it, Monday plus 7
// does not. A changed set of members rules it out even on a valid day.
test.each([
  ['its first day', annaOn(MONDAY), 'promoted_display_pending_current'],
  ['its last day', annaOn(addDays(MONDAY, 6)), 'promoted_display_pending_current'],
  ['the day after it', annaOn(addDays(MONDAY, 7)), 'empty'],
  ['a day with other members', { ...annaOn(MONDAY), activeMemberUserIds: ['anna', 'vera'] }, 'empty'],
])('a week seen early, looked for after a restart on %s', async (_, moment, status) => {
  await publish().persisted;
  restart();
  expect((await store.hydrateHandoff(moment)).status).toBe(status);
});

test('a slow reading of the disk does not replace a week published meanwhile', async () => {
  await publish().persisted;
  restart();
  const finish = await whileReadingCopy(() => store.hydrate(lookup));
  // The disk holds fence 5 while memory now has fence 6. The finished read must return the
  // published state object itself, not one rebuilt from the older copy.
  const { state } = publish({ family_dependency_fence: fenceOf(6) });

  expect(await finish()).toBe(state);
});

test.each<[string, () => unknown]>([
  ['discarded', () => store.discard(lookup.identity)],
  ['erased with the account', () => store.resetMemory()],
])('a slow reading of the disk does not bring back a week %s meanwhile', async (_, forget) => {
  await publish().persisted;
  restart();
  const finish = await whileReadingCopy(() => store.hydrateHandoff(annaOn(MONDAY)));
  // The copy has to outlast the reading, as it does on a phone whose calls run in order.
  const held = disk.before;
  // The removal never completes, so the held read still finds the copy. The week can then stay
  // away only because the store remembers that it was forgotten, not because the disk was already
  // empty.
  disk.before = (access) => (access.kind === 'remove' ? new Promise(() => {}) : held(access));
  forget();

  await finish();
  expect(store.getState(lookup.identity).snapshot).toBeNull();
});
