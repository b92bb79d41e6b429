import { normalizeStrengthAssessment } from './strengthAssessment';
import { normalizeStrengthGoal } from './strengthGoal';
import { normalizeStrengthResolvedState } from './strengthResolvedState';

const sample = { current_weight_kg: 60, current_reps: '5', goal_weight_kg: 100, goal_reps: 10 };

test.each([
  [
    'nothing is a disabled bench goal that nobody has set up',
    { exercise_id: 'curl', status: 'new' },
    { configured: false, enabled: false, exercise_id: 'bench_barbell', status: 'disabled', goal_reps: null },
  ],
  [
    'an enabled goal is active and takes a decimal comma',
    { enabled: true, goal_weight_kg: '72,5' },
    { configured: true, status: 'active', goal_weight_kg: 72.5 },
  ],
  [
    'the untouched sample figures are not the member’s',
    sample,
    {
      configured: true,
      knows_current_level: false,
      current_reps: null,
      goal_weight_kg: null,
      goal_reps: null,
    },
  ],
  [
    'the same figures in an enabled goal are',
    { ...sample, enabled: true },
    { knows_current_level: true, current_weight_kg: 60, current_reps: 5, goal_reps: 10 },
  ],
  [
    'a level that the member does not know is dropped',
    { ...sample, knows_current_level: false },
    { current_weight_kg: null, current_reps: null, goal_reps: 10 },
  ],
  [
    'repetitions alone tell the level of pull-ups',
    { exercise_id: 'pullup', current_reps: 8, goal_reps: 14 },
    { knows_current_level: true, goal_type: 'max_strength', metric_type: 'load_reps' },
  ],
  ['but not that of a bench press', { current_reps: 8 }, { configured: true, knows_current_level: false }],
  [
    '15 pull-ups are a matter of endurance',
    { exercise_id: 'pullup', goal_reps: 15 },
    { goal_type: 'repetition_endurance', metric_type: 'single_set_clean_reps' },
  ],
  [
    'unless the service says otherwise',
    { exercise_id: 'pullup', goal_reps: 15, goal_type: 'max_strength' },
    { goal_type: 'max_strength', metric_type: 'load_reps' },
  ],
])('%s', (_rule, input, expected) => {
  const goal = normalizeStrengthGoal(input);
  expect(goal).toMatchObject(expected);
  // The goal is normalised again on every read from the disk.
  expect(normalizeStrengthGoal(JSON.parse(JSON.stringify(goal)))).toEqual(goal);
});

describe('a level check', () => {
  const check = { assessment_id: ' a1 ', exercise_id: 'pullup', scheduled_ymd: '2025-01-07T00:00' };

  test('has a day, a status and at least one set', () => {
    expect(normalizeStrengthAssessment({ ...check, required_sets: 0, min_valid_sets: '2' })).toMatchObject({
      assessment_id: 'a1',
      scheduled_ymd: '2025-01-07',
      status: 'scheduled',
      required_sets: 1,
      min_valid_sets: 2,
    });
  });

  test.each([{ assessment_id: ' ' }, { exercise_id: 'curl' }, { scheduled_ymd: null }])(
    'with %j is dropped',
    (fault) => expect(normalizeStrengthAssessment({ ...check, ...fault })).toBeNull(),
  );
});

test.each([
  ['strength_entry_v1', 'ready', 'goal', true],
  ['strength_entry_v1', 'ready', 'setup', false],
  ['strength_entry_v2', 'ready', 'goal', false],
])('the entry %s, %s, %s is kept: %p', (version, state, action, kept) => {
  const entry = { version, state, action };
  expect(normalizeStrengthResolvedState({ entry })?.entry).toEqual(kept ? entry : null);
});

test('a level without repetitions or load is no level', () => {
  const state = { manual_current_level: { planned_reps: 5 }, observed_level: { reps: 0 } };
  expect(normalizeStrengthResolvedState(state)).toMatchObject({
    manual_current_level: null,
    observed_level: { reps: 0, weight_kg: null },
  });
});
