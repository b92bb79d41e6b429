import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { todayGetWeek } from '../plan/planDay';
import { refreshPlanSnapshot } from '../planStore/planRefresh';
import { getPersonalPlanMutationCapability, getPlanStoreState } from '../planStore/planStore';
import { getStrengthGoal } from '../strength/strengthGoalStore';
import { mergeTrainingProjection, preservesNonTrainingProjection } from './trainingProjection';
import { refreshStrengthTrainingProjection } from './trainingProjectionRefresh';

async function holdPlan() {
  const service = startService();
  const query = { userId: (await signIn(service, 'trainer')).user_id };
  await getStrengthGoal();
  const { plan } = (await refreshPlanSnapshot(query)).state;
  return { service, query, plan };
}

test('only training is taken from the fresh plan, by date and else by position', () => {
  const meals = [{}];
  const base = {
    goal: 'cut',
    training_state: {},
    week_plan: [{ ymd: 'a', meals }, { ymd: 'b' }, { ymd: 'c' }],
  };
  const days = [
    { ymd: 'x', workout: 1, meals: [] },
    { ymd: 'c', strength_note: 2 },
  ];
  const merged = mergeTrainingProjection(base, { goal: 'gain', training_state: null, week: { days } });
  expect(merged).toEqual({
    goal: 'cut',
    training_state: null,
    week_plan: [
      { ymd: 'a', meals, workout: 1 },
      { ymd: 'b', strength_note: 2 },
      { ymd: 'c', strength_note: 2 },
    ],
  });
  expect(preservesNonTrainingProjection(base, merged)).toBe(true);
  expect(preservesNonTrainingProjection(base, { ...merged, goal: 'gain' })).toBe(false);
});

test('the refresh names the strength goal, keeps the meals, and they can be edited afterwards', async () => {
  const { service, query, plan } = await holdPlan();
  const snapshot = service.hold('GET /v2/plan/snapshot');
  const result = await refreshStrengthTrainingProjection(query);
  expect(service.requests('GET /plan')).toMatchObject([{ query: { strength_focus_enabled: 'true' } }]);
  expect(todayGetWeek(result.plan)[0]?.meals).toBe(todayGetWeek(plan)[0]?.meals);

  await snapshot.arrived;
  snapshot.release();
  await refreshPlanSnapshot(query);
  expect(getPersonalPlanMutationCapability(query).enabled).toBe(true);
});

test('another week is never merged into the held one', async () => {
  const { service, query, plan } = await holdPlan();
  service.tamper('GET /plan', (fresh) => ({ ...fresh, week_index: 9 }));
  const snapshot = service.hold('GET /v2/plan/snapshot');
  expect((await refreshStrengthTrainingProjection(query)).reason).toBe('nutrition_invariant_failed');
  await snapshot.arrived;
  expect(getPlanStoreState(query).plan).toBe(plan);
  snapshot.release();
});

test('an answer for a member who has left is dropped', async () => {
  const { service, query } = await holdPlan();
  const answer = service.hold('GET /plan');
  const refresh = refreshStrengthTrainingProjection(query);
  await answer.arrived;
  await signOut();
  answer.release();
  expect((await refresh).reason).toBe('account_changed');
  expect(getPlanStoreState(query).plan).toBeNull();
});
