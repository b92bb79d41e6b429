/*
 * Checks how finished workouts, substitutions, resets and strength goals show in the plan that the
 * app reads back. Most tests change something through a route and then read the plan again, so
 * they see stored state rather than the answer to the change. The clock stands inside a running
 * week, and the shared date belongs to its third day.
 */
import { startService, type TestService } from '@testing/startService';
import type { WorkoutItem } from '../world/plan/workout';
import { NOW, readPlan, readSnapshot, saveProfile } from './plan.fixture';

let service: TestService;
beforeEach(() => {
  service = startService({ now: NOW });
});

/**
 * 19 March 2025 is a Wednesday, and days count from Monday as 0, hence day index 2.
 */
const TODAY = { user_id: 'usr_solo', ymd: '2025-03-19', week_index: 2, day_index: 2 };

const workouts = async (who = 'solo') => (await readPlan(service, who)).week_plan.map((day) => day.workout);
const trainingState = async () => (await readPlan(service)).training_state;
const complete = (body: object) => service.call('solo', 'POST /training/complete', { ...TODAY, ...body });

/**
 * Logs one exercise with a single set, taking the planned values from the item. The index is
 * passed separately because it names the place in the workout, which the item does not tell.
 */
function record(item: WorkoutItem | undefined, index: number, reps: number) {
  const result = {
    exercise_index: index,
    exercise_id: item?.exercise_id,
    exercise_name: item?.name,
    planned_sets: item?.sets,
    planned_reps: item?.reps,
    target_rir: '',
    measurement_type: 'repetitions',
    sets: [{ set_number: 1, actual_reps: reps, weight_kg: null, actual_duration_seconds: null }],
  };
  return complete({ source: 'planned', exercise_results: [result] });
}

test('a ticked day is found by its date, and changes the tag but not the personal revision', async () => {
  const before = await readSnapshot(service);
  // The indices point to Monday of the next week on purpose. Day 2 is completed all the same,
  // since the date decides.
  const answer = await complete({ source: 'manual', week_index: 3, day_index: 0 });
  // The earlier tag goes along with this read, so the new state comes back only if completing the
  // day has changed the tag.
  const after = await readSnapshot(service, 'solo', before.headers.get('ETag'));

  expect(before.body.training_state.completed_days).toEqual([0]);
  expect(answer.body.training_state).toMatchObject({ completed_days: [0, 2], last_completed_ymd: TODAY.ymd });
  expect(after.body.training_state).toEqual(answer.body.training_state);
  expect(after.body.current_revision).toBe(before.body.current_revision);

  // The following Monday opens a new week, whose state starts empty.
  service.world.clock.set('2025-03-24T08:00:00+01:00');
  expect(await trainingState()).toEqual({ completed_days: [], completed_meta: {}, completed_map: {} });
});

test('a result replaces its own predecessor, and the last exercise completes the day', async () => {
  const items = (await workouts())[2]?.items ?? [];
  // Sent out of order and with one repeat: the list must come back by exercise index, with 12
  // repetitions in place of the 10 sent first.
  await record(items[2], 2, 10);
  await record(items[1], 1, 8);
  await record(items[2], 2, 12);
  expect(await trainingState()).toMatchObject({
    completed_days: [0],
    completed_meta: {
      2: { exercise_results: [{ sets: [{ actual_reps: 8 }] }, { sets: [{ actual_reps: 12 }] }] },
    },
  });

  // The first and the final item are never recorded, and the day still counts as completed.
  for (let index = 3; index < items.length - 1; index++) await record(items[index], index, 10);
  expect((await trainingState()).completed_days).toEqual([0, 2]);
});

test('the sets of a substitute that was taken back return with it', async () => {
  const planned = (await workouts())[2]?.items[2];
  // Sends the same idempotency key both times, yet the second call has to apply the substitute
  // anew, because the first patch has been removed by then.
  const substitute = async () => {
    const { body } = await service.call('solo', 'POST /training/insights/substitution-apply', {
      week_key: '2025-03-17',
      week_index: 2,
      day_index: 2,
      workout_index: 0,
      exercise_index: 2,
      source_exercise_id: planned?.exercise_id,
      candidate_exercise_id: 'goblet_squat',
      source_item: {},
      workout: {},
      context: { goal: '', experience: '', equipment: '' },
      idempotency_key: 'substitution',
    });
    return body.patch.patch_id;
  };
  const id = await substitute();
  // The workout is read again so that the result carries the id of the substitute and not that of
  // the planned exercise.
  await record((await workouts())[2]?.items[2], 2, 9);
  // The cast only satisfies the typed route names; the path sent still contains the patch id.
  await service.call('solo', `DELETE /training/insights/patch/${id}` as 'DELETE /training');
  await substitute();
  expect((await trainingState()).completed_meta[2]?.exercise_results).toMatchObject([
    { exercise_id: 'goblet_squat', sets: [{ actual_reps: 9 }] },
  ]);
});

test('a workout with a result, or ticked off, stays as it was when the profile changes', async () => {
  const before = await workouts();
  await record(before[2]?.items[1], 1, 8);
  await complete({ source: 'manual', ymd: '2025-03-17', day_index: 0 });
  await saveProfile(service, 'solo', { goal: { equipment: 'none' } });
  const after = await workouts();
  // Day 0 is protected by its tick and day 2 by its single result. Day 4 has neither, so it
  // follows the new equipment.
  expect([after[0], after[2]]).toEqual([before[0], before[2]]);
  expect(after[4]?.kind).toBe('walk');
});

test('a reset puts the plan before its start and forgets what was done', async () => {
  await complete({ source: 'manual' });
  await service.call('solo', 'POST /training/reset', { user_id: 'usr_solo' });
  expect(await readPlan(service)).toMatchObject({
    plan_phase: 'prestart',
    training_state: { completed_days: [] },
  });
});

test('a strength goal shows on all days, and its exercise stands in the workout with the same sets', async () => {
  const week = await workouts('trainer');
  const types = ['training', 'recovery', 'recovery', 'training', 'recovery', 'recovery', 'recovery'];
  expect(week.map((workout) => workout.strength_focus?.day_type)).toEqual(types);
  const set = { weight_kg: 100, reps: 5, label: '100 кг × 5' };
  expect(week[0]?.strength_focus).toMatchObject({ exercise_id: 'bench_barbell', work_sets: [set, set, set] });
  // Matching against a list of one also proves that no second chest exercise remains beside the
  // goal's own. Its three sets of 5 at 100 kg agree with the work sets above.
  expect(week[0]?.items.filter((item) => item.primary_muscles?.includes('chest'))).toMatchObject([
    { exercise_id: 'bench_barbell', source: 'strength_focus', sets: 3, reps: '5', weight_kg: 100 },
  ]);
});

test('a level check takes its day, even a free one, and the others wait for it', async () => {
  const goal = {
    enabled: true,
    exercise_id: 'pullup',
    knows_current_level: false,
    current_weight_kg: null,
    current_extra_weight_kg: null,
    current_reps: null,
    goal_weight_kg: null,
    goal_extra_weight_kg: null,
    goal_reps: 12,
    updated_at: NOW,
  };
  // 20 March is day index 3. The day before it is expected to wait for the check instead of
  // showing a goal exercise.
  const setup = { goal, assessment_ymd: '2025-03-20', request_id: 'setup-0001' };
  await service.call('solo', 'POST /strength/setup', setup);
  const week = await workouts();
  expect(week[3]).toMatchObject({
    kind: 'strength',
    strength_focus: { day_type: 'assessment', exercise_id: 'pullup' },
  });
  expect(week[2]?.strength_goal_activation_policy).toEqual({
    mode: 'assessment_pending',
    assessment_ymd: '2025-03-20',
  });
});
