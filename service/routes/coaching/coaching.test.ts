/*
 * Tests coaching from both sides of the link, the ward's and the trainer's, over the service's
 * endpoints. Most commands are built from a fresh read, because they must name the revisions they
 * were made for; a test then sends them unchanged, repeated, or after something else has moved on.
 * Control routes change consent and the trainer's status in between. By the statuses expected
 * here, 409 stands for state that has changed, 422 for content that cannot be accepted and 403 for
 * a missing right.
 */
import { randomUUID } from 'node:crypto';
import { addDays, type LocalDay } from '@/lib/localDay';
import { http } from '@/platform/http';
import { startService, type TestService } from '@testing/startService';
import { NOW } from '../plan.fixture';

/**
 * Written out by hand, while the service starts at NOW from the plan's fixture. The tests treat
 * the two as one day, so they have to change together.
 */
const TODAY = '2025-03-19' as LocalDay;
const TOMORROW = addDays(TODAY, 1);
/**
 * Serves as a day's targets and, in the diary test, as the values per 100 grams of a home-made
 * food.
 */
const TARGETS = { kcal: 2000, protein: 150, fat: 60, carbs: 220 };

let service: TestService;
beforeEach(() => {
  service = startService({ now: NOW });
});

/**
 * Gives the body alone, so a refused read shows up as a body with an error; post keeps the whole
 * response for tests of the status.
 */
const get = async (who: string, path: string) => (await service.call(who, `GET /coaching${path}`)).body;
const post = (who: string, path: string, body: object) => service.call(who, `POST /coaching${path}`, body);
const card = (who: string, day = TODAY, ward = 'usr_ward') =>
  get(who, `/workspace/detail?ward_id=${ward}&day=${day}`);

/**
 * Builds a report on the ward's first workout of the day, with the revision the card shows now.
 * The nested plan is flattened into sets that carry their own position, and the first few are
 * marked. If the first exercise has three sets, the fifth marked one is exercise_index 1,
 * set_index 1.
 */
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

/**
 * Reads the trainer's card for the link, the consent revision and the target revision, and so
 * freezes the state of that moment. A test that changes consent has to call this first if it wants
 * the command to be outdated.
 */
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
  // The write is carried out and only its answer gets lost, so the first call rejects although the
  // report is stored. The second call then has to be recognised by its request_id.
  service.fault('POST /coaching/workspace/command', { lose: 'answer' });
  await expect(post('ward', '/workspace/command', command)).rejects.toThrow();
  const again = await post('ward', '/workspace/command', command);
  expect(again).toMatchObject({ status: 200, body: { revision: expect.any(Number) } });
  // Counts the writes carried out per request id: two calls, one application.
  expect(await service.control('GET /__control/applications')).toMatchObject({ [command.request_id]: 1 });

  const { status, sets, note } = command;
  const report = { revision: again.body.revision, status, sets, note };
  expect((await card('ward')).workouts).toMatchObject([{ report }]);
  expect((await card('trainer')).workouts).toMatchObject([{ report }]);
  // The same request_id with another note is not a repeat, and is refused instead of getting the
  // first answer.
  expect((await post('ward', '/workspace/command', { ...command, note: '' })).status).toBe(422);
});

// In the two rows with sets, the number stands for both the set's position and its repetitions, as
// the code below unpacks it.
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
  // 0 gives set_index 0 with reps null, a planned set whose number was cleared; 99 gives a
  // set_index outside the plan with reps that are filled in. The other rows replace fields of the
  // command directly.
  const broken =
    'sets' in change
      ? { sets: [{ ...set, set_index: change.sets[0], reps: change.sets[0] || null }] }
      : change;
  const answer = await post('ward', '/workspace/command', { ...command, ...broken });
  // The code has to appear twice in the body, as the error and inside detail.
  expect(answer).toMatchObject({ status, body: { error: answer.body.detail.code } });
});

test('targets from tomorrow leave today alone, and each day of the plan says whose they are', async () => {
  // Taken before the command, so that the comparison proves today's targets did not move.
  const before = (await card('ward')).targets;
  expect((await post('trainer', '/workspace/command', await targetsCommand())).status).toBe(200);
  expect((await card('ward')).targets).toEqual(before);
  expect((await card('ward', TOMORROW)).assigned_nutrition.assignment).toMatchObject({
    effective_day: TOMORROW,
    source: 'trainer',
    daily: TARGETS,
  });
  // The plan is another way to the same targets: today keeps the old ones and tomorrow names the
  // trainer as the source.
  const plan = await service.call('ward', 'GET /plan?user_id=usr_ward&auto_week=1');
  expect(plan.body.manual_nutrition_targets.days).toMatchObject({
    [TODAY]: { daily: before },
    [TOMORROW]: { source: 'trainer', daily: TARGETS },
  });
});

test('a trainer sees and changes only what the ward allows now', async () => {
  // Built while the trainer may still assign food. The consent is then cut to training.read, and
  // the same command gets 403.
  const command = await targetsCommand();
  await service.control('POST /__control/coaching/consent', { ward: 'ward', scopes: ['training.read'] });
  const seen = await card('trainer');
  // Workouts stay visible under training.read, while the phone is blanked, the targets are null
  // and the food is left out altogether.
  expect(seen).toMatchObject({
    phone: '',
    targets: null,
    workouts: [{}],
    access: { scopes: ['training.read'] },
  });
  expect(seen).not.toHaveProperty('food');
  expect((await post('trainer', '/workspace/command', command)).status).toBe(403);

  // A ward who is not open to this trainer still yields a card, only without workouts, whereas the
  // profile is refused. Somebody who is no trainer gets an error for the card and an empty roster.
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
  // The new consent still contains food.assign, so the right is not what is missing. The command
  // names the earlier consent_revision, hence 409 and not the 403 of the test above.
  await service.control('POST /__control/coaching/consent', { ward: 'ward', scopes: ['food.assign'] });
  expect((await post('trainer', '/workspace/command', command)).status).toBe(409);
});

test('an ended link leaves the ward alone with their workouts; a suspended trainer only pauses it', async () => {
  const coached = await get('ward', '');
  expect(coached).toMatchObject({ trainer_id: 'usr_trainer', effective_trainer_id: 'usr_trainer' });
  await service.control('POST /__control/coaching/trainer', { status: 'suspended' });
  // Suspension keeps trainer_id and clears only effective_trainer_id, so the link can resume once
  // the trainer is active again.
  expect(await get('ward', '')).toMatchObject({ trainer_id: 'usr_trainer', effective_trainer_id: null });
  await service.control('POST /__control/coaching/trainer', { status: 'active' });

  // Read after the trainer is active again, so the command rests on the relationship as it is when
  // the link ends.
  const { relationship_revision: base } = await card('trainer');
  const command = { action: 'disconnect', request_id: randomUUID(), base_revision: base, reason: 'Переезд' };
  expect((await post('trainer', '/wards/usr_ward', command)).body).toMatchObject({ user_id: 'usr_trainer' });
  const alone = await get('ward', '');
  expect(alone).toMatchObject({ trainer_id: null, effective_trainer_id: null });
  // The ward's revision must go on rising when the link ends and not start anew.
  expect(alone.revision).toBeGreaterThan(coached.revision);
  // The workout outlives the link, but the targets and the link id do not.
  expect(await card('ward')).toMatchObject({ workouts: [{}], targets: null, access: { link_id: null } });
  expect(await get('ward', '/data-consent')).toMatchObject({ link: null, scopes: [] });
  expect(await card('trainer')).toMatchObject({ error: 'coaching_access_denied' });
  // The trainer has no access any more, yet the repeated command succeeds because its request_id
  // was already carried out.
  expect((await post('trainer', '/wards/usr_ward', command)).status).toBe(200);
});

describe('the diary, which has two doors', () => {
  const diary = () => get('ward', `/nutrition/day?day=${TODAY}`);
  // Reads the diary's revision anew for each command, so a command is current unless the test says
  // otherwise. The fields come last and can replace the meal or the base.
  const send = async (fields: object) =>
    post('ward', '/nutrition/command', {
      request_id: randomUUID(),
      day: TODAY,
      base_revision: (await diary()).revision,
      meal: 'breakfast',
      ...fields,
    });

  test("food added here is there under the schedule's own meal, and a write there makes this one stale", async () => {
    // Kept from before the first addition, to serve as the stale base further down.
    const { revision } = await diary();
    const added = await send({ action: 'add', grams: 150, food_id: 'grainy_curd' });
    expect(added).toMatchObject({ status: 200, body: { replayed: false } });
    // The personal diary shows the same item at the same revision, so both doors lead to one
    // record.
    const personal = await service.call('ward', `GET /nutrition/personal/day?user_id=usr_ward&day=${TODAY}`);
    expect(personal.body).toMatchObject({ revision: added.body.revision, items: [{ grams: 150 }] });

    const own = { action: 'add', grams: 40, name: 'Домашний хлеб', per100_override: TARGETS };
    expect((await send({ ...own, base_revision: revision })).status).toBe(409);
    expect((await send({ ...own, meal: 'snack', grams: 0 })).status).toBe(422);
    await send({ ...own, meal: 'snack' });
    // Confirms breakfast, the default meal, and leaves the snack open. That difference decides the
    // two removals below.
    await send({ action: 'confirm' });
    const { items } = await diary();
    expect(items).toMatchObject([
      { meal: 'breakfast', confirmed: true },
      { meal: 'snack', confirmed: false, name: 'Домашний хлеб' },
    ]);
    // The item belongs to the confirmed breakfast and cannot be removed; the one in the open snack
    // can.
    expect((await send({ action: 'remove', item_id: items[0].id })).status).toBe(409);
    expect((await send({ action: 'remove', meal: 'snack', item_id: items[1].id })).status).toBe(200);
    // With the snack gone, breakfast alone makes up what the trainer sees as eaten.
    expect((await card('trainer')).actual.kcal).toBe(items[0].macros.kcal);
  });
});

test("feedback is the trainer's to write and the ward's to read", async () => {
  const query = `/workspace/feedback?ward_id=usr_ward&day=${TODAY}`;
  const { items, can_edit, context } = await get('trainer', query);
  expect([items, can_edit]).toEqual([[], true]);
  // The context from the trainer's read is passed back as it came. The base follows it, so 0,
  // meaning no feedback yet, wins over a base the context might hold.
  const command = { request_id: randomUUID(), ward_id: 'usr_ward', day: TODAY, ...context, base_revision: 0 };
  const feedback = { reaction: 'strong', comment: 'Так держать' };
  expect((await post('trainer', '/workspace/feedback', { ...command, ...feedback })).status).toBe(200);
  expect(await get('ward', query)).toMatchObject({ can_edit: false, items: [feedback] });
  // A new request_id makes this a write of its own, so the 403 comes from who sends it and not
  // from a repeated id.
  const own = { ...command, ...feedback, request_id: randomUUID() };
  expect((await post('ward', '/workspace/feedback', own)).status).toBe(403);
});

describe('the body', () => {
  // The body mass index is not among these values; the service adds it to the report.
  const BODY = { weight_kg: 67.4, waist_cm: 76, neck_cm: 33, hip_cm: 101, chest_cm: 92, biceps_cm: 29 };
  const progress = (who = 'ward') => get(who, '/workspace/progress?ward_id=usr_ward');

  test('a weekly report is taken when it is due, and moves the next one a week on', async () => {
    const { next_report_day: due, reports } = await progress();
    // A function, so that each attempt has its own request_id and the early refusal has no part in
    // the later success.
    const command = () => ({ request_id: randomUUID(), values: BODY });
    expect((await post('ward', '/workspace/weekly-report', command())).status).toBe(409);
    // Moves to 19:00 on the due day, the moment from which this test expects the report to be
    // taken.
    service.world.clock.set(`${due}T19:00:00+01:00`);
    expect((await post('ward', '/workspace/weekly-report', command())).status).toBe(200);
    const after = await progress('trainer');
    expect(after).toMatchObject({
      next_report_day: addDays(due, 7),
    });
    expect(after.items[0]).toMatchObject({ kind: 'weekly', date: due });
    // One report more, and the new one comes first in the list.
    expect(after.reports).toHaveLength(reports.length + 1);
    expect(after.reports[0]).toMatchObject({ date: due, ...BODY, bmi: 24.2 });
  });

  test('a measurement of a day replaces the earlier one only by its revision', async () => {
    // An unknown measure is sent as null and has to come back as null, not be dropped or filled
    // in.
    const values = { ...BODY, neck_cm: null };
    const save = (base: number) =>
      post('ward', '/workspace/measurements', {
        request_id: randomUUID(),
        measurement_day: TODAY,
        base_revision: base,
        values,
      });
    const { revision } = (await save(0)).body;
    // The base 0 was right while the day had no measurement. Now the first save's revision is
    // needed, and with it the last save passes.
    expect((await save(0)).status).toBe(409);
    expect((await progress()).items[0]).toMatchObject({
      kind: 'measurement',
      date: TODAY,
      revision,
      ...values,
    });
    expect((await save(revision)).status).toBe(200);
  });

  test('photos are for the ward and, if they allow it, the trainer', async () => {
    const { reports } = await progress();
    // Not every report has photos, so the first one that does is used.
    const { front } = reports.find(({ photos }: { photos?: object }) => photos).photos;
    const list = await get('trainer', '/workspace/photo-reports?ward_id=usr_ward&offset=0');
    const image = `/coaching/workspace/photo-reports/image/${list.items[0].photos[0].photo_id}`;
    // Gives the statuses in a fixed order: the front photo of a progress report, then the image of
    // a photo report. Each request signs in anew, so it carries a token of the person asked for.
    const statuses = (who: string) =>
      Promise.all(
        [front, image].map(async (path: string) => {
          const { access_token: token } = service.signIn(who).auth;
          return (
            await http.request(`https://service${path}`, { headers: { Authorization: `Bearer ${token}` } })
          ).status;
        }),
      );
    expect(await statuses('trainer')).toEqual([200, 200]);
    // A stranger is refused in two ways: the progress photo answers 403, the report's image 404 as
    // if it did not exist.
    expect(await statuses('solo')).toEqual([403, 404]);
    // Leaves the trainer the measurements but not the photos. Both images are then closed to them,
    // progress still opens with photos_allowed false, and the ward's own access does not change.
    await service.control('POST /__control/coaching/consent', {
      ward: 'ward',
      scopes: ['measurements.read'],
    });
    expect(await statuses('trainer')).toEqual([403, 403]);
    expect(await statuses('ward')).toEqual([200, 200]);
    expect(await progress('trainer')).toMatchObject({ photos_allowed: false, strength: [] });
  });
});
