/*
 * Runs family calls against a test service under fake timers and checks how they end: by deadline,
 * by abort, with a refusal or with an answer. Each test gets a new service and a signed-in member.
 * A deadline test hands the call's promise to `watch` and moves the clock to either side of the
 * limit. The last test holds a disk access instead, to change the session in the middle of a call.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { familyPurchase, familyRemoval, familyReplacement } from '../mutationOutbox/mutations.fixture';
import { getAuthSession, setAuthSession } from '../session/authSession';
import { getMyFamily, leaveFamily } from './familyGroupClient';
import { applyFamilyBaseFoodReplacementBatch, applyFamilyShoppingItemRemovalBatch } from './familyMealClient';
import {
  getFamilyNutritionShoppingListWeek,
  setFamilyNutritionShoppingListItemPurchased,
} from './familyShoppingClient';
import { getFamilyNutritionTargetWeekPlan } from './familyWeekClient';

const LIST = 'GET /family/nutrition/shopping-list/week';
const NEXT_WEEK = {
  source_week_key: '2026-03-09',
  target_week_key: '2026-03-16',
  source_week_index: 2,
  target_week_index: 3,
};
let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  await signIn(service, 'family');
});

const readList = (snapshot_only: number, signal?: AbortSignal) =>
  getFamilyNutritionShoppingListWeek({ snapshot_only }, { signal });
/**
 * The response arrives, but its stream neither yields a chunk nor closes, so reading the body
 * hangs until something aborts it.
 */
const stalledBody = async () => new Response(new ReadableStream());

/** A function that tells how the call has ended so far. */
function watch(call: Promise<unknown>) {
  let outcome: unknown = 'pending';
  // Handling the rejection here also keeps a call that fails while the clock moves from counting
  // as an unhandled rejection.
  call.then(
    () => (outcome = 'answered'),
    (error: unknown) => (outcome = error),
  );
  // The times add up over calls: `outcome(deadlineMs - 1)` and then `outcome(1)` look one
  // millisecond before the deadline and right on it.
  return async (afterMs: number) => {
    await jest.advanceTimersByTimeAsync(afterMs);
    return outcome;
  };
}

const timeout = (code: string) =>
  expect.objectContaining({ name: 'FamilyRequestTimeoutError', message: code, code });

describe('deadlines', () => {
  test.each([
    ['family_snapshot_reconciliation_timeout', 10_000, () => readList(1)],
    ['family_future_snapshot_timeout', 10_000, () => getFamilyNutritionTargetWeekPlan(NEXT_WEEK)],
    [
      'family_mutation_post_timeout',
      15_000,
      () => applyFamilyBaseFoodReplacementBatch(familyReplacement().payload),
    ],
    [
      'family_mutation_post_timeout',
      15_000,
      () => applyFamilyShoppingItemRemovalBatch(familyRemoval().payload),
    ],
  ])('a body that stalls ends in %s after %i ms', async (code, deadlineMs, call) => {
    service.intercept('GET /family', stalledBody);
    service.intercept('POST /family', stalledBody);
    const outcome = watch(call());
    expect(await outcome(deadlineMs - 1)).toBe('pending');
    expect(await outcome(1)).toEqual(timeout(code));
  });

  test('both attempts of a read share one deadline', async () => {
    // The attempts take 2500 + 7500 = 10,000 ms between them, so the second answer can't come
    // before the deadline, though neither attempt lasts that long alone. A deadline counted per
    // attempt would let the read succeed.
    service.fault(LIST, { delayMs: 2500, status: 503, times: 1 });
    service.fault(LIST, { delayMs: 7500, status: 200, body: { ok: true } });
    const outcome = watch(readList(1));
    expect(await outcome(10_000)).toEqual(timeout('family_snapshot_reconciliation_timeout'));
    expect(service.attempts(LIST)).toHaveLength(2);
  });

  test('a first attempt that runs out before the deadline keeps its own error', async () => {
    // By 8000 ms the attempt's own limit has run out. Its `timeoutMs` differs from the deadline's
    // 10,000, so `familyExchange` passes the error on unchanged.
    service.hold(LIST, 'request');
    expect(await watch(readList(1))(8000)).toMatchObject({ name: 'ApiRequestTimeoutError' });
  });

  test('a full read has only the general deadline', async () => {
    service.intercept(LIST, stalledBody);
    const outcome = watch(readList(0));
    expect(await outcome(59_999)).toBe('pending');
    expect(await outcome(1)).toMatchObject({ name: 'ApiRequestTimeoutError' });
  });

  test.each([0, 1])(
    "a caller's abort during the body is an abort (snapshot_only %i)",
    async (snapshotOnly) => {
      service.intercept(LIST, stalledBody);
      const caller = new AbortController();
      const outcome = watch(readList(snapshotOnly, caller.signal));
      // At 9999 ms the snapshot read is one millisecond short of its deadline; the abort must win
      // although the next step reaches 10,000.
      await outcome(9999);
      caller.abort();
      expect(await outcome(1)).toMatchObject({ name: 'AbortError' });
    },
  );

  test('a call aborted beforehand is not sent, and an answered one leaves no timer', async () => {
    service.fault(LIST, { status: 200, body: { ok: true } });
    const timers = jest.getTimerCount();
    await expect(readList(1, AbortSignal.abort())).rejects.toMatchObject({ name: 'AbortError' });
    await readList(1);
    // One attempt for two calls shows that the aborted one never went out; an equal timer count
    // shows that the answered one cleared its timers.
    expect([service.attempts(LIST).length, jest.getTimerCount()]).toEqual([1, timers]);
  });
});

describe('answers', () => {
  const notReady = { code: 'family_snapshot_not_ready', message: 'Список ещё готовится.' };

  // The code and message inside `detail` win over the outer ones, and `HTTP_<status>` fills in
  // when neither has any. A body that isn't JSON is kept as `{ raw }`, while an empty one gives a
  // null detail.
  test.each([
    [409, { detail: notReady, code: 'outer', message: 'outer' }, { ...notReady, detail: notReady }],
    [
      403,
      { code: 'closed', message: 'Нельзя.' },
      { code: 'closed', message: 'Нельзя.', detail: { code: 'closed' } },
    ],
    [404, { detail: 'Not Found' }, { code: 'HTTP_404', message: 'HTTP_404', detail: 'Not Found' }],
    [500, '', { code: 'HTTP_500', message: 'HTTP_500', detail: null }],
    [502, '<html>', { code: 'HTTP_502', message: 'HTTP_502', detail: { raw: '<html>' } }],
  ])('a %i with %j is thrown with its code, message and detail', async (status, body, error) => {
    service.fault('POST /family/leave', { status, body });
    await expect(leaveFamily()).rejects.toMatchObject({ status, ...error });
  });

  test('a success without a body gives null', async () => {
    service.fault('POST /family/leave', { status: 200, body: '' });
    expect(await leaveFamily()).toBeNull();
  });

  test('a refused token is thrown and does not end the session here', async () => {
    service.fault('GET /family/me', { status: 401, code: 'token_expired' });
    await expect(getMyFamily()).rejects.toMatchObject({ status: 401, code: 'token_expired' });
    expect(await getAuthSession()).toMatchObject({ logged_in: true });
  });
});

test('a queued mark is not sent when somebody else signs in while its token is being read', async () => {
  const own = await getAuthSession();
  await signIn(service, 'family2');
  const another = await getAuthSession();
  await setAuthSession(own);
  service.fault('PUT /family', { status: 200, body: { ok: true } });
  let switched: Promise<unknown> | undefined;
  let resume = () => {};
  // Holds the first disk access of the call until `resume`, and starts the switch meanwhile. It
  // unhooks itself first, so that accesses made by the switch aren't held too.
  disk.before = () => {
    disk.before = () => {};
    switched = setAuthSession(another);
    return new Promise<void>((resolve) => (resume = resolve));
  };
  const outcome = watch(
    setFamilyNutritionShoppingListItemPurchased(familyPurchase().payload, { userId: 'usr_family' }),
  );
  // Lets the call run up to the held access, where `switched` gets its promise. The new session
  // must be in place before `resume` lets the call go on.
  await outcome(0);
  await switched;
  resume();

  expect(await outcome(0)).toBeInstanceOf(Error);
  expect(await getAuthSession()).toMatchObject({ user_id: 'usr_family2' });
  expect(service.attempts('PUT /family')).toEqual([]);
});
