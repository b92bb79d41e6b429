/*
 * Pins down what `buildPlanRequest` makes of one profile and one strength goal. The first test
 * compares the whole decoded query, so an added, dropped or moved parameter fails it; the second
 * compares only keys, varying one input at a time.
 */
import { defaultStrengthGoal, type StrengthGoal } from '@/lib/strength/strengthGoal';
import { buildPlanRequest } from './planRequest';

/**
 * Values as a member's profile holds them, which the query must turn into its own terms: "82,5"
 * becomes 82.5, "5,1" becomes 1,5, and the pork flag and the allergy both end up as `avoid_foods`.
 */
const PROFILE = {
  version: 2,
  basic: { user_id: 'u1', weight: '82,5' },
  goal: {
    goal: 'Сушка',
    experience: 'Средний',
    equipment: 'gym',
    training_days_pref: '5,1',
    returning: '2–4 недели',
  },
  dietary: { noPork: true, allergies: ['Яйца'] },
};

/**
 * `current_reps` is filled although the level is unknown, so its absence from the expected query
 * proves something.
 */
const GOAL: StrengthGoal = {
  ...defaultStrengthGoal(),
  enabled: true,
  exercise_id: 'pullup',
  knows_current_level: false,
  current_reps: 5,
  goal_weight_kg: null,
  goal_extra_weight_kg: null,
  goal_reps: 12,
};

test('the query has its values in a fixed order, and no level that the member does not know', () => {
  // Freezes the clock, from which `t=7` at the end of the query comes.
  jest.useFakeTimers({ now: 7 });
  expect(decodeURIComponent(new URL(buildPlanRequest(PROFILE, GOAL).url).search)).toBe(
    '?user_id=u1&goal=cut&strength_focus_enabled=true&strength_exercise_id=pullup&strength_knows_current_level=false' +
      '&strength_goal_reps=12&weight_kg=82.5&auto_week=1&planner=v2&debug=0&view=mobile_plan' +
      '&include_next_week_preview=0&snapshot_contract=personal_mobile_v1&days_per_week=4&experience=intermediate' +
      '&equipment=gym&training_days_pref=1,5&returning=2_4w&avoid_foods=pork&avoid_foods=eggs&t=7',
  );
  expect(buildPlanRequest(PROFILE, null).url).toContain('strength_focus_enabled=false&weight_kg');
});

test('the key follows the strength goal, but not the order of the foods to avoid', () => {
  const keyOf = (avoid_foods: string, goal = GOAL) => buildPlanRequest({ ...PROFILE, avoid_foods }, goal).key;
  expect(keyOf('soy,honey')).toBe(keyOf('honey,soy'));
  expect(keyOf('soy')).not.toBe(keyOf('honey'));
  expect(keyOf('soy')).not.toBe(keyOf('soy', { ...GOAL, updated_at: '2030-01-01T00:00:00Z' }));
});
