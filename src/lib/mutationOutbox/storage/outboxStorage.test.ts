/*
 * Drives the outbox's exported functions against an in-memory key-value store and checks both what
 * they return and what text is left on the disk. State is shared in three places: the disk's
 * entries, the hook `disk.before` that makes chosen calls fail, and the value the outbox itself
 * remembers between calls. Because changes may build on that remembered value, a test that alters
 * the disk directly has to read through the outbox before it changes anything. Time is faked, so
 * retention, expiry and ordering can be checked to the millisecond.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { DAY_MS, HOUR_MS } from '../../clock';
import {
  acceptedOperationOf,
  ACTOR,
  altered,
  deltaFor,
  familyRebuild,
  familyRemoval,
  familyReplacement,
  mealRebalance,
  operationOf,
  personalPurchase,
  receiptFor,
  recipePatch,
} from '../mutations.fixture';
import type { MutationOperation } from '../operation';
import {
  acceptStoredFamilyPlanMutationReceipt as accept,
  acknowledgeStoredFamilyPlanMutation as acknowledge,
  clearAllStoredMutationOutboxes,
  enqueueStoredMutation as enqueue,
  pruneStoredMutationOutbox,
  readMutationOutbox,
  removeStoredMutation,
  updateStoredMutation,
} from './outboxStorage';

const USER = ACTOR.user_id;
/**
 * Spelled out instead of built with `outboxKey`, so a change of the stored key format fails here.
 * The tail has to equal `ACTOR.user_id`.
 */
const KEY = 'dorvak:mutation-outbox:v1:usr_solo';
const INDEX_KEY = 'dorvak:mutation-outbox:index:v1';
const NOW = Date.parse('2025-03-04T10:00:00Z');

const mark = (item: string, fields?: Partial<MutationOperation>) =>
  operationOf(personalPurchase(item), fields);
const read = async () => (await readMutationOutbox(USER)).operations;
const ids = (operations: MutationOperation[]) => operations.map(({ op_id }) => op_id);
/**
 * The raw stored value, without the filtering that a read applies, so it still shows ended
 * operations that `read` leaves out. Null when the key has no entry.
 */
const stored = () => JSON.parse(disk.entries.get(KEY) ?? 'null');

/** Puts the operations on the disk, created in the given order, and has the outbox take notice. */
async function seed(operations: MutationOperation[], fields = {}) {
  // Reading sorts by creation time, so each operation gets its own millisecond: the first is at
  // NOW - 100, the third at NOW - 98. A `created_at_ms` set by the test is overwritten.
  const ordered = operations.map((operation, place) => ({ ...operation, created_at_ms: NOW - 100 + place }));
  // `fields` is spread last, so a test can replace the schema version, the owner or the
  // operations' surroundings, such as the revision heads.
  disk.entries.set(
    KEY,
    JSON.stringify({ schema_version: 1, ...ACTOR, generation: 0, operations: ordered, ...fields }),
  );
  // Changes start from the remembered snapshot when it belongs to the same user. Without this read
  // they would build on what was seen before the seeding and write over it.
  await read();
}

/**
 * Compares the whole stored text before and after, so a refusal that still altered the outbox
 * would fail. It looks at the entries directly and therefore also works while reads are made to
 * fail.
 */
async function expectRefusal(task: () => Promise<unknown>, error: object) {
  const before = disk.entries.get(KEY);
  await expect(task()).rejects.toMatchObject(error);
  expect(disk.entries.get(KEY)).toBe(before);
}

beforeEach(async () => {
  jest.useFakeTimers({ now: NOW });
  // The outbox's memory outlives a test, so this read brings it in line with the disk. It comes
  // after the clock is set because an empty snapshot is stamped with the current time.
  await read();
});

describe('reading', () => {
  test.each([
    ['another schema', () => seed([mark('oats')], { schema_version: 2 })],
    ["another user's", () => seed([mark('oats')], { user_id: 'usr_ward' })],
    ['no JSON', () => disk.entries.set(KEY, '{"schema_')],
  ])('a value that is %s reads as empty and is replaced by the next write', async (_, spoil) => {
    // The broken JSON is put on the disk without a read, unlike the two seeded cases; the read
    // that follows is what replaces the remembered value.
    await spoil();
    expect(await read()).toEqual([]);
    const { operations } = await enqueue(mark('milk'));
    expect(stored().operations).toEqual(operations);
  });

  test('an invalid or foreign operation is dropped without its neighbours', async () => {
    const [first, last] = [mark('oats'), mark('milk')];
    // The first is refused by validation while decoding. The others differ from the snapshot in
    // generation (1 against 0), account or user, which `normalizeSnapshot` filters out.
    const spoilt = [
      { request_id: null },
      { 'actor.generation': 1 },
      { 'actor.account_id': 'acc_other' },
      { 'actor.user_id': 'usr_ward', 'payload.user_id': 'usr_ward' },
    ].map((changes) => altered(mark('rice'), changes));
    await seed([first, ...spoilt, last]);
    expect(ids(await read())).toEqual(ids([first, last]));
  });

  // A pending copy ranks 2 and an accepted one 4, so the later copy wins. Replacing a value in a
  // Map keeps the key's original position, which is why the accepted copy comes before the milk.
  test('of two copies of a family request the accepted one stays, in the place of the first', async () => {
    const request = familyReplacement();
    const [between, accepted] = [mark('milk'), acceptedOperationOf(request)];
    await seed([operationOf(request), between, accepted]);
    expect(ids(await read())).toEqual(ids([accepted, between]));
  });

  // The delta is checked apart from the operation: a bad one becomes null, while the accepted
  // status, which records what the server took, is kept.
  test('an accepted operation outlives its spoilt delta', async () => {
    await seed([altered(acceptedOperationOf(familyReplacement()), { 'accepted_delta.week_index': 9 })]);
    expect(await read()).toMatchObject([{ status: 'receipt_accepted', accepted_delta: null }]);
  });

  test('an ended operation goes after a day or at its expiry, unless it is of the personal plan', async () => {
    // Retention is 24 hours and an operation stays only while its limit is later than now. Failed
    // 23 hours ago, it has an hour left; failed 24 hours ago, its limit is exactly NOW and it
    // goes. With an expiry as well the earlier limit counts, so `both` goes although it failed
    // only an hour ago.
    const failed = (hoursAgo: number) =>
      ({ status: 'failed', terminal_at_ms: NOW - hoursAgo * HOUR_MS }) as const;
    const expired = { expires_at_ms: NOW };
    const staying = [
      mark('waiting'),
      mark('failed lately', failed(23)),
      mark('expired, and not yet told of', expired),
      acceptedOperationOf(familyReplacement(), expired),
      operationOf(recipePatch(), { ...failed(72), ...expired }),
    ];
    await seed([...staying, mark('old', failed(24)), mark('both', { ...failed(1), ...expired })]);

    // Reading only hides the two lapsed operations: all seven are still stored until pruning
    // writes the remaining five.
    expect(ids(await read())).toEqual(ids(staying));
    expect(stored().operations).toHaveLength(7);
    await pruneStoredMutationOutbox(USER);
    expect(ids(stored().operations)).toEqual(ids(staying));
  });

  // Only `get` fails; writes would still succeed. A change that took the failed read for an empty
  // outbox would therefore really overwrite the queue.
  const failReads = () => {
    disk.before = ({ kind }) => (kind === 'get' ? Promise.reject(new Error('disk I/O error')) : undefined);
  };

  test('a failed read is not taken for an empty outbox: every change fails and leaves the queue', async () => {
    const operation = operationOf(familyReplacement());
    await enqueue(operation);
    // Makes the outbox forget what it has seen of this user, as a restart would.
    await readMutationOutbox('usr_ward');
    // Has to come after the other user's read. A failed `get` leaves the remembered value alone,
    // so the changes would otherwise find this user's snapshot in memory and succeed.
    failReads();

    for (const change of [
      () => enqueue(mark('milk')),
      () => removeStoredMutation(USER, operation.op_id),
      () => pruneStoredMutationOutbox(USER),
      () => accept(USER, operation.op_id, receiptFor(operation)),
      () => acknowledge(USER, operation.op_id, 13),
    ]) {
      await expectRefusal(change, { message: 'disk I/O error' });
    }
  });

  test('while the disk cannot be read, screens keep what they had, and nobody else gets it', async () => {
    const { operations } = await enqueue(mark('oats'));
    failReads();
    expect(await read()).toEqual(operations);
    // The remembered value belongs to one user at a time and is matched by user id, so another
    // user gets an empty snapshot, not these operations.
    expect((await readMutationOutbox('usr_ward')).operations).toEqual([]);
  });
});

describe('queueing', () => {
  test('changes queued at once, or after the clock went back, keep their order', async () => {
    // The ids run backwards from z to x, so an order taken from ids instead of creation times
    // would come out reversed.
    const operations = [mark('a', { op_id: 'z' }), mark('b', { op_id: 'y' })];
    await Promise.all(operations.map(enqueue));
    // The clock now reads a day before the queued changes, yet the third is expected at NOW + 2,
    // one millisecond after the newest one, so sorting by creation time still puts it last.
    jest.setSystemTime(NOW - DAY_MS);
    await enqueue(mark('c', { op_id: 'x' }));

    expect((await read()).map(({ op_id, created_at_ms }) => [op_id, created_at_ms - NOW])).toEqual([
      ['z', 0],
      ['y', 1],
      ['x', 2],
    ]);
  });

  // An unattempted or failed mark gives way to a newer one of the same item. One that is in
  // flight, or pending with an attempt behind it, stays, and so does one whose list of effects
  // names another item.
  test.each<[Partial<MutationOperation>, string]>([
    [{ status: 'pending' }, 'replaces'],
    [{ status: 'auth_blocked' }, 'replaces'],
    [{ status: 'failed', attempt_count: 2, terminal_at_ms: NOW }, 'replaces'],
    [{ status: 'pending', attempt_count: 1 }, 'follows'],
    [{ status: 'in_flight' }, 'follows'],
    [{ optimistic_effects: [personalPurchase('rice').optimistic_effect!] }, 'follows'],
  ])('after a mark with %j, a newer mark of the item %s it', async (fields, relation) => {
    // The milk in between shows where the newer mark goes: to the end of the queue, not into the
    // place of the one it replaces.
    const [older, other, newer] = [mark('oats', fields), mark('milk'), mark('oats')];
    await seed([older, other]);
    await enqueue(newer);
    expect(ids(await read())).toEqual(ids(relation === 'replaces' ? [other, newer] : [older, other, newer]));
  });

  test('ended and accepted changes fill places too, and taking back an attempted mark needs one', async () => {
    // One failed, one accepted and 48 attempted marks make 50, the most an outbox may hold.
    await seed([
      mark('failed', { status: 'failed', terminal_at_ms: NOW }),
      acceptedOperationOf(familyReplacement()),
      ...Array.from({ length: 48 }, (_, place) => mark(`item_${place}`, { attempt_count: 1 })),
    ]);
    // `item_0` is already queued, but its mark has been attempted and so cannot be replaced. The
    // newer mark would be a 51st operation, just like `one more`.
    for (const item of ['one more', 'item_0']) {
      await expectRefusal(() => enqueue(mark(item)), { message: 'mutation_outbox_capacity_exceeded' });
    }
  });

  test('a personal plan change, even one that failed days ago, keeps the next one out', async () => {
    const first = operationOf(recipePatch(), { status: 'failed', terminal_at_ms: NOW });
    await enqueue(first);
    // Three days is well past the one-day retention, but a personal plan change has no limit at
    // all and still blocks the next one.
    jest.setSystemTime(NOW + 3 * DAY_MS);
    await expectRefusal(() => enqueue(operationOf(mealRebalance())), {
      name: 'MutationOutboxPlanStreamBusyError',
      code: 'mutation_outbox_plan_stream_busy',
      active_operation_id: first.op_id,
      active_kind: first.kind,
    });
  });

  test('an outbox with content takes no other account or generation; an empty one takes any', async () => {
    const first = mark('oats');
    // Differs in both account and generation, and the account error is the one expected, so the
    // account is compared first.
    const stranger = altered(mark('milk'), { 'actor.account_id': 'acc_other', 'actor.generation': 4 });
    await enqueue(first);
    await expectRefusal(() => enqueue(stranger), { name: 'MutationOutboxAccountMismatchError' });
    const mismatch = { name: 'MutationOutboxGenerationMismatchError' };
    await expectRefusal(() => enqueue(altered(mark('milk'), { 'actor.generation': 4 })), mismatch);
    await expectRefusal(() => removeStoredMutation(USER, first.op_id, 3), mismatch);

    // Removing the last operation leaves neither operations nor heads, so the entry itself is
    // deleted. The next change starts from an empty snapshot and can take on the stranger's
    // account and generation.
    await removeStoredMutation(USER, first.op_id, 0);
    expect(await enqueue(stranger)).toMatchObject({ account_id: 'acc_other', generation: 4 });
  });

  test('the size is bounded in bytes, to the byte', async () => {
    const padded = (note: string) => altered(mark('milk', { op_id: 'padded' }), { 'payload.note': note });
    await enqueue(mark('oats'));
    await enqueue(padded(''));
    // What is left of 256 KiB once the outbox is stored with an empty note. The frozen clock keeps
    // the timestamps equally long in later writes, so only the note changes the size.
    const room = 262_144 - Buffer.byteLength(disk.entries.get(KEY)!);
    // Each `я` takes two bytes in UTF-8, so 1000 of them and `room - 2000` single-byte letters
    // fill the room exactly. In characters the text is 1000 short of the limit, so a check by
    // string length would let the extra `a` through.
    const filling = 'я'.repeat(1000) + 'a'.repeat(room - 2000);
    const write = (note: string) =>
      updateStoredMutation(USER, 'padded', (now) => altered(now, { 'payload.note': note }));

    await write(filling);
    await expectRefusal(() => write(`${filling}a`), {
      code: 'mutation_outbox_capacity_exceeded',
      message: 'mutation_outbox_max_bytes_exceeded',
    });
  });

  test('an invalid operation is neither queued nor made by an update', async () => {
    const operation = mark('oats');
    await enqueue(operation);
    await expectRefusal(() => enqueue(mark('milk', { attempt_count: -1 })), {
      message: 'mutation_outbox_operation_invalid',
    });
    await expectRefusal(
      () => updateStoredMutation(USER, operation.op_id, (now) => ({ ...now, request_id: null })),
      {
        message: 'mutation_outbox_updated_operation_invalid',
      },
    );
  });

  test("what is read is what is stored: a patch's items once, and nothing the caller alters later", async () => {
    const operation = operationOf(recipePatch());
    await enqueue(operation);
    // If the outbox remembered the caller's own object, the read below would show 99 while the
    // disk still held the old revision: an unchanged text is not parsed again.
    operation.payload.base_revision = 99;

    expect(await read()).toEqual(stored().operations);
    const { operations, materialized_items } = stored().operations[0].optimistic_effect.patch_contract;
    expect(operations).toEqual([{ op: 'replace_meal_items' }]);
    expect(materialized_items).toHaveLength(1);
  });
});

describe('family streams', () => {
  test('a change is queued on the highest revision known for its own stream', async () => {
    // The accepted change was based on 13 and so stands for revision 14, above the stored head of
    // 13. The member projection is a stream of its own, with its head at 7.
    await seed([acceptedOperationOf(familyReplacement('rice', { base: 13 }))], {
      family_revision_heads: { fam_1: 13, 'fam_1::family_member_projection': 7 },
    });
    await enqueue(operationOf(familyReplacement('oats', { base: 12 })));
    await enqueue(operationOf(familyRemoval('milk', { base: 20 })));
    await enqueue(operationOf(familyRebuild({ own: true, base: 5 })));

    // Skips the seeded change. The base of 12 is raised to 14, 20 is already higher and stays, and
    // the last one goes from 5 to 7 on its own stream while its family revision remains 12.
    expect((await read()).slice(1)).toMatchObject([
      { scope: { base_revision: 14 }, payload: { base_revision: 14 } },
      { scope: { base_revision: 20 }, payload: { base_revision: 20 } },
      { scope: { base_revision: 7 }, payload: { base_revision: 12, expected_member_projection_revision: 7 } },
    ]);
  });

  test('an accepted receipt rebases and wakes only the later waiting changes of its stream', async () => {
    const sent = operationOf(familyReplacement('oats'), { status: 'in_flight' });
    const parked = { status: 'auth_blocked', next_attempt_at_ms: null } as const;
    // Around the sent change stand one queued earlier, one waiting later, one of another stream
    // and one already ended. Only the waiting later one may move to revision 13 and become due at
    // once.
    await seed([
      operationOf(familyReplacement('earlier')),
      sent,
      operationOf(familyReplacement('later'), parked),
      operationOf(familyRemoval('own', { own: true, base: 4 }), parked),
      operationOf(familyRemoval('refused'), { status: 'conflict', terminal_at_ms: NOW }),
    ]);
    await accept(USER, sent.op_id, receiptFor(sent), 0, deltaFor(sent));

    expect(stored().family_revision_heads).toEqual({ fam_1: 13 });
    expect(await read()).toMatchObject([
      { payload: { base_revision: 12 } },
      {
        status: 'receipt_accepted',
        accepted_revision: 13,
        accepted_delta: { new_revision: 13 },
        reconciliation_attempt_count: 0,
        next_attempt_at_ms: NOW + 750,
      },
      { status: 'pending', next_attempt_at_ms: NOW, payload: { base_revision: 13 } },
      { status: 'auth_blocked', payload: { base_revision: 4 } },
      { status: 'conflict', payload: { base_revision: 12 } },
    ]);
  });

  // The sent change is based on 12, so a new revision of 12 is no step forward and a base of 11
  // belongs to another request. The receipt is wrapped in an object so that the first case can
  // take it away altogether.
  test.each([
    { receipt: undefined },
    { 'receipt.new_revision': 12 },
    { 'receipt.base_revision': 11 },
    { 'receipt.owner_id': 'fam_2' },
    { 'receipt.status': 'queued' },
  ])('a receipt is refused with %j', async (changes) => {
    const sent = operationOf(familyReplacement());
    await seed([sent]);
    const { receipt } = altered({ receipt: receiptFor(sent) }, changes);
    await expectRefusal(() => accept(USER, sent.op_id, receipt), {
      message: 'mutation_outbox_family_receipt_invalid',
    });
  });

  test('an acknowledgement needs the accepted revision, and rebases later changes without waking them', async () => {
    const accepted = acceptedOperationOf(familyReplacement());
    const later = operationOf(familyRemoval(), { next_attempt_at_ms: NOW + 5000 });
    await seed([accepted, later]);
    await expectRefusal(() => acknowledge(USER, accepted.op_id, 12), {
      message: 'mutation_outbox_family_canonical_revision_stale',
    });

    // Revision 15 is beyond the accepted 13, which is allowed. The accepted change leaves the
    // queue and the later one is rebased to 15, but keeps its own time for the next attempt.
    await acknowledge(USER, accepted.op_id, 15);
    expect(await read()).toMatchObject([{ next_attempt_at_ms: NOW + 5000, payload: { base_revision: 15 } }]);
    // The lower revision 14 does not pull the head back from 15. The head also keeps the entry on
    // the disk after the last operation has gone.
    await acknowledge(USER, later.op_id, 14);
    expect(stored()).toMatchObject({ operations: [], family_revision_heads: { fam_1: 15 } });
  });
});

describe('the disk', () => {
  const markOf = (user_id: string) => operationOf(personalPurchase('oats', true, { actor: { user_id } }));

  function failWrites(times: number, message: string, key = KEY) {
    disk.before = ({ kind, keys }) => {
      // `times` is counted down only for a `set` of the chosen key, so writes of the index do not
      // use up the failures meant for the outbox.
      if (kind === 'set' && keys[0] === key && times-- > 0) throw new Error(message);
    };
  }

  test('the index lists the last writer first, and goes with the last outbox', async () => {
    const [mine, theirs] = [markOf(USER), markOf('иван/1')];
    await enqueue(mine);
    await enqueue(theirs);
    expect(disk.entries.get(INDEX_KEY)).toBe('["иван/1","usr_solo"]');
    expect(disk.entries.has('dorvak:mutation-outbox:v1:%D0%B8%D0%B2%D0%B0%D0%BD%2F1')).toBe(true);

    // The index loses one user with each removal, and its key is deleted when the list becomes
    // empty, so nothing at all is left.
    await removeStoredMutation(USER, mine.op_id);
    await removeStoredMutation('иван/1', theirs.op_id);
    expect(disk.entries.size).toBe(0);
  });

  test('clearing all finds outboxes by the index when keys cannot be listed, and the other way round', async () => {
    disk.entries.set('other', 'stays');
    // A failed index write is only logged and the change is still queued. Clearing then has to
    // find the outbox by listing the keys.
    failWrites(1, 'disk I/O error', INDEX_KEY);
    await enqueue(markOf(USER));
    await clearAllStoredMutationOutboxes();
    expect([...disk.entries.keys()]).toEqual(['other']);

    await enqueue(markOf(USER));
    // Now the index was written but listing fails, which counts as no keys found, so the index
    // alone leads to the outbox.
    disk.before = ({ kind }) => (kind === 'keys' ? Promise.reject(new Error('disk I/O error')) : undefined);
    await clearAllStoredMutationOutboxes();
    expect([...disk.entries.keys()]).toEqual(['other']);
  });

  // A full disk makes the outbox delete the auto plan snapshots and try once more: one failure is
  // recovered from, a second is passed on with the snapshots already gone. Other errors are passed
  // on at once and cost nothing.
  test.each([
    [1, 'database or disk is full', { isQueued: true, keepsSnapshot: false }],
    [2, 'SQLITE_FULL', { isQueued: false, keepsSnapshot: false }],
    [1, 'disk I/O error', { isQueued: false, keepsSnapshot: true }],
  ])('%i failed writes with "%s" leave %j', async (times, message, { isQueued, keepsSnapshot }) => {
    disk.entries.set('dorvak.autoPlanSnapshot.v1:a', '{}').set('dorvak.planMealDraft.v1:a', '{}');
    failWrites(times, message);

    const outcome = await enqueue(mark('oats')).then(
      () => 'queued',
      (error: Error) => error.message,
    );
    expect(outcome).toBe(isQueued ? 'queued' : message);
    // A failed write clears the remembered value, so this read shows what the disk really holds
    // and not the change that was lost.
    expect(await read()).toHaveLength(isQueued ? 1 : 0);
    expect(disk.entries.has('dorvak.autoPlanSnapshot.v1:a')).toBe(keepsSnapshot);
    expect(disk.entries.has('dorvak.planMealDraft.v1:a')).toBe(true);
  });
});
