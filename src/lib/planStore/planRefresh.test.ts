import { network } from '@/platform/http.memory';
import { raisePersonalRevision } from '@service/world/member';
import { signIn, signOut } from '@testing/signIn';
import type { TestService } from '@testing/startService';
import { HOUR_MS, MINUTE_MS, SECOND_MS } from '../clock';
import {
  cottageCheesePatch,
  holdSnapshot,
  query,
  READ_ONLY,
  relaunch,
  settle,
  smallPlan,
  SNAPSHOT,
  snapshotResponse,
  startSignedIn,
  storedPlanKeys,
  targetMeal,
  writeReply,
  type PlanApp,
} from './planStore.fixture';

let app: PlanApp;
let service: TestService;
beforeEach(async () => void ({ app, service } = await startSignedIn()));

const refresh = () => app.refreshPlanSnapshot(query);
const forceRefresh = () => app.refreshPlanSnapshot(query, { force: true });
const capability = () => app.getPersonalPlanMutationCapability(query);
const sentTags = () => service.requests(SNAPSHOT).map(({ headers }) => headers['if-none-match']);

const answerNext = (response: Response) => service.intercept(SNAPSHOT, () => response);
const notFoundAt = (revision: number) =>
  new Response('{}', { status: 404, headers: { 'X-Plan-Personal-Revision': String(revision) } });

/** Fetches the service's plan; gives its revision and a way to confirm a change of it. */
async function fetchEditablePlan() {
  const { state } = await refresh();
  const revision = service.member().personalRevision;
  const patch = cottageCheesePatch({}, state.metadata?.weekKey);
  const confirmChange = () =>
    app.confirmPersonalPlanMutationReceipt({ query, response: writeReply(revision, { patch }) });
  return { state, revision, confirmChange };
}

test('a plan is fetched once, counts as fresh for a minute, and is then confirmed without a body', async () => {
  const statuses: string[] = [];
  await app.hydratePlanStore(query);
  app.subscribePlanStore(query, () => statuses.push(app.getPlanStoreState(query).status));

  const [first, joined] = await Promise.all([refresh(), forceRefresh()]);
  expect(joined).toBe(first);
  expect(first).toMatchObject({ outcome: 'fresh', state: { plan: { user_id: query.userId } } });
  expect(statuses).toEqual(['refreshing', 'ready_cached']);

  jest.advanceTimersByTime(59 * SECOND_MS);
  expect((await refresh()).outcome).toBe('skipped_fresh');

  jest.advanceTimersByTime(SECOND_MS);
  const { outcome, state } = await refresh();
  expect(outcome).toBe('not_modified');
  expect(state.plan).toBe(first.state.plan);
  expect(state.metadata).toMatchObject({ storedAt: Date.now() - MINUTE_MS, validatedAt: Date.now() });
  expect(sentTags()).toEqual([undefined, first.state.metadata?.etag]);
  expect(capability()).toEqual({ enabled: true, baseRevision: service.member().personalRevision });
});

test('after a receipt and word of a newer revision the plan is read-only until that revision arrives', async () => {
  const { revision, confirmChange } = await fetchEditablePlan();

  const changed = confirmChange();
  expect(targetMeal(changed?.plan).items).toMatchObject([{ name: 'Творог' }]);
  expect(capability()).toEqual({ enabled: true, baseRevision: revision + 1 });

  answerNext(notFoundAt(revision + 2));
  const missed = await refresh();
  expect(sentTags()).toEqual([undefined, undefined]);
  expect(missed).toMatchObject({ outcome: 'not_found', state: { error: 'plan_snapshot_revision_pending' } });
  expect(capability()).toEqual(READ_ONLY);

  service.member().personalRevision = revision + 1;
  const refused = await refresh();
  expect(refused).toMatchObject({ outcome: 'error', state: { error: 'plan_snapshot_publish_failed' } });
  expect(refused.state.plan).toBe(changed?.plan);

  service.member().personalRevision = revision + 2;
  expect((await refresh()).state.metadata?.minimumPersonalRevision).toBe('');
  expect(capability()).toEqual({ enabled: true, baseRevision: revision + 2 });
});

test("started offline, the app shows yesterday's plan until it is a day old", async () => {
  const { state: fetched } = await refresh();
  await settle();
  jest.advanceTimersByTime(23 * HOUR_MS + 59 * MINUTE_MS);
  network.online = false;
  app = await relaunch();

  expect((await app.hydrateActiveAccountPlanStore()).state.plan).toEqual(fetched.plan);
  const offline = refresh();
  await jest.advanceTimersByTimeAsync(SECOND_MS);
  expect(await offline).toMatchObject({
    outcome: 'error',
    state: { status: 'ready_cached', plan: fetched.plan },
  });

  jest.advanceTimersByTime(2 * MINUTE_MS);
  expect((await app.hydrateActiveAccountPlanStore()).state).toMatchObject({
    status: 'incompatible',
    error: 'plan_snapshot_hard_expired',
    plan: null,
  });
  await settle();
  expect(storedPlanKeys()).toEqual([]);
});

describe('answers', () => {
  const expired = { 'X-Plan-Generated-At': '2026-03-09T10:00:00Z' };

  test.each([
    ['a refusal', () => new Response('{}', { status: 409 }), 'error', 'plan_snapshot_http_409'],
    ['a miss at the held revision', () => notFoundAt(10), 'not_found', 'plan_snapshot_not_found'],
    ['a body that is not JSON', () => new Response('<html>'), 'error', expect.stringContaining('JSON')],
  ])('%s leaves the held plan drawn and editable', async (_answer, response, outcome, error) => {
    const held = holdSnapshot(app, 10);
    answerNext(response());
    expect(await forceRefresh()).toEqual({ outcome, state: { ...held, error } });
  });

  test.each([
    [500, 'error', 'error', 'plan_snapshot_http_500'],
    [404, 'not_found', 'empty', 'plan_snapshot_not_found'],
  ])('a %i with no plan held gives "%s"', async (httpStatus, outcome, status, error) => {
    service.fault(SNAPSHOT, { status: httpStatus });
    expect(await refresh()).toMatchObject({ outcome, state: { status, error } });
  });

  test.each([
    ['plan_snapshot_schema_2', () => snapshotResponse(10, { 'X-Plan-Snapshot-Schema-Version': '2' })],
    ['plan_snapshot_payload_incompatible', () => snapshotResponse(10, {}, [])],
    ['plan_snapshot_hard_expired', () => snapshotResponse(10, expired)],
  ])('an unusable plan takes the held one along: %s', async (error, response) => {
    holdSnapshot(app, 10);
    answerNext(response());

    expect(await forceRefresh()).toMatchObject({ outcome: 'incompatible', state: { plan: null, error } });
    await settle();
    expect(storedPlanKeys()).toEqual([]);
  });

  test('a bare 304 keeps plan and revision but ends the right to edit; an expired one drops the plan', async () => {
    holdSnapshot(app, 10);
    answerNext(new Response(null, { status: 304 }));
    expect((await forceRefresh()).state.metadata).toMatchObject({ personalRevision: '10', etag: '"a"' });
    expect(capability()).toEqual(READ_ONLY);

    answerNext(new Response(null, { status: 304, headers: expired }));
    expect(await forceRefresh()).toMatchObject({ outcome: 'incompatible', state: { plan: null } });
  });

  test('a 304 with no plan to keep is asked again', async () => {
    answerNext(new Response(null, { status: 304 }));
    expect((await refresh()).outcome).toBe('fresh');
  });

  test("a family's plan is asked for by its id, and the personal revision of a miss means nothing to it", async () => {
    const family = { ...query, scope: 'family', familyId: 'f 1', view: 'family_viewer_compact' } as const;
    answerNext(snapshotResponse(10));
    answerNext(notFoundAt(12));
    await app.refreshPlanSnapshot(family);

    const { state } = await app.refreshPlanSnapshot(family, { staleTimeMs: 0 });

    expect(state).toMatchObject({ status: 'ready_cached', error: 'plan_snapshot_not_found' });
    expect(service.requests(SNAPSHOT)[0]?.query).toEqual({
      scope: 'family',
      week_index: '0',
      auto_week: '1',
      planner: 'v2',
      view: 'family_viewer_compact',
      family_id: 'f 1',
    });
  });

  test.each([401, 403])("a %i clears all the member's plans and says why", async (status) => {
    const nextWeek = { ...query, requestedWeekIndex: 3, autoWeek: false };
    app.publishPlanStoreSnapshot({ query: nextWeek, plan: smallPlan() });
    service.fault(SNAPSHOT, { status });

    const { outcome, state } = await refresh();

    expect(outcome).toBe('unauthorized');
    expect(state).toMatchObject({ status: 'error', error: `plan_snapshot_unauthorized_${status}` });
    expect(app.getPlanStoreState(query)).toBe(state);
    expect(app.getPlanStoreState(nextWeek).plan).toBeNull();
    expect(storedPlanKeys()).toEqual([]);
  });

  test("nothing is sent for a member who is not the signed-in one, and the signed-in one's plan stays", async () => {
    const held = holdSnapshot(app, 10);
    expect(await app.refreshPlanSnapshot({ userId: 'usr_ward' })).toMatchObject({
      outcome: 'unauthorized',
      state: { error: 'plan_snapshot_local_auth_required' },
    });
    expect(service.requests(SNAPSHOT)).toEqual([]);
    expect(app.getPlanStoreState(query)).toBe(held);
  });
});

test('a plan from a clock that was an hour fast is asked for again once the clock is right', async () => {
  const now = Date.now();
  const setPhoneClock = (time: number) => {
    jest.setSystemTime(time);
    service.world.clock.set(new Date(now).toISOString());
  };
  setPhoneClock(now + HOUR_MS);
  await refresh();
  setPhoneClock(now);
  expect((await refresh()).outcome).toBe('not_modified');
});

test("a gateway in the service's way costs no stored plan", async () => {
  await refresh();
  await settle();
  const stored = storedPlanKeys();
  answerNext(new Response('<html>', { status: 403 }));
  expect(await forceRefresh()).toMatchObject({ state: { plan: { user_id: query.userId } } });
  await settle();
  expect(storedPlanKeys()).toEqual(stored);
});

describe('the deadline', () => {
  test.each([
    ['no answer comes', () => service.hold(SNAPSHOT), undefined, 2500],
    ['the body stalls', () => answerNext(new Response(new ReadableStream())), undefined, 2500],
    ['a caller asks for too short a one', () => service.hold(SNAPSHOT), 100, 250],
  ])(
    'ends the refresh when %s, and the next one starts anew',
    async (_case, stall, timeoutMs, deadlineMs) => {
      holdSnapshot(app, 10);
      stall();
      const stalled = app.refreshPlanSnapshot(query, { force: true, timeoutMs });

      await jest.advanceTimersByTimeAsync(deadlineMs - 1);
      expect(app.getPlanStoreState(query).status).toBe('refreshing');
      await jest.advanceTimersByTimeAsync(1);

      expect((await stalled).state).toMatchObject({ status: 'ready_cached', error: 'plan_snapshot_timeout' });
      expect((await forceRefresh()).outcome).toBe('fresh');
    },
  );
});

describe('while a refresh is on its way', () => {
  /** The service has answered; the app hears of it only when the returned function is called. */
  async function startSlowRefresh() {
    const answer = service.hold(SNAPSHOT);
    const result = forceRefresh();
    await answer.arrived;
    return (instead?: Response) => {
      answer.release(instead);
      return result;
    };
  }

  test.each([
    ['304', () => undefined, 'not_modified'],
    ['200 of the old revision', snapshotResponse, 'error'],
    ['404', notFoundAt, 'not_found'],
  ])('a change is confirmed: the late %s does not undo it', async (_answer, response, outcome) => {
    const { revision, confirmChange } = await fetchEditablePlan();
    const finish = await startSlowRefresh();
    const changed = confirmChange();

    const result = await finish(response(revision));

    expect(result).toMatchObject({ outcome, state: { status: 'ready_cached', metadata: changed?.metadata } });
    expect(result.state.plan).toBe(changed?.plan);
    expect(capability()).toEqual({ enabled: true, baseRevision: revision + 1 });
  });

  test('a change is confirmed: an answer that already holds it is taken', async () => {
    const { revision, confirmChange } = await fetchEditablePlan();
    const finish = await startSlowRefresh();
    confirmChange();

    expect(await finish(snapshotResponse(revision + 1))).toMatchObject({
      outcome: 'fresh',
      state: { plan: smallPlan() },
    });
  });

  test('a change is confirmed and a screen publishes a plan without revision: the old answer is still refused', async () => {
    const { revision, confirmChange } = await fetchEditablePlan();
    const finish = await startSlowRefresh();
    confirmChange();
    app.publishPlanStoreSnapshot({ query, plan: smallPlan() });

    expect((await finish(snapshotResponse(revision))).outcome).toBe('error');
  });

  test.each([
    ['not_modified', () => {}],
    ['fresh', () => raisePersonalRevision(service.member())],
  ])('the plan is invalidated: after "%s" the next refresh still asks', async (outcome, changeAtService) => {
    await refresh();
    changeAtService();
    const finish = await startSlowRefresh();
    app.invalidatePlanStoreMutationContracts(query);

    expect((await finish()).outcome).toBe(outcome);
    expect((await refresh()).outcome).toBe('not_modified');
    expect((await refresh()).outcome).toBe('skipped_fresh');
  });

  test('a write has changed the meals: the plan from after it follows of itself', async () => {
    await refresh();
    const finish = await startSlowRefresh();
    raisePersonalRevision(service.member());
    await app.notePlanChanged(query);
    await finish();
    await settle();

    expect(capability()).toEqual({ enabled: true, baseRevision: service.member().personalRevision });
  });

  test.each([
    ['the member signs out', signOut],
    ['another member signs in', () => signIn(service, 'ward')],
  ])('%s: the answer leaves no trace', async (_change, changeAccount) => {
    const finish = await startSlowRefresh();
    await changeAccount();

    expect(await finish()).toMatchObject({ outcome: 'unauthorized', state: { plan: null } });
    await settle();
    expect(app.getPlanStoreState(query)).toMatchObject({ status: 'empty', plan: null });
    expect((await app.hydrateActiveAccountPlanStore()).state.plan).toBeNull();
    expect(storedPlanKeys()).toEqual([]);
  });

  test('the plan is reset: the next refresh does not join the abandoned one', async () => {
    const finish = await startSlowRefresh();
    await app.clearPlanStoreForUser(query.userId);
    const { outcome, state } = await refresh();

    expect([outcome, (await finish()).outcome]).toEqual(['fresh', 'unauthorized']);
    expect(app.getPlanStoreState(query)).toBe(state);
  });
});
