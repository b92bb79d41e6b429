import { randomUUID } from 'node:crypto';
import { addDays, type LocalDay } from '@/lib/localDay';
import { startService, type TestService } from '@testing/startService';
import { NOW } from '../plan.fixture';

const TODAY = '2025-03-19' as LocalDay;
const TOMORROW = addDays(TODAY, 1);
const TARGETS = { kcal: 2000, protein: 150, fat: 60, carbs: 220 };

let service: TestService;
beforeEach(() => {
  service = startService({ now: NOW });
});

const get = async (who: string, path: string) => (await service.call(who, `GET /coaching${path}`)).body;
const post = (who: string, path: string, body: object) => service.call(who, `POST /coaching${path}`, body);
const card = (who: string, day = TODAY, ward = 'usr_ward') =>
  get(who, `/workspace/detail?ward_id=${ward}&day=${day}`);

async function reportCommand(marked = 5) {
  const [workout] = (await card('ward')).workouts;
  const sets = workout.snapshot.flatMap((row: { sets: object[] }, exercise_index: number) =>
    row.sets.map((set, set_index) => ({ ...set, exercise_index, set_index })),
  );
  return {
    kind: 'report',
    request_id: randomUUID(),
    ward_id: 'usr_ward',
    base_revision: 0,
    workout_id: workout.workout_id,
    workout_revision: workout.revision,
    status: 'partial',
    sets: sets.slice(0, marked),
    note: 'Мало времени',
  };
}

async function targetsCommand(fields: object = {}) {
  const { access, target_revision: revision } = await card('trainer');
  return {
    kind: 'targets',
    request_id: randomUUID(),
    ward_id: 'usr_ward',
    base_revision: revision,
    link_id: access.link_id,
    consent_revision: access.consent_revision,
    effective_day: TOMORROW,
    ...TARGETS,
    ...fields,
  };
}

test('a report whose answer was lost counts once, and comes back in the workout as it was sent', async () => {
  const command = await reportCommand();
  service.fault('POST /coaching/workspace/command', { lose: 'answer' });
  await expect(post('ward', '/workspace/command', command)).rejects.toThrow();
  const again = await post('ward', '/workspace/command', command);
  expect(again).toMatchObject({ status: 200, body: { revision: expect.any(Number) } });
  expect(await service.control('GET /__control/applications')).toMatchObject({ [command.request_id]: 1 });

  const { status, sets, note } = command;
  const report = { revision: again.body.revision, status, sets, note };
  expect((await card('ward')).workouts).toMatchObject([{ report }]);
  expect((await card('trainer')).workouts).toMatchObject([{ report }]);
  expect((await post('ward', '/workspace/command', { ...command, note: '' })).status).toBe(422);
});

test.each([
  ['a stale base', { base_revision: 7 }, 409],
  ['a workout that changed', { workout_revision: 7 }, 409],
  ['an unknown workout', { workout_id: 'gone' }, 409],
  ['a cleared number of repetitions', { sets: [0] }, 422],
  ['a set that is not planned', { sets: [99] }, 422],
  ["somebody else's workout", { ward_id: 'usr_ward2' }, 422],
])('a report with %s is refused for good, never with 403 or 404', async (_name, change, status) => {
  const command = await reportCommand(1);
  const [set] = command.sets;
  const broken =
    'sets' in change
      ? { sets: [{ ...set, set_index: change.sets[0], reps: change.sets[0] || null }] }
      : change;
  const answer = await post('ward', '/workspace/command', { ...command, ...broken });
  expect(answer).toMatchObject({ status, body: { error: answer.body.detail.code } });
});

test('targets from tomorrow leave today alone, and each day of the plan says whose they are', async () => {
  const before = (await card('ward')).targets;
  expect((await post('trainer', '/workspace/command', await targetsCommand())).status).toBe(200);
  expect((await card('ward')).targets).toEqual(before);
  expect((await card('ward', TOMORROW)).assigned_nutrition.assignment).toMatchObject({
    effective_day: TOMORROW,
    source: 'trainer',
    daily: TARGETS,
  });
  const plan = await service.call('ward', 'GET /plan?user_id=usr_ward&auto_week=1');
  expect(plan.body.manual_nutrition_targets.days).toMatchObject({
    [TODAY]: { daily: before },
    [TOMORROW]: { source: 'trainer', daily: TARGETS },
  });
});

test('a trainer sees and changes only what the ward allows now', async () => {
  const command = await targetsCommand();
  await service.control('POST /__control/coaching/consent', { ward: 'ward', scopes: ['training.read'] });
  const seen = await card('trainer');
  expect(seen).toMatchObject({
    phone: '',
    targets: null,
    workouts: [{}],
    access: { scopes: ['training.read'] },
  });
  expect(seen).not.toHaveProperty('food');
  expect((await post('trainer', '/workspace/command', command)).status).toBe(403);

  expect(await card('trainer', TODAY, 'usr_ward2')).not.toHaveProperty('workouts');
  expect(await get('trainer', '/wards/usr_ward2/profile')).toMatchObject({ error: 'coaching_access_denied' });
  expect(await card('solo')).toMatchObject({ error: 'coaching_access_denied' });
  expect(await get('solo', '/workspace/roster?day=2025-03-19&q=&after=')).toEqual({
    items: [],
    next_cursor: null,
  });
});

test('a consent that changed meanwhile refuses a write made for the old one', async () => {
  const command = await targetsCommand();
  await service.control('POST /__control/coaching/consent', { ward: 'ward', scopes: ['food.assign'] });
  expect((await post('trainer', '/workspace/command', command)).status).toBe(409);
});

test('an ended link leaves the ward alone with their workouts; a suspended trainer only pauses it', async () => {
  const coached = await get('ward', '');
  expect(coached).toMatchObject({ trainer_id: 'usr_trainer', effective_trainer_id: 'usr_trainer' });
  await service.control('POST /__control/coaching/trainer', { status: 'suspended' });
  expect(await get('ward', '')).toMatchObject({ trainer_id: 'usr_trainer', effective_trainer_id: null });
  await service.control('POST /__control/coaching/trainer', { status: 'active' });

  const { relationship_revision: base } = await card('trainer');
  const command = { action: 'disconnect', request_id: randomUUID(), base_revision: base, reason: 'Переезд' };
  expect((await post('trainer', '/wards/usr_ward', command)).body).toMatchObject({ user_id: 'usr_trainer' });
  const alone = await get('ward', '');
  expect(alone).toMatchObject({ trainer_id: null, effective_trainer_id: null });
  expect(alone.revision).toBeGreaterThan(coached.revision);
  expect(await card('ward')).toMatchObject({ workouts: [{}], targets: null, access: { link_id: null } });
  expect(await get('ward', '/data-consent')).toMatchObject({ link: null, scopes: [] });
  expect(await card('trainer')).toMatchObject({ error: 'coaching_access_denied' });
  expect((await post('trainer', '/wards/usr_ward', command)).status).toBe(200);
});
