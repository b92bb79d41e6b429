/*
 * Tests the strength goal through a running service: setting it up, checking the level on the
 * appointed day, and reaching the goal by way of a logged workout. Each test starts on 12 March
 * 2025 and moves the service's clock forward by hand when a later day is needed.
 */
import { startService, type TestService } from '@testing/startService';
import { readPlan } from './plan.fixture';

const goal = {
  enabled: true,
  exercise_id: 'bench_barbell',
  knows_current_level: false,
  current_weight_kg: null,
  current_extra_weight_kg: null,
  current_reps: null,
  goal_weight_kg: 100,
  goal_extra_weight_kg: null,
  goal_reps: 5,
  updated_at: '2025-03-12T09:00:00.000Z',
};

let service: TestService;
beforeEach(() => {
  service = startService({ now: '2025-03-12T09:00:00Z' });
});

/**
 * The request id is fixed on purpose: a second call is a repeat if the day is the same, and a
 * misuse of the id if it differs.
 */
const setUp = (day: string) =>
  service.call('solo', 'POST /strength/setup', { goal, assessment_ymd: day, request_id: 'strength_setup_1' });

function complete(id: string, lifted: [weightKg: number | null, reps: number][]) {
  const sets = lifted.map(([weightKg, reps], index) => ({
    set_number: index + 1,
    actual_weight_kg: weightKg,
    actual_reps: reps,
  }));
  const body = { sets, body_weight_kg: null, note: null, request_id: `check_${service.requests().length}` };
  return service.call('solo', `POST /strength/assessment/${id}/complete`, body);
}

test('a set-up sent again is answered as before; its id with other content is refused', async () => {
  const first = await setUp('2025-03-12');
  expect((await setUp('2025-03-12')).body).toEqual({ ...first.body, idempotent_replay: true });
  expect((await setUp('2025-03-13')).body.detail.code).toBe('mutation_request_id_reused');
});

test('a level check waits for its day and for even sets, and confirms only once', async () => {
  const id = (await setUp('2025-03-13')).body.assessment.assessment_id;
  // The two lifted sets lie close together, 80 and 82.5 kg. The third, without weight or
  // repetitions, stands for a set not done.
  const even: Parameters<typeof complete>[1] = [
    [80, 5],
    [82.5, 5],
    [null, 0],
  ];
  expect((await complete(id, even)).body.detail.code).toContain('future');

  service.world.clock.set('2025-03-13T09:00:00Z');
  // A drop from 80 to 40 kg is too uneven to confirm a level, so the check stays open and can be
  // completed again below.
  const uneven = await complete(id, [
    [80, 5],
    [40, 5],
  ]);
  expect(uneven.body).toMatchObject({ confirmed: false, assessment: { status: 'needs_repeat' } });

  const confirmed = await complete(id, even);
  const { personalRevision } = service.member();
  // The heavier set becomes the verified weight. The body weight is filled in although the request
  // sent null.
  expect(confirmed.body.goal).toMatchObject({
    verified_weight_kg: 82.5,
    verified_body_weight_kg: 82,
    resolved_state: { entry: { state: 'ready' } },
  });
  // Key 3 is Thursday 13 March, counting from Monday as 0. Arrays must match in length, so the
  // empty third set may not appear in the log.
  expect((await readPlan(service)).training_state.completed_meta).toMatchObject({
    3: { exercise_results: [{ sets: [{ weight_kg: 80 }, { weight_kg: 82.5 }] }] },
  });
  expect((await complete(id, even)).body).toEqual(confirmed.body);
  // An unchanged revision shows that the second confirmation wrote nothing, beyond merely
  // answering alike.
  expect(service.member().personalRevision).toBe(personalRevision);
});

test("the goal's exercise logged in a workout enters the journal, and can reach the goal", async () => {
  service.world.clock.set('2025-03-13T09:00:00Z');
  // Three sets for three planned ones make the check-in complete. The next level, 122.5 kg, lies
  // 2.5 kg above the 120 kg lifted.
  const sets = [1, 2, 3].map((set_number) => ({
    set_number,
    actual_reps: 5,
    weight_kg: 120,
    actual_duration_seconds: null,
  }));
  const bench = {
    exercise_index: 0,
    exercise_id: 'bench_barbell',
    exercise_name: 'Жим',
    planned_sets: 3,
    planned_reps: '5',
    target_rir: '',
    measurement_type: 'repetitions',
    sets,
  };
  const day = { user_id: 'usr_trainer', ymd: '2025-03-13', week_index: 2, day_index: 3 };
  await service.call('trainer', 'POST /training/complete', {
    ...day,
    source: 'planned',
    exercise_results: [bench],
  });

  expect((await service.call('trainer', 'GET /strength/goal/me')).body.resolved_state).toMatchObject({
    entry: { state: 'achieved' },
    latest_checkin: { day_ymd: '2025-03-13', completion_status: 'complete' },
    recommended_next_level: { weight_kg: 122.5 },
  });
});
