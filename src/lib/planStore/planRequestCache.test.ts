import { disk } from '@/platform/keyValueStore.memory';
import { signIn, signOut } from '@testing/signIn';
import type { TestService } from '@testing/startService';
import { API_BASE } from '../api/apiAccess';
import { MINUTE_MS } from '../clock';
import { fnv1a } from '../hash';
import {
  holdDisk,
  holdSnapshot,
  query,
  READ_ONLY,
  relaunch,
  settle,
  smallPlan,
  startSignedIn,
  storedPlanKeys,
  USER_ID,
  writeReply,
  type PlanApp,
} from './planStore.fixture';

const PLAN = 'GET /plan';
const planUrl = (parameters = 'auto_week=1&t=1') =>
  `${API_BASE}/plan?user_id=${USER_ID}&planner=v2&view=mobile_plan&${parameters}`;

let app: PlanApp;
let service: TestService;
let headers: Record<string, string>;

beforeEach(async () => {
  ({ app, service } = await startSignedIn());
  headers = await (await import('../session/authSessionService')).getAuthHeaders();
});

const load = (options = {}, url = planUrl()) => app.getPlanJsonCached(url, { headers }, options);
const requestCount = () => service.requests(PLAN).length;
const heldPlan = () => app.getPlanStoreState(query).plan;

/** The app hears the answer, a plan named `name`, only when the returned function is called. */
async function startSlowLoad(name: string, options = {}) {
  const answer = service.hold(PLAN);
  const result = load(options);
  await answer.arrived;
  return () => {
    answer.release(new Response(JSON.stringify(smallPlan({ name }))));
    return result;
  };
}

test('screens share one request and its answer for a minute, whatever `t` and the order of parameters', async () => {
  const reordered = `${API_BASE}/plan?t=2&auto_week=1&view=mobile_plan&planner=v2&user_id=${USER_ID}`;
  const [first, second] = await Promise.all([load(), load({}, reordered)]);
  jest.advanceTimersByTime(MINUTE_MS - 1);

  expect(new Set([first, second, await load(), heldPlan()]).size).toBe(1);
  expect(service.requests(PLAN)).toMatchObject([{ query: { t: '1' } }]);

  jest.advanceTimersByTime(1);
  await load();
  expect(requestCount()).toBe(2);
});

test('without a time to live a pending request is shared, but the memory is neither filled nor read', async () => {
  await Promise.all([load({ ttlMs: 0 }), load({ ttlMs: 0 })]);
  await load();
  await load({ ttlMs: 0 });
  expect(requestCount()).toBe(3);
});

test('a refusal reaches the caller with status and body, and is not remembered', async () => {
  service.fault(PLAN, { status: 404, body: 'нет плана' });

  const error = await load().catch((failure: unknown) => failure);

  expect(error).toBeInstanceOf(app.PlanRequestError);
  expect(error).toMatchObject({ status: 404, body: 'нет плана', message: 'PLAN 404: нет плана' });
  expect(await load()).toMatchObject({ user_id: USER_ID });
});

test('a plan read this way is read-only and fresh; a forced snapshot makes it editable again', async () => {
  const editable = { enabled: true, baseRevision: service.member().personalRevision };
  await app.refreshPlanSnapshot(query);
  expect(app.getPersonalPlanMutationCapability(query)).toEqual(editable);

  await load();
  expect((await app.refreshPlanSnapshot(query)).outcome).toBe('skipped_fresh');
  expect(app.getPersonalPlanMutationCapability(query)).toEqual(READ_ONLY);

  await app.refreshPlanSnapshot(query, { force: true });
  expect(app.getPersonalPlanMutationCapability(query)).toEqual(editable);
});

test.each([
  ['t=1', 0, true],
  ['week_index=2&auto_week=1', 2, true],
  ['week_index=2&auto_week=0', 2, false],
  ['week_index=0', 0, false],
])(
  'the answer to "%s" is held as week %i, automatic: %s',
  async (parameters, requestedWeekIndex, autoWeek) => {
    const plan = smallPlan();
    expect(await app.publishLegacyPlanSnapshotFromUrl(planUrl(parameters), plan)).toBe(true);
    expect(app.getPlanStoreState({ ...query, requestedWeekIndex, autoWeek }).plan).toBe(plan);
  },
);

test('without a user in the address, the plan itself says whose it is', async () => {
  const publish = (user_id: string) => app.publishLegacyPlanSnapshotFromUrl(`${API_BASE}/plan`, { user_id });
  expect([await publish('usr_ward'), await publish(USER_ID)]).toEqual([false, true]);
});

test.each([
  ["another member's plan", `${API_BASE}/plan?user_id=usr_ward`, {}],
  ['the answer of another endpoint', `${API_BASE}/plan/preview?user_id=${USER_ID}`, {}],
  ['a list', planUrl(), []],
])('%s is handed over, but neither held nor remembered', async (_case, url, body) => {
  service.fault(PLAN, { body, times: 2 });

  expect([await load({}, url), await load({}, url)]).toEqual([body, body]);
  await settle();
  expect(requestCount()).toBe(2);
  expect(storedPlanKeys()).toEqual([]);
});

test('a forced request is the one that others join, and the older answer does not replace its plan', async () => {
  const finishOlder = await startSlowLoad('older');
  const finishForced = await startSlowLoad('forced', { forceFresh: true });
  const joined = load();

  const forced = await finishForced();
  expect(await finishOlder()).toMatchObject({ name: 'older' });

  expect(new Set([forced, await joined, await load(), heldPlan()]).size).toBe(1);
  expect(requestCount()).toBe(2);
});

describe('a confirmed change is not undone by', () => {
  function confirmChange() {
    holdSnapshot(app, 10);
    return app.confirmPersonalPlanMutationReceipt({ query, response: writeReply(10) })?.plan;
  }

  test('an answer that was on its way: the plan is asked for again', async () => {
    const finishOlder = await startSlowLoad('older');
    const changed = confirmChange();
    const second = service.hold(PLAN);

    const result = finishOlder();
    await settle();
    expect(heldPlan()).toBe(changed);

    second.release(new Response(JSON.stringify(smallPlan({ name: 'newer' }))));
    expect(await result).toMatchObject({ name: 'newer' });
    expect(await load()).toBe(heldPlan());
    expect(requestCount()).toBe(2);
  });

  test('an answer on its way at a sign-out, which is not asked for again', async () => {
    const finish = await startSlowLoad('late');
    confirmChange();
    await signOut();

    expect(await finish()).toMatchObject({ name: 'late' });
    expect(requestCount()).toBe(1);
  });

  test('an answer that is remembered', async () => {
    const older = await load();
    confirmChange();

    expect(await app.getStoredPlanJsonCached(planUrl())).toBeNull();
    expect(await load()).not.toBe(older);
  });
});

test('an answer that stalls halfway fails in the end, and the next load does not join it', async () => {
  service.intercept(PLAN, () => new Response(new ReadableStream()));
  const failed = jest.fn();
  load().catch(failed);

  await jest.advanceTimersByTimeAsync(30_000);

  expect(failed).toHaveBeenCalledWith(expect.objectContaining({ code: 'api_request_timeout' }));
  expect(await load()).toMatchObject({ user_id: USER_ID });
});

test.each([
  ['the cache is cleared', () => app.clearPlanRequestCache()],
  ['the member signs out', signOut],
  ['another member signs in', () => signIn(service, 'ward')],
])('when %s, an answer on its way reaches its caller and nothing else', async (_change, change) => {
  const finish = await startSlowLoad('late');
  await change();

  expect(await finish()).toMatchObject({ name: 'late' });
  await settle();
  expect(heldPlan()).toBeNull();
  expect(await app.getStoredPlanJsonCached(planUrl())).toBeNull();
  expect(storedPlanKeys()).toEqual([]);
});

test.each([
  ['plans', () => app.clearAllPlanStoreSnapshots()],
  ['requests', () => app.clearPlanRequestCache()],
])('an answer is not published when the %s are cleared while the session is read', async (_case, clear) => {
  const finish = await startSlowLoad('late');
  const release = holdDisk('get', 'velmo.auth.session');
  const result = finish();
  await settle();

  await clear();
  release();
  await result;

  expect(heldPlan()).toBeNull();
});

test('signing out empties the memory', async () => {
  await load();
  await signOut();
  expect(await app.getStoredPlanJsonCached(planUrl())).toBeNull();
});

test('for ten minutes a plan can be drawn at once: by address from memory, by member also after a restart', async () => {
  const plan = await load();
  await jest.advanceTimersByTimeAsync(9 * MINUTE_MS);
  expect(await app.getStoredPlanJsonCached(planUrl('auto_week=1&t=2'))).toBe(plan);
  expect(await app.getStoredPlanJsonCached(planUrl(), 5 * MINUTE_MS)).toBeNull();

  app = await relaunch();
  expect(await app.getLatestStoredPlanForUser(USER_ID)).toEqual(plan);
  jest.advanceTimersByTime(MINUTE_MS + 1);
  expect(await app.getLatestStoredPlanForUser(USER_ID)).toBeNull();
});

test.each([
  [10 * MINUTE_MS, smallPlan()],
  [10 * MINUTE_MS + 1, null],
])(
  "an earlier version's copy of an answer is used up to ten minutes of age (%i ms)",
  async (ageMs, found) => {
    const stableKey = `${API_BASE}/plan?auto_week=1&planner=v2&user_id=${USER_ID}&view=mobile_plan`;
    const copy = JSON.stringify({ ts: Date.now() - ageMs, data: smallPlan() });
    disk.entries.set(`dorvak:plan-cache:v1:${fnv1a(stableKey).toString(16)}`, copy);

    expect(await app.getStoredPlanJsonCached(planUrl())).toEqual(found);
  },
);
