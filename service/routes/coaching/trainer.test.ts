/*
 * Runs the coaching routes from outside, as named accounts calling a service started at a fixed
 * moment. The helpers `get`, `post` and `command` read current revisions and consents from the
 * service, so a test spells out only what it wants to be different. The tests follow appointments
 * with their workouts, money, leaders, the roster, becoming a trainer, and finally the reading
 * screens for five accounts. Many expected numbers and ids depend on the data the service starts
 * with.
 */
import { randomUUID } from 'node:crypto';
import { addDays, type LocalDay } from '@/lib/localDay';
import { startService, type TestService } from '@testing/startService';
import type { ExerciseRow } from '../../world/coaching/workouts';
import { NOW } from '../plan.fixture';

/**
 * The clock started at `NOW` has to show this day, because the day before it must be refused as
 * past.
 */
const TODAY = '2025-03-19' as LocalDay;
const FRIDAY = addDays(TODAY, 2);

let service: TestService;
// Each test starts its own service, so none may count on what another one changed.
beforeEach(() => {
  service = startService({ now: NOW });
});

const get = async (path: string, who = 'trainer') => (await service.call(who, `GET /coaching/${path}`)).body;
/**
 * The body is spread after the random `request_id`, so a test can pin its own id and send the very
 * same request twice.
 */
const post = (path: string, body: object, who = 'trainer') =>
  service.call(who, `POST /coaching/${path}`, { request_id: randomUUID(), ...body });

const dayOf = (day = TODAY) => get(`schedule/day?day=${day}`);

/** The evening appointment of that day as a command for it. */
async function command(fields: object = {}, day = TODAY) {
  // Takes the first appointment of the day, so the day must have one. Ids and revisions are read
  // fresh, which leaves the overridden fields as the only reason for a refusal.
  const [held] = (await dayOf(day)).items;
  const { context } = await get(`workouts?day=${day}&ward_id=usr_ward`);
  return {
    appointment_id: held.appointment_id,
    base_revision: held.revision,
    ward_id: 'usr_ward',
    action: 'move',
    day,
    start_minute: held.start_minute,
    duration_minutes: held.duration_minutes,
    workout_id: held.workout_id,
    workout_revision: held.workout_revision,
    link_id: held.link_id,
    consent_revision: context.consent_revision,
    ...fields,
  };
}

/**
 * Spread over a move, this turns it into a booking: there is no appointment yet, so the base
 * revision is 0, and no workout is attached.
 */
const booking = {
  action: 'book',
  appointment_id: 'new',
  base_revision: 0,
  workout_id: null,
  workout_revision: null,
};

// Each row changes a valid move of today's appointment. Minutes count from midnight: 20 * 60 + 30
// = 1230 is 20:30, past the working hours, and 1050 is 17:30, where the ward is already busy.
// Attendance is refused because the evening appointment still lies ahead of the clock.
test.each([
  ['outside_hours', { start_minute: 20 * 60 + 30 }],
  ['past', { day: addDays(TODAY, -1) }],
  ['ward_overlap', { ...booking, start_minute: 17 * 60 + 30 }],
  ['attendance_future', { action: 'attended', consent_revision: null }],
])('the calendar refuses with %s', async (code, fields) => {
  const answer = await post('schedule/appointments', await command(fields));
  expect(answer).toMatchObject({ status: 409, body: { error: `coaching_schedule_${code}` } });
});

test('a moved appointment takes its workout along, and a changed workout its appointment', async () => {
  const to = addDays(FRIDAY, 1);
  expect((await post('schedule/appointments', await command({ day: to }, FRIDAY))).status).toBe(200);
  expect(await dayOf(FRIDAY)).toMatchObject({ items: [], moved: [{ new_day: to }] });
  const [workout] = (await get(`workouts?day=${to}&ward_id=usr_ward`)).items;
  const [held] = (await dayOf(to)).items;
  // Moving gives the workout a new revision on its new day, and the appointment must point at that
  // one, or the next command built from it would be stale.
  expect(held).toMatchObject({ workout_id: workout.workout_id, workout_revision: workout.revision });

  const { context } = await get(`workouts?day=${to}&ward_id=usr_ward`);
  // A stored row holds the whole exercise, while the save command is strict and takes only its
  // source, id and version beside note and sets, so the rows are flattened before they go back.
  const exercises = workout.snapshot.map(({ exercise, note, sets }: ExerciseRow) => {
    const { source, exercise_id, version } = exercise;
    return { source, exercise_id, version, note, sets };
  });
  const saved = await post('workouts', {
    workout_id: workout.workout_id,
    base_revision: workout.revision,
    ward_id: 'usr_ward',
    link_id: context.link_id,
    consent_revision: context.consent_revision,
    day: to,
    title: 'Ноги',
    exercises,
    cancelled: false,
  });
  expect(saved.body).toMatchObject({ replayed: false });
  expect((await dayOf(to)).items).toMatchObject([{ workout_revision: saved.body.revision }]);
  const history = await get(`schedule/history?appointment_id=${held.appointment_id}`);
  // History runs newest first: the save of the workout, the move before it, and the booking that
  // started it all.
  expect(history.items.map(({ action }: { action: string }) => action)).toEqual([
    'workout_updated',
    'move',
    'book',
  ]);
});

test('a return is reserved once, however often it is sent', async () => {
  const { account } = await get('share');
  const bank = {
    recipient_name: 'Иванов Дмитрий',
    account_number: '4'.repeat(20),
    bank_name: 'Банк Пример',
    bik: '0'.repeat(9),
    correspondent_account: '3'.repeat(20),
    bank_inn: '7'.repeat(10),
    currency: 'RUB',
  };
  // The id is fixed here because the same order is sent twice.
  const order = {
    request_id: randomUUID(),
    base_revision: account.revision,
    amount_minor: 50_000,
    bank_details: bank,
  };
  const first = await post('share/returns', order);
  expect((await post('share/returns', order)).body).toMatchObject(first.body);
  // Reserving twice would show 100 000 instead of 50 000. The trailing `{}` matches any object,
  // and since array lengths must agree, it stands for one return that was there from the start.
  expect(await get('share')).toMatchObject({
    account: { reserved_minor: 50_000, available_minor: account.available_minor - 50_000 },
    returns: { items: [{ return_id: first.body.return_id, status: 'requested' }, {}] },
  });
  // The revision is compared before the details are looked at, so 0 has to be the profile's
  // current revision for this request to reach the bank check and get its 422.
  const short = { ...bank, bik: '1' };
  expect((await post('share/bank-profile', { base_revision: 0, bank_details: short })).status).toBe(422);
});

test('a full package is credited once, and the next one starts empty', async () => {
  await service.control('POST /__control/coaching/fund', { balance_minor: 25_000, package_minor: 15_000 });
  const { current } = await get('research/current');
  const order = { request_id: randomUUID(), preview_sha256: current.preview_sha256 };
  const first = await post('research/submit', order);
  expect((await post('research/submit', order)).body).toMatchObject(first.body);
  // Without a pinned id this is a new request, so it is not answered as a repeat, and the old
  // preview hash no longer fits the package that followed.
  expect((await post('research/submit', { preview_sha256: current.preview_sha256 })).status).toBe(409);
  // 25 000 on the balance and 15 000 from the package make 40 000; a second credit would give 55
  // 000.
  expect(await get('share')).toMatchObject({ account: { balance_minor: 40_000, available_minor: 40_000 } });
  expect(await get('research/current')).toMatchObject({
    current: { sequence: current.sequence + 1, amount_minor: 0, can_submit: false },
    history: [{ amount_minor: 15_000, status: 'credited' }, {}, {}],
  });
});

test('the table of leaders names the caller, and a blocked section opens nothing but the fund', async () => {
  const { items, history } = await get('leaders');
  expect(items.find((row: { is_me: boolean }) => row.is_me)).toMatchObject({ place: 3 });
  expect(await get(`leaders?period=${history[0]}`)).toMatchObject({ state: 'closed' });
  await service.control('POST /__control/coaching/section', { blocked: true });
  const paths = ['leaders', `workspace/detail?ward_id=usr_ward&day=${TODAY}`, 'share', 'directory/mine'];
  const answers = await Promise.all(paths.map((path) => service.call('trainer', `GET /coaching/${path}`)));
  // `Promise.all` keeps the order of `paths`: leaders and the ward's detail are closed, while the
  // share and the directory still answer.
  expect(answers.map(({ status }) => status)).toEqual([403, 403, 200, 200]);
});

test('of thirty wards the trainer sees what each allows, and nobody whose coaching has ended', async () => {
  const roster = (after: string) => get(`workspace/roster?day=${TODAY}&q=&after=${after}`);
  const first = await roster('');
  // The roster comes in pages of 20, so thirty wards need a second call with the cursor of the
  // first: 20 and then 10.
  const wards = [...first.items, ...(await roster(first.next_cursor)).items];
  expect(wards).toHaveLength(30);
  const unknown = { kcal: null, protein: null, fat: null, carbs: null };
  const card = (who: string) => wards.find(({ user_id: id }) => id === `usr_${who}`);
  expect(card('ward3')).toMatchObject({ training_status: 'skipped', phone: expect.stringMatching(/^\+7/) });
  // What a ward does not share looks empty rather than zero: `ward5` shows only the training
  // status, and `ward14` not even that. The 403s below check that asking for the hidden parts
  // directly does not get round this.
  expect(card('ward5')).toMatchObject({ training_status: 'planned', phone: '', percentages: unknown });
  expect(card('ward14')).toMatchObject({ training_status: null, phone: '', percentages: unknown });

  const statusOf = async (path: string) => (await service.call('trainer', `GET /coaching/${path}`)).status;
  expect(await statusOf('workspace/progress?ward_id=usr_ward5')).toBe(403);
  expect(await statusOf(`workouts?day=${TODAY}&ward_id=usr_ward14`)).toBe(403);
  expect(await statusOf(`workspace/detail?ward_id=usr_ward32&day=${TODAY}`)).toBe(403);
});

test('who accepts the terms may become a trainer, and others may join them with the code', async () => {
  const { revision, consent_version: consent } = (await service.call('solo', 'GET /coaching')).body;
  const activate = { base_revision: revision, action: 'activate', consent_version: consent };
  const send = (body: object, who = 'solo') =>
    service.call(who, 'POST /coaching', { request_id: randomUUID(), ...body });
  expect((await send(activate)).body.error).toBe('coaching_program_terms_required');
  const { document } = await get('program-terms', 'solo');
  const acceptance = { document_version: document.version, document_sha256: document.sha256 };
  await post('program-terms', { ...acceptance, accepted: true, instruction_accepted: true }, 'solo');
  // Accepting the terms has moved the account's revision, so the one read at the start is refused
  // and has to be read again.
  expect((await send(activate)).status).toBe(409);
  const { revision: current } = (await service.call('solo', 'GET /coaching')).body;
  const { code } = (await send({ ...activate, base_revision: current })).body;

  const guest = (await service.call('guest', 'GET /coaching')).body;
  const connect = { base_revision: guest.revision, action: 'connect', consent_version: consent, code };
  expect((await send(connect, 'guest')).body).toMatchObject({ effective_trainer_id: 'usr_solo' });
});

test('every account gets an answer from every screen', async () => {
  // The ward asked about is the caller, so these screens must open for members who have no trainer
  // and no wards as well.
  const own = (who: string) => [
    '',
    '/data-consent',
    '/program-terms',
    '/share',
    '/share/bank-profile',
    '/research/current',
    '/trainer-reviews?trainer_id=usr_trainer&offset=0',
    '/trainer-reviews/mine?trainer_id=usr_trainer',
    '/templates?offset=0',
    '/exercises/groups',
    '/exercises/catalog?q=&offset=0&limit=20&group=',
    '/exercises/search-own?q=&offset=0&limit=20&group=',
    '/nutrition/foods?q=творог',
    `/nutrition/day?day=${addDays(TODAY, -3)}`,
    `/schedule/day?day=${TODAY}`,
    '/schedule/wards?q=&after=',
    `/workouts/calendar?day=${TODAY}&ward_id=usr_${who}`,
    `/workspace/detail?ward_id=usr_${who}&day=${TODAY}`,
    `/workspace/feedback?ward_id=usr_${who}&day=${TODAY}`,
    `/workspace/progress?ward_id=usr_${who}`,
    `/workspace/photo-reports?ward_id=usr_${who}&offset=0`,
  ];
  for (const who of ['solo', 'ward', 'ward2', 'trainer', 'guest']) {
    for (const path of own(who)) {
      const { status } = await service.call(who, `GET /coaching${path}`);
      // Comparing the triple instead of the bare status makes a failure name the account and the
      // path.
      expect([who, path, status]).toEqual([who, path, 200]);
    }
  }
});
