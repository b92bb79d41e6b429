/*
 * Drives the plan routes of a test service and checks what stays the same and what changes: the
 * menu, the targets, the tags and revisions, the start of a plan and the weekly check-in. Each
 * test gets a fresh service at the same moment. It may then move the clock, save a profile or use
 * the control routes to reach its state, and mostly compares reads from before and after.
 */
import { startService, type TestService } from '@testing/startService';
import type { PlanPayload } from '../world/plan/planPayload';
import { itemsOf, NOW, readPlan, readSnapshot, saveProfile } from './plan.fixture';

let service: TestService;
beforeEach(() => {
  service = startService({ now: NOW });
});

const foodIdsOf = (plan: PlanPayload) => itemsOf(plan).map((item) => item.food_id);
/**
 * Keeps ETag and the x-plan headers; Headers yields names in lower case, which the pattern relies
 * on.
 */
const planHeaders = (headers: Headers) => [...headers].filter(([name]) => /^(etag|x-plan)/.test(name));

test('however a screen words the member, it gets the plan of the snapshot', async () => {
  const { body: plan } = await readSnapshot(service);
  // The current week is 2, so week_index=2 and auto_week=1 ask for the same one, and auto_week=1
  // wins over week_index=0. The profile values are accepted but do not shape the plan.
  for (const query of [
    'auto_week=1',
    'week_index=2',
    'week_index=0&auto_week=1&goal=maintain&weight_kg=60.5&equipment=none&days_per_week=4',
    'auto_week=1&goal=gain&equipment=home_basic&days_per_week=3.5&strength_focus_enabled=true&t=1',
  ]) {
    expect(await readPlan(service, 'solo', query)).toEqual(plan);
  }
});

test('the same seed gives the same menu; weeks, members and neighbouring days differ', async () => {
  const plan = await readPlan(service);
  const others = [await readPlan(service, 'solo', 'week_index=3'), await readPlan(service, 'ward')];
  for (const other of others) expect(foodIdsOf(other)).not.toEqual(foodIdsOf(plan));
  // Looks at the first food of the second meal: among seven days at least five must differ.
  const mains = plan.week_plan.map((day) => day.meals[1]?.items[0]?.food_id);
  expect(new Set(mains).size).toBeGreaterThanOrEqual(5);
  expect((await readPlan(startService({ now: NOW }))).week_plan).toEqual(plan.week_plan);
});

test('a birth date corrected in the member record changes the targets', async () => {
  const kcal = async () => (await readPlan(service)).nutrition_targets.daily.kcal;
  const before = await kcal();
  // Only the membership record is written here, so the new age has to reach the targets without
  // the plan profile being saved again.
  const record = { user_id: 'usr_solo', birth_date: '1971-03-12' };
  await service.call('solo', 'POST /membership/profile/upsert', record);
  expect(await kcal()).toBeLessThan(before);
});

test('an unchanged plan is answered 304 with every header and a fresh time', async () => {
  const first = await readSnapshot(service);
  // Still the same local day, so the tag fits; 22:00 at +01:00 is the 21:00 UTC expected below.
  service.world.clock.set('2025-03-19T22:00:00+01:00');
  const second = await readSnapshot(service, 'solo', first.headers.get('ETag'));

  expect([second.status, second.body]).toEqual([304, undefined]);
  expect(Object.fromEntries(planHeaders(second.headers))).toEqual({
    ...Object.fromEntries(planHeaders(first.headers)),
    'x-plan-mutation-contract-version': '1',
    'x-plan-personal-revision': String(first.body.current_revision),
    'x-plan-week-key': '2025-03-17',
    'x-plan-generated-at': expect.stringMatching(/^2025-03-19T21:00/),
  });
});

test('midnight gives a new tag, and an old tag never fits again', async () => {
  const tag = (await readSnapshot(service)).headers.get('ETag');
  service.world.clock.set('2025-03-20T00:00:02+01:00');
  expect((await readSnapshot(service, 'solo', tag)).body.plan_today_day_index).toBe(3);
  // Going back to the first moment does not revive the tag: the answer is a full 200, not a 304.
  service.world.clock.set(NOW);
  expect((await readSnapshot(service, 'solo', tag)).status).toBe(200);
});

test('a snapshot that is not ready names the revision to wait for, while the older read goes on', async () => {
  // Raised before the snapshot is set to pending, so the header has to carry the new number and
  // not the one the service began with.
  const { personal_revision: raised } = await service.control('POST /__control/plan/revision', {
    email: 'solo',
  });
  await service.control('POST /__control/plan/snapshot', { email: 'solo', state: 'pending' });
  const { status, headers } = await readSnapshot(service);
  expect([status, headers.get('X-Plan-Personal-Revision')]).toEqual([404, String(raised)]);
  expect((await readPlan(service)).current_revision).toBe(raised);
});

test('a newcomer has no plan without a weight, then one to start, and starts it once', async () => {
  const start = () => service.call('guest', 'POST /training/start', { user_id: 'usr_guest', week_index: 0 });
  expect([(await readSnapshot(service, 'guest')).status, (await start()).status]).toEqual([404, 409]);

  await saveProfile(service, 'guest', {});
  const before = await readPlan(service, 'guest');
  expect(before.plan_phase).toBe('prestart');

  service.world.clock.set('2025-03-21T10:00:00+01:00');
  await start();
  // The second start comes a day later, so it would show as day 0 and a start on the 22nd if it
  // took effect.
  service.world.clock.set('2025-03-22T10:00:00+01:00');
  await start();
  const after = await readPlan(service, 'guest');
  expect(after).toMatchObject({
    plan_phase: 'active',
    plan_start_ymd: '2025-03-21',
    plan_today_day_index: 1,
  });
  expect(after.current_revision).toBeGreaterThan(before.current_revision);
  expect(foodIdsOf(after)).toEqual(foodIdsOf(before));
});

test('a new weight changes the amounts, not the foods that may be bought already', async () => {
  const before = await readPlan(service);
  await saveProfile(service, 'solo', { basic: { weight: 77 } });
  const after = await readPlan(service);
  expect(foodIdsOf(after)).toEqual(foodIdsOf(before));
  expect(after.week_plan[0]?.totals.kcal).toBeLessThan(before.week_plan[0]?.totals.kcal ?? 0);
  expect(after.plan_revision_id).not.toBe(before.plan_revision_id);
});

test('the weekly check-in is due on the last day, and changes the strategy of the next week alone', async () => {
  const bothWeeks = async () =>
    [await readPlan(service), await readPlan(service, 'solo', 'week_index=5')] as const;
  // Puts the start 34 days back, on 2025-02-13, so that today, 2025-03-19, closes week 4.
  await service.control('POST /__control/plan/day', { email: 'solo', week_index: 4, day_index: 6 });
  const [due, nextBefore] = await bothWeeks();
  expect(due.week_transition).toMatchObject({
    needs_weekly_checkin: true,
    weekly_checkin_target: { kind: 'current_week_due', week_index: 4, date_ymd: '2025-03-19' },
    next_week_plan: { strategy_mode: 'conservative_continuation' },
  });

  // No week is named, so the check-in counts for the current week 4; the days are sent out of
  // order and come back sorted.
  await service.control('POST /__control/plan/weekly-checkin', { email: 'solo', training_days: [5, 1] });
  const [sent, next] = await bothWeeks();
  expect(sent).toMatchObject({
    plan_revision_id: due.plan_revision_id,
    needs_weekly_checkin: false,
    next_training_days_pref: [1, 5],
    week_transition: { next_week_plan: { strategy_mode: 'adaptive_from_weekly_checkin' } },
  });
  expect(next.plan_revision.id).not.toBe(nextBefore.plan_revision.id);
  expect(next.week_plan.filter((day) => day.workout.kind === 'strength').map((day) => day.day_index)).toEqual(
    [1, 5],
  );
});

test('of the missed weeks the oldest is owed first, also on a last day', async () => {
  // The seeded plan began on 2025-03-03, so this is day 34 counted from 0, the last of week 4.
  // Weeks 2 and 3 have ended without a check-in, and week 2 must come first.
  service.world.clock.set('2025-04-06T12:00:00+02:00');
  const debt = { kind: 'previous_week_debt', week_index: 2, week_end_ymd: '2025-03-23' };
  expect((await readPlan(service)).week_transition).toMatchObject({
    is_last_day: true,
    needs_weekly_checkin: false,
    missed_weekly_checkin: true,
    weekly_checkin_target: debt,
    weekly_debt: debt,
  });
});
