/*
 * Starts the app on the last day of week 2 and prefetches week 3 into the held plan. The tests
 * follow one path from request to store: loads are shared, unusable requests never leave the
 * phone, and an answer that is late or malformed leaves the plan without a next week.
 */
import { restartApp } from '@testing/restartApp';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { API_BASE } from '../api/apiAccess';
import type { JsonRecord } from '../read';
import { isConservativeNextWeekPlan } from './nextWeekPlan';

const PLAN = 'GET /plan';
const userId = 'usr_solo';

let service: TestService;
let app: Awaited<ReturnType<typeof launch>>;

/**
 * Needs `service` to be set already. The modules are imported after the restart, so the plan store
 * and the pending loads belong to this launch.
 */
async function launch() {
  restartApp();
  await signIn(service);
  const { getPlanStoreState } = await import('../planStore/planStore');
  const { refreshPlanSnapshot } = await import('../planStore/planRefresh');
  const { prefetchCanonicalNextWeekPlan } = await import('./nextWeekPrefetch');
  const profile = await (await import('../profile/profileStore')).getCachedProfile();
  return {
    heldPlan: () => getPlanStoreState({ userId }).plan,
    refreshPlan: () => refreshPlanSnapshot({ userId }, { force: true }),
    prefetch: (request: JsonRecord = {}) =>
      prefetchCanonicalNextWeekPlan({ baseUrl: API_BASE, profile, userId, targetWeekIndex: 3, ...request }),
  };
}

/**
 * The check-in happens at the service; the app learns the new strategy only from the refresh.
 */
const checkIn = async () => {
  await service.control('POST /__control/plan/weekly-checkin', { email: 'solo' });
  await app.refreshPlan();
};

beforeEach(async () => {
  jest.useFakeTimers({ now: new Date('2025-03-09T12:00') });
  service = startService();
  await service.control('POST /__control/plan/day', { email: 'solo', week_index: 2, day_index: 6 });
  app = await launch();
  await app.refreshPlan();
});

test('the next week is asked for once, however many want it, and joins the plan of this week', async () => {
  const before = app.heldPlan();
  // The first two calls overlap and share one pending load. The third comes after it and finds
  // week 3 already held.
  const plans = [...(await Promise.all([app.prefetch(), app.prefetch()])), await app.prefetch()];

  // A set compares objects by identity, so size 1 means that every caller got the very plan that
  // the store holds.
  expect(new Set([...plans, app.heldPlan()]).size).toBe(1);
  expect(app.heldPlan()).toEqual({
    ...before,
    next_week_plan_lazy: false,
    next_week_plan: expect.objectContaining({
      week_index: 3,
      week_start_ymd: '2025-03-10',
      confirmable_from_ymd: '2025-03-10',
      reason_codes: ['canonical_target_week_loaded'],
    }),
  });
  expect(isConservativeNextWeekPlan(app.heldPlan()?.next_week_plan)).toBe(true);
  expect(service.requests(PLAN).map(({ query }) => [query.week_index, query.auto_week])).toEqual([
    ['3', undefined],
  ]);
});

test('after a weekly check-in the next week is no longer a preview', async () => {
  await checkIn();
  expect((await app.prefetch())?.next_week_plan).toMatchObject({
    strategy_mode: 'adaptive_from_weekly_checkin',
  });
});

// A blank user or a bad index is stopped before any load begins; the empty profile gets as far as
// the URL, which can't be built from it.
test.each([{ userId: ' ' }, { targetWeekIndex: -1 }, { targetWeekIndex: 1.5 }, { profile: {} }])(
  'nothing is asked for with %j',
  async (request) => {
    expect(await app.prefetch(request)).toBeNull();
    expect(service.requests(PLAN)).toEqual([]);
  },
);

test.each<[string, () => Promise<unknown>]>([
  ['the member has signed out', signOut],
  ['the strategy has changed', checkIn],
  [
    'the week has begun',
    () => {
      jest.setSystemTime(new Date('2025-03-10T00:01'));
      return app.refreshPlan();
    },
  ],
])('an answer that comes after %s is dropped', async (_, meanwhile) => {
  // Holding the answer lets the change happen after the request has noted its transition and
  // before the result is added to the plan.
  const answer = service.hold(PLAN);
  const result = app.prefetch();
  await answer.arrived;
  await meanwhile();
  answer.release();

  expect(await result).toBeNull();
  expect(app.heldPlan()?.next_week_plan ?? null).toBeNull();
});

// An index of -1 is not missing, so the requested 3 does not stand in for it and the build throws.
// That happens before anything is published, hence the same plan object afterwards.
test.each([
  [{ week_plan: {} }, 'canonical_next_week_plan_empty'],
  [{ week_index: -1 }, 'canonical_next_week_index_invalid'],
])('an answer with %j fails and leaves the plan as it was', async (fields, code) => {
  const before = app.heldPlan();
  service.tamper(PLAN, (plan) => ({ ...plan, ...fields }));

  await expect(app.prefetch()).rejects.toThrow(code);
  expect(app.heldPlan()).toBe(before);
});
