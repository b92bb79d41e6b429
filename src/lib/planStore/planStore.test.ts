/*
 * Checks the plan store from outside: what it returns and tells its listeners, and which entries
 * it leaves on the in-memory disk. Tests publish plans, let the background writes settle, and
 * often relaunch the app so that hydration has to read the disk instead of memory. Races are
 * staged by holding one disk access, acting meanwhile, and then releasing it. `app` and `service`
 * are renewed before each test, and a test that relaunches must assign `app` again, or it would go
 * on asking the old store.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { signIn, signOut } from '@testing/signIn';
import { HOUR_MS, MINUTE_MS } from '../clock';
import {
  holdDisk,
  holdSnapshot,
  INDEX_KEY,
  query,
  READ_ONLY,
  relaunch,
  settle,
  smallPlan,
  startSignedIn,
  STORED_PLAN_KEY,
  storedIndex,
  storedPlanKeys,
  USER_ID,
  type PlanApp,
} from './planStore.fixture';

const LEGACY_LATEST_KEY = 'dorvak:plan-cache-latest:v1:usr_solo:mobile_plan';
const AUTO_PLAN_KEY = 'dorvak.autoPlanSnapshot.v1:personal:1';
const FAMILY_DISPLAY_KEY = 'dorvak.familyWeekPlan.display.v3:f1';

/**
 * With `autoWeek` false the index names a week of its own, so `week(1)` and `week(2)` are separate
 * scopes, and neither is the current week of `query`.
 */
const week = (requestedWeekIndex: number) => ({ ...query, requestedWeekIndex, autoWeek: false });

let app: PlanApp;
let service: Awaited<ReturnType<typeof startSignedIn>>['service'];
beforeEach(async () => void ({ app, service } = await startSignedIn()));

/**
 * Returns the state as held in memory, once its copy has had time to reach the disk.
 */
async function storeSnapshot() {
  const state = holdSnapshot(app, 10);
  await settle();
  return state;
}

describe('holding', () => {
  test('a plan comes back after a restart, as editable as it was, from one read of the disk', async () => {
    const published = await storeSnapshot();
    app = await relaunch();
    const reads: string[] = [];
    // `void` drops the number that `push` returns, so the hook only records and holds nothing
    // back.
    disk.before = ({ keys }) => void reads.push(...keys);

    // Both calls mean the same scope and start together; the single entry in `reads` shows that
    // they share one disk read, and that the later call needs none.
    const [{ userId, state }] = await Promise.all([
      app.hydrateActiveAccountPlanStore(),
      app.hydratePlanStore(query),
    ]);

    expect(userId).toBe(USER_ID);
    // Apart from `source`, nothing may differ after the restart. The revision and contract version
    // must survive too, or the plan would come back read-only.
    expect(state).toEqual({ ...published, metadata: { ...published?.metadata, source: 'persisted' } });
    expect(await app.hydratePlanStore(query)).toBe(state);
    expect(app.getPersonalPlanMutationCapability(query)).toEqual({ enabled: true, baseRevision: 10 });
    expect(reads.filter((key) => key.includes('plan'))).toEqual([STORED_PLAN_KEY]);
  });

  test('publishing the plan that is held tells nobody; an equal copy is news', () => {
    const plan = smallPlan();
    const listener = jest.fn();
    const unsubscribe = app.subscribePlanStore(query, listener);

    // The first publication is news, the second is the object already held and returns early, and
    // the third is a new object with equal content: two calls. The publication after `unsubscribe`
    // changes the held object again, but the listener is gone.
    for (const published of [plan, plan, smallPlan()])
      app.publishPlanStoreSnapshot({ query, plan: published });
    unsubscribe();
    app.publishPlanStoreSnapshot({ query, plan });

    expect(listener).toHaveBeenCalledTimes(2);
  });

  test("a family's current week is one scope whatever week is named, and is never editable", () => {
    const family = { ...query, scope: 'family', familyId: 'f1' } as const;
    // These headers would make a personal plan editable, so it is the family scope alone that
    // leads to `READ_ONLY`.
    const response = {
      headers: new Headers({ 'X-Plan-Mutation-Contract-Version': '1', 'X-Plan-Personal-Revision': '3' }),
    };
    const state = app.publishPlanStoreSnapshot({
      query: family,
      plan: {},
      source: 'snapshot_endpoint',
      response,
    });

    // `normalizeQuery` turns week 4 into 0 for a family with `autoWeek`, so both queries reach the
    // same state object.
    expect(app.getPlanStoreState({ ...family, requestedWeekIndex: 4 })).toBe(state);
    expect(app.getPlanStoreState(query).plan).toBeNull();
    expect(app.getPersonalPlanMutationCapability(family)).toEqual(READ_ONLY);
  });

  test('a listener that throws keeps neither the others from hearing nor the plan from the disk', async () => {
    const listener = jest.fn();
    // Parsing a lone brace throws. This listener subscribes first, so its failure comes before the
    // other one's turn.
    app.subscribePlanStore(query, () => JSON.parse('{'));
    app.subscribePlanStore(query, listener);
    await storeSnapshot();

    expect(listener).toHaveBeenCalled();
    expect(storedPlanKeys()).toEqual([STORED_PLAN_KEY]);
  });
});

describe('reading the disk', () => {
  // The columns are the case, the text to replace in the stored JSON, its replacement, and the
  // expected status and error. The last row cuts off the opening brace, so parsing itself fails
  // and the status is `error`, not `incompatible`.
  test.each([
    [
      'of another schema',
      '"schema_version":1',
      '"schema_version":2',
      'incompatible',
      'plan_snapshot_incompatible',
    ],
    [
      'of another member',
      '"userId":"usr_solo"',
      '"userId":"usr_ward"',
      'incompatible',
      'plan_snapshot_incompatible',
    ],
    ['of a named week', '"autoWeek":true', '"autoWeek":false', 'incompatible', 'plan_snapshot_incompatible'],
    ['that is not JSON', '{', '', 'error', 'plan_snapshot_hydration_failed'],
  ])(
    'a stored plan %s is not shown, and is left where it is',
    async (_case, text, replacement, status, error) => {
      await storeSnapshot();
      // `replace` with a string changes the first occurrence only. The relaunch must follow,
      // because the running app still holds the intact plan in memory.
      disk.entries.set(STORED_PLAN_KEY, disk.entries.get(STORED_PLAN_KEY)?.replace(text, replacement) ?? '');
      app = await relaunch();

      expect(await app.hydratePlanStore(query)).toEqual({
        status,
        error,
        hydrated: true,
        plan: null,
        metadata: null,
      });
      await settle();
      expect(storedPlanKeys()).toEqual([STORED_PLAN_KEY]);
    },
  );

  // A negative age is a plan stamped in the future, as after the clock was set back: four minutes
  // are tolerated, six are not. Exactly 24 hours still pass, one millisecond more does not. A copy
  // refused for its age is removed from the disk, unlike the unreadable ones above.
  test.each([
    [-4 * MINUTE_MS, 'ready_cached', 1],
    [-6 * MINUTE_MS, 'incompatible', 0],
    [24 * HOUR_MS, 'ready_cached', 1],
    [24 * HOUR_MS + 1, 'incompatible', 0],
  ])('at an age of %i ms a stored plan is %s', async (ageMs, status, copies) => {
    await storeSnapshot();
    jest.setSystemTime(Date.now() + ageMs);
    app = await relaunch();

    expect((await app.hydratePlanStore(query)).status).toBe(status);
    await settle();
    expect(storedPlanKeys()).toHaveLength(copies);
  });

  // Hydration looks for the store's own copy and then for the earlier version's. The plan
  // published in between must win at either point, so each read is held in turn.
  test.each([STORED_PLAN_KEY, LEGACY_LATEST_KEY])(
    'a plan published while %s is read is kept',
    async (key) => {
      disk.entries.set(LEGACY_LATEST_KEY, JSON.stringify({ ts: Date.now(), data: smallPlan() }));
      const release = holdDisk('get', key);
      const hydration = app.hydratePlanStore(query);
      await settle();
      const published = holdSnapshot(app, 10);
      release();

      expect(await hydration).toBe(published);
    },
  );

  test("an earlier version's copy is taken over with its own age", async () => {
    // The copy is 23 hours old when taken over. An hour and a millisecond later it is past the
    // 24-hour limit, which shows that its age counts from `ts` and not from the takeover.
    disk.entries.set(LEGACY_LATEST_KEY, JSON.stringify({ ts: Date.now() - 23 * HOUR_MS, data: smallPlan() }));

    expect((await app.hydratePlanStore(query)).plan).toEqual(smallPlan());
    await settle();
    expect(disk.entries.has(LEGACY_LATEST_KEY)).toBe(false);
    expect(storedPlanKeys()).toEqual([STORED_PLAN_KEY]);

    jest.advanceTimersByTime(HOUR_MS + 1);
    expect((await app.hydratePlanStore(query)).error).toBe('plan_snapshot_hard_expired');
  });

  // Such a copy counts as absent, so the result is `empty` and not `incompatible`. The 25 hours of
  // the first row exceed the 24-hour limit, while the other two rows are fresh and fail on their
  // content.
  test.each([
    ['a day old', 25, smallPlan()],
    ["another member's", 1, { profile: { user_id: 'usr_ward' } }],
    ['of another view', 1, smallPlan({ response_view: 'plan_tab_compact' })],
  ])("an earlier version's copy that is %s is passed over", async (_case, ageHours, data) => {
    disk.entries.set(LEGACY_LATEST_KEY, JSON.stringify({ ts: Date.now() - ageHours * HOUR_MS, data }));
    expect(await app.hydratePlanStore(query)).toMatchObject({ status: 'empty', hydrated: true });
  });
});

describe('room on the disk', () => {
  // Pairs are week index and size in bytes, in order of writing. In the first case week 1 is
  // written again, which leaves week 2 the oldest. In the second, weeks 2 and 3 do not fit
  // together, yet the search goes on past week 2 to the small week 1. In the third, week 2 is too
  // big to store, and its outdated copy must not remain in its place.
  test.each([
    [
      'a fourth plan pushes out the oldest',
      [
        [1, 10],
        [2, 10],
        [3, 10],
        [1, 10],
        [4, 10],
      ],
      [1, 3, 4],
    ],
    [
      'two big plans cannot both stay, but a small older one can',
      [
        [1, 10],
        [2, 1_600_000],
        [3, 1_600_000],
      ],
      [1, 3],
    ],
    [
      'an oversize plan takes its own older copy along',
      [
        [1, 10],
        [2, 10],
        [2, 2_500_000],
      ],
      [1],
    ],
  ] as const)('%s', async (_rule, writes, keptWeeks) => {
    // The letter takes two bytes in UTF-8, hence the halving: 1,600,000 bytes are 800,000 letters,
    // and a limit counted in characters would see half the size.
    for (const [index, bytes] of writes)
      app.publishPlanStoreSnapshot({ query: week(index), plan: { note: 'ж'.repeat(bytes / 2) } });
    await settle();
    app = await relaunch();

    const states = await Promise.all([1, 2, 3, 4].map((index) => app.hydratePlanStore(week(index))));
    // Weeks without a stored plan have null metadata and drop out, which leaves the indexes of the
    // kept ones.
    expect(states.flatMap(({ metadata }) => metadata?.requestedWeekIndex ?? [])).toEqual(keptWeeks);
    expect(storedIndex()).toHaveLength(keptWeeks.length);
  });

  // Stores week 1 while the disk works, adds entries of other kinds, then lets the next `times`
  // writes fail while the current week is published. Returns the app's remaining keys, sorted.
  async function publishWhileWritesFail(times: number, error: Error) {
    app.publishPlanStoreSnapshot({ query: week(1), plan: smallPlan() });
    await settle();
    for (const key of [AUTO_PLAN_KEY, FAMILY_DISPLAY_KEY, 'dorvak:mutation-outbox:v1:usr_solo'])
      disk.entries.set(key, '{}');
    disk.before = ({ kind }) => {
      if (kind === 'set' && times-- > 0) throw error;
    };
    await storeSnapshot();
    return [...disk.entries.keys()].filter((key) => key.startsWith('dorvak')).sort();
  }

  test('on a full disk whatever can be fetched again makes room, and unsent changes stay', async () => {
    // One failure means that the first attempt fails and the retry succeeds, after week 1 and the
    // two other plan copies have gone.
    const keys = await publishWhileWritesFail(1, new Error('SQLITE_FULL'));

    expect(keys).toEqual(['dorvak:mutation-outbox:v1:usr_solo', INDEX_KEY, STORED_PLAN_KEY]);
    expect(storedIndex()).toMatchObject([{ storage_key: STORED_PLAN_KEY }]);
  });

  test('when the disk stays full the plan is drawn all the same, and the next one is stored', async () => {
    // The second failure hits the retry as well, so the plan lives in memory only. The failures
    // are then used up, and the next publication reaches the disk.
    expect(await publishWhileWritesFail(2, new Error('SQLITE_FULL'))).not.toContain(STORED_PLAN_KEY);
    expect(await app.hydratePlanStore(query)).toMatchObject({ status: 'ready_cached', plan: smallPlan() });

    await storeSnapshot();
    expect(storedPlanKeys()).toEqual([STORED_PLAN_KEY]);
  });

  test('another failure of the disk removes nothing', async () => {
    expect(await publishWhileWritesFail(1, new Error('SQLITE_BUSY'))).toContain(AUTO_PLAN_KEY);
    // The one stored plan is week 1's: an error other than a full disk neither makes room nor
    // leads to a retry.
    expect(storedPlanKeys()).toHaveLength(1);
  });
});

describe('clearing', () => {
  test("clearing a member takes their plans, a family's too, and leaves a neighbour's", async () => {
    const family = { ...query, scope: 'family', familyId: 'f1' } as const;
    // This id begins with the cleared member's whole id, so matching keys by the bare id would
    // take these plans too.
    const neighbour = { userId: `${USER_ID}2` };
    for (const scope of [query, family, neighbour]) app.publishPlanStoreSnapshot({ query: scope, plan: {} });
    await settle();
    for (const key of [LEGACY_LATEST_KEY, FAMILY_DISPLAY_KEY]) disk.entries.set(key, '{}');
    const listener = jest.fn();
    // Subscribed after the publications, so the single call expected below comes from the
    // clearing.
    app.subscribePlanStore(family, listener);

    await app.clearPlanStoreForUser(USER_ID);

    expect(listener).toHaveBeenCalledTimes(1);
    expect([query, family, neighbour].map((scope) => app.getPlanStoreState(scope).plan)).toEqual([
      null,
      null,
      {},
    ]);
    expect([...disk.entries.keys()].filter((key) => key.startsWith('dorvak'))).toEqual([
      INDEX_KEY,
      expect.stringContaining('usr_solo2'),
    ]);
    expect(storedIndex()).toHaveLength(1);
  });

  describe.each([
    ['signing out', signOut],
    ['another member signing in', () => signIn(service, 'ward')],
  ])('%s', (_change, changeAccount) => {
    test('removes a plan that was just being written, and never writes one that waited its turn', async () => {
      // The first write is held on its way to the disk, and the plan of week 1 queues up behind
      // it.
      const release = holdDisk('set', STORED_PLAN_KEY);
      await storeSnapshot();
      app.publishPlanStoreSnapshot({ query: week(1), plan: smallPlan() });

      const written: string[] = [];
      // The hold took itself off when it caught its write, so this recorder does not free it and
      // sees only the accesses that start from here on.
      disk.before = ({ kind, keys }) => void (kind === 'set' && written.push(...keys));

      // Started but not awaited until after `release`: a clearing that waits for the held write
      // could otherwise never finish.
      const change = changeAccount();
      await settle();
      release();
      await change;
      await settle();

      expect(storedPlanKeys()).toEqual([]);
      expect(storedIndex()).toEqual([]);
      expect(written).not.toContainEqual(expect.stringContaining('plan-store:snapshot'));
    });

    test('keeps a plan that was just being read out of memory', async () => {
      await storeSnapshot();
      app = await relaunch();
      // Kept aside because the change of account deletes the entry, which the held read is still
      // to deliver.
      const stored = disk.entries.get(STORED_PLAN_KEY) ?? '';
      const release = holdDisk('get', STORED_PLAN_KEY);
      const hydration = app.hydratePlanStore(query);
      await settle();

      await changeAccount();
      // The read had its value before the clear came; only its delivery is late.
      disk.entries.set(STORED_PLAN_KEY, stored);
      release();

      // Neither the caller that was waiting nor the store itself may end up with the former
      // member's plan.
      expect((await hydration).plan).toBeNull();
      expect(app.getPlanStoreState(query).plan).toBeNull();
    });
  });

  test('a screen that loads again on hearing of a sign-out does not get the plan back', async () => {
    await storeSnapshot();
    // The clearing notifies this listener, which hydrates in the middle of the sign-out, when a
    // stored copy could still be found.
    app.subscribePlanStore(query, () => void app.hydratePlanStore(query));

    await signOut();
    await settle();

    expect(app.getPlanStoreState(query)).toMatchObject({ status: 'empty', hydrated: true });
    expect(await app.hydrateActiveAccountPlanStore()).toMatchObject({
      userId: '',
      state: { status: 'empty' },
    });
  });
});
