import { restartApp } from '@testing/restartApp';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import type { PlanPayload } from '@/lib/planStore/planPayload';

const UID = 'usr_family2';

let service: TestService;
let planPayload: PlanPayload;

async function overlay() {
  const { todayApplyFamilyEffectivePlan } = await import('./familyOverlay');
  const answer = todayApplyFamilyEffectivePlan({ uid: UID, planPayload });
  return (await Promise.all([answer, jest.advanceTimersByTimeAsync(1000)]))[0];
}

async function storedWeek() {
  const { getPlanStoreState } = await import('@/lib/planStore/planStore');
  const { familyPlanStoreQuery } = await import('@/lib/family/nutritionFamily');
  return getPlanStoreState(familyPlanStoreQuery(UID, 'fam_1')).plan;
}

const withoutSnapshot = () => service.fault('GET /v2/plan/snapshot', { status: 404 });
const weekRequests = () => service.requests('GET /family/nutrition/week-plan');

beforeEach(async () => {
  jest.useFakeTimers({ now: new Date('2026-03-11T12:00:00+01:00') });
  service = startService();
  restartApp();
  await signIn(service, 'family2');
  planPayload = (await service.call('family2', `GET /plan?user_id=${UID}`)).body;
});

test("a member gets their own portions of the family's food, with their own training", async () => {
  const plan = await overlay();
  expect(weekRequests()).toEqual([]);

  const { body: week } = await service.call(
    'family2',
    'GET /family/nutrition/week-plan?week_index=0&auto_week=1',
  );
  const portions: { user_id: string; items: unknown[] }[] = week.week_plan[2].meals[1].member_portions;
  expect(plan).toHaveProperty(
    'week_plan.2.meals.1.items',
    portions.find(({ user_id }) => user_id === UID)?.items,
  );
  expect(plan).toHaveProperty('week_plan.2.workout.kind');
  expect(plan).toMatchObject({
    plan_today_day_index: 2,
    family_effective_context: {
      family_id: 'fam_1',
      viewer_user_id: UID,
      base_user_id: 'usr_family',
      week_index: 2,
      week_key: '2026-03-09',
      selected_ymd: '2026-03-11',
    },
  });
});

test('without a snapshot the week is requested, and kept for the next time', async () => {
  withoutSnapshot();
  expect(await overlay()).toHaveProperty('family_effective_context');
  expect(await overlay()).toHaveProperty('family_effective_context');
  expect(weekRequests()).toMatchObject([
    {
      query: { week_index: '0', view: 'family_viewer_compact', snapshot_contract: 'family_week_compact_v2' },
    },
  ]);
});

test.each([
  [500, 0],
  [404, 1],
])(
  'after a snapshot answer of %i the stored week takes %i requests to be shown',
  async (status, requests) => {
    await overlay();
    await jest.advanceTimersByTimeAsync(61_000);
    service.fault('GET /v2/plan/snapshot', { status });
    expect(await overlay()).toHaveProperty('family_effective_context');
    expect(weekRequests()).toHaveLength(requests);
  },
);

test('a week for other members is neither shown nor stored', async () => {
  withoutSnapshot();
  service.tamper('GET /family/nutrition/week-plan', (week) => ({ ...week, active_member_user_ids: [UID] }));
  expect(await overlay()).toMatchObject({ family_nutrition_pending_reason: 'family_resolved_week_mismatch' });
  expect(await storedWeek()).toBeNull();
});

test.each([{ status: 500 }, { status: 200, body: '<html>' }, { lose: 'request', times: 2 } as const])(
  'the menu is unavailable when the week request meets %j',
  async (fault) => {
    withoutSnapshot();
    service.fault('GET /family/nutrition/week-plan', fault);
    expect(await overlay()).toMatchObject({
      family_nutrition_pending_reason: 'family_snapshot_unavailable',
      family_nutrition_error: 'Семейный рацион временно недоступен.',
    });
  },
);

test('a week that arrives after the sign-out is not stored', async () => {
  withoutSnapshot();
  const late = service.hold('GET /family/nutrition/week-plan');
  const answer = overlay();
  await late.arrived;
  await signOut();
  late.release();
  await answer;
  expect(await storedWeek()).toBeNull();
});

test("what is known of a family is one member's, and lasts a day", async () => {
  const { askMyFamily, getKnownFamily } = await import('@/lib/family/knownFamily');
  await askMyFamily(UID);
  await jest.advanceTimersByTimeAsync(24 * 3600_000);
  expect(await getKnownFamily(UID)).toMatchObject({ has_family: true });
  expect(JSON.stringify(await getKnownFamily(UID))).not.toMatch(/FAM-|display_name/);
  expect(await getKnownFamily('usr_family')).toBeNull();
  await jest.advanceTimersByTimeAsync(1);
  expect(await getKnownFamily(UID)).toBeNull();
});
