/*
 * Checks what the progress routes tell of a member's history, what a weekly check-in changes
 * elsewhere, and how photo runs are taken in and shown. Each test gets a fresh service and moves
 * its clock on where a week has to be over. `checkIn` and `upload` fill in a complete request, so
 * a test names just the fields it is about. Results are mostly read back through other routes,
 * which shows that the parts agree and not merely that the reply looks right.
 */
import { addDays, type LocalDay } from '@/lib/localDay';
import { http } from '@/platform/http';
import { startService, type TestService } from '@testing/startService';
import { removeMember } from '../world/accounts';
import { NOW, readPlan, saveProfile } from './plan.fixture';

/**
 * The last report of the seeded history has 82 kg, so this weight makes the −0.6 expected further
 * down.
 */
const BODY = { weight_kg: 81.4, waist_cm: 86, neck_cm: 39, hip_cm: 99, chest_cm: 104, biceps_cm: 36.5 };
/**
 * Sent as nulls by a check-in without photos. The series must not show them, which the exact
 * comparison with `BODY` makes sure of.
 */
const NO_PHOTOS = { photo_run_id: null, photo_date: null, photo_front_url: null, photo_side_url: null };
/** The last day of week 2 for the seeded accounts. */
const SUNDAY = '2025-03-23' as LocalDay;

let service: TestService;
beforeEach(() => {
  service = startService({ now: NOW });
});

/**
 * The path takes the id of the same account that signs in, so nobody reads another member's
 * progress here.
 */
const read = async (what: string, who = 'solo') =>
  (await service.call(who, `GET /progress/${service.member(who).userId}/${what}`)).body;

/**
 * Weeks count from zero. Week 2 ends 7 × 2 + 6 = 20 days after the plan starts, which is `SUNDAY`,
 * and covers that day and the six before it. The day of submission is read from the service's
 * clock, so a test has to set the clock before it calls this.
 */
function checkIn(fields: object = {}, weekIndex = 2) {
  const end = addDays(service.member().planStartDay as LocalDay, 7 * weekIndex + 6);
  return service.call('solo', 'POST /progress/usr_solo/checkin', {
    ...BODY,
    ...NO_PHOTOS,
    date: end,
    kind: 'weekly',
    goal: 'Рекомпозиция тела',
    source: 'progress_weekly_flow',
    submitted_at_ymd: service.world.clock.today(),
    weekly_target_source: 'current_week_due',
    covered_week_index: weekIndex,
    covered_week_start_ymd: addDays(end, -6),
    covered_week_end_ymd: end,
    sleep_1_5: 4,
    adherence_1_5: 4,
    hunger_1_5: 2,
    mood_1_5: 4,
    energy_1_5: 4,
    steps: 9000,
    workout_quality: null,
    notes: null,
    plan_day_index: 6,
    ...fields,
  });
}

/**
 * Read through the control route because `timesApplied` is not among the fields that the progress
 * routes give.
 */
const newestReport = async () =>
  (await service.control('GET /__control/world?email=solo')).weekly_reports.at(-1);

/**
 * The evening of the week's last day is enough for a check-in; the day itself need not be over.
 */
const onSunday = () => service.world.clock.set(`${SUNDAY}T19:00:00+01:00`);

describe('the history that members come with', () => {
  test('ends at the weight of the profile, begins at the baseline, and agrees with itself', async () => {
    const { weekly, runs, baseline } = await read('series');
    expect(weekly.at(-1)).toMatchObject({ date: '2025-03-16', weight_kg: 82 });
    expect(weekly.length).toBeGreaterThan(10);
    expect(baseline).toMatchObject({ date: '2025-03-03', waist_cm: 88 });
    expect(baseline.weight_kg).toBeGreaterThan(82);
    // The newest photo run is the one that the newest weekly report points to.
    expect(runs.at(-1)).toMatchObject({ run_id: weekly.at(-1).photo_run_id, day: weekly.at(-1).photo_date });

    const { weeks, applied_weekly_dossiers: dossiers } = await read('weekly-history?limit=12&goal=x');
    expect(weeks).toHaveLength(12);
    // Newest first: `weeks[0]` is the running week and `weeks[1]` the last one closed. The checks
    // below rely on that order.
    expect(weeks.filter((week: { is_current: boolean }) => week.is_current)).toEqual([weeks[0]]);
    expect(weeks[1]).toMatchObject({ label: '10–16 марта', measurements: { current: { weight_kg: 82 } } });
    expect(weeks[1].macros.confirmed_days).toBe(7);
    expect(weeks[1].steps.days_with_steps).toBe(7);
    expect(weeks[0].strategy.targets_after).toEqual((await readPlan(service)).nutrition_targets.daily);
    // A dossier draws on the week that closed and applies to the one after it.
    expect(dossiers.items[0]).toMatchObject({
      source_week_key: weeks[1].week_key,
      target_week_key: weeks[0].week_key,
    });
  });

  test.each(['ward', 'trainer', 'family', 'family2', 'guest'])('%s can read all of it', async (who) => {
    // The `guest` account must get empty lists and not a refusal. For the decision an empty object
    // will do, which is what a member without a plan gets.
    const { checkins } = await read('checkins?limit=20', who);
    expect(checkins).toHaveLength(who === 'guest' ? 0 : 2);
    expect((await read('weekly-history', who)).weeks).toHaveLength(who === 'guest' ? 0 : 3);
    expect(await read('weekly-decision', who)).toBeDefined();
  });

  test('counts no workouts for a member who has switched training off', async () => {
    await saveProfile(service, 'solo', { goal: { equipment: 'none' } });
    const { progress_strategy_explanation: explanation, body_response_index: response } =
      await read('weekly-decision');
    expect(explanation.training_detail_lines[0]).toBe('Тренировок в плане нет.');
    // The score has to be missing, since a zero would count as training done badly.
    expect(response.factor_cards[2]).not.toHaveProperty('score');
  });
});

describe('a weekly check-in', () => {
  test('moves the profile, the series, the decision and the next week, once however often it comes', async () => {
    onSunday();
    // Sent out of order on purpose; the reply must have them sorted.
    const days = { next_training_schedule_action: 'set_days', next_training_days_pref: [5, 0, 2, 4] };
    const { body: reply } = await checkIn(days);
    expect(reply.training_days_pref_sync).toEqual({
      ok: true,
      target_week_index: 3,
      training_days_pref: [0, 2, 4, 5],
    });
    // The same request again: the reply must agree with the first, and `timesApplied: 1` at the
    // end shows that it was not applied twice.
    const again = await checkIn(days);
    expect(again.body.plan_sync).toEqual(reply.plan_sync);

    const plan = await readPlan(service);
    // What the reply calls the plan's delta must be found in the plan as read afterwards.
    expect(plan).toMatchObject(reply.plan_sync.plan_delta);
    expect(plan).toMatchObject({ weight_kg: 81.4, weekly_status: { status: 'progress' } });
    // The four days chosen hold from week 3, so that week is asked for by its index.
    expect((await readPlan(service, 'solo', 'week_index=3')).days_per_week).toBe(4);
    expect((await read('series')).weekly.at(-1)).toEqual({ date: SUNDAY, ...BODY });
    expect((await read('weekly-history')).weeks[0].measurements.deltas.weight_kg).toBe(-0.6);
    expect((await read('weekly-decision')).progress_strategy_explanation.facts[0]).toContain('81,4 кг (−0,6');
    expect(await newestReport()).toMatchObject({ day: SUNDAY, timesApplied: 1 });
  });

  // The last column is the week. Week 2 is still running and week 5 lies ahead, so both are
  // refused for their time. The other rows use week 1, which is over, so that the 422 comes from
  // the fields.
  test.each([
    ['a week that is not over', 409, {}, 2],
    ['a week to come', 409, {}, 5],
    ['no weight', 422, { weight_kg: 0 }, 1],
    ['a photo run that nobody made', 422, { photo_run_id: 'run_x', photo_date: SUNDAY }, 1],
  ])('%s is refused', async (_name, status, fields, weekIndex) => {
    const before = await read('series');
    expect((await checkIn(fields, weekIndex)).status).toBe(status);
    expect(await read('series')).toEqual(before);
  });

  test('of two missed weeks the older is open first, then the other', async () => {
    // Weeks 2 and 3 are both over by now. Week 3 is refused until week 2 is in, and the reply to
    // week 2 then names week 3 as the debt that is left.
    service.world.clock.set('2025-04-02T12:00:00+02:00');
    expect((await checkIn({}, 3)).status).toBe(409);
    const { body } = await checkIn({});
    expect(body.plan_sync.plan_delta.week_transition.weekly_debt.week_index).toBe(3);
    expect((await checkIn({}, 3)).status).toBe(200);
  });

  test('misread days leave the week open, and the days of one week hold until others are chosen', async () => {
    onSunday();
    const days = { next_training_schedule_action: 'set_days', next_training_days_pref: [1, 3, 5] };
    // Makes the service take [1, 3, 5] for [1, 1, 3, 5] in the next check-in. The week then stays
    // open, and the same check-in sent again must be worked through afresh, not answered as a
    // repeat, for the week to close.
    await service.control('POST /__control/progress/misread-days', { email: 'solo', days: [1, 1, 3, 5] });
    const misread = (await checkIn(days)).body;
    expect(misread.training_days_pref_sync.training_days_pref).toEqual([1, 1, 3, 5]);
    expect(misread.plan_sync.plan_delta.needs_weekly_checkin).toBe(true);
    expect((await checkIn(days)).body.plan_sync.plan_delta.needs_weekly_checkin).toBe(false);

    service.world.clock.set('2025-03-30T12:00:00+02:00');
    // This check-in says nothing of training days, so those chosen a week earlier must carry over.
    await checkIn({}, 3);
    expect((await readPlan(service)).next_training_days_pref).toEqual([1, 3, 5]);
    const { goal } = (await service.call('solo', 'GET /profile/usr_solo')).body.profile;
    expect(goal.training_days_pref).toBe('1,3,5');
    // Saving the goal just as it was read is no new choice and leaves the days alone. The '0,5'
    // below is one, and it changes the running week as well: two days a week.
    await saveProfile(service, 'solo', { goal });
    expect((await readPlan(service)).next_training_days_pref).toEqual([1, 3, 5]);
    await saveProfile(service, 'solo', { goal: { training_days_pref: '0,5' } });
    expect(await readPlan(service)).toMatchObject({ days_per_week: 2, next_training_days_pref: [0, 5] });
  });

  test('a member who really lost much has the newest weight in the profile, and the first in the baseline', async () => {
    // Thirteen weights falling evenly from 100 kg: 92 at index 6 and 84 at index 12. The first
    // becomes the baseline and twelve weekly reports remain, so week 12 is the one to close.
    // `day_index: 6` puts the member on its last day.
    const bodies = Array.from({ length: 13 }, (_, week) => ({ weight_kg: 100 - (16 * week) / 12 }));
    await service.control('POST /__control/progress/weeks', { email: 'solo', bodies, day_index: 6 });
    expect((await read('series')).baseline.weight_kg).toBe(100);
    expect((await read('series')).weekly).toHaveLength(12);
    expect((await checkIn({ weight_kg: 83 }, 12)).status).toBe(200);
    expect(service.member().profile?.basic.weight).toBe(83);
  });

  test('a plan that is given up leaves the reports, but none of them counts for the next plan', async () => {
    const { weekly } = await read('series');
    await service.call('solo', 'POST /training/reset', { user_id: 'usr_solo' });
    // The baseline belongs to the plan and goes with it, while the weekly reports stay as they
    // were.
    expect(await read('series')).toMatchObject({ weekly, baseline: null });
    expect((await read('checkins?limit=20')).active_checkins).toEqual([]);
  });
});

describe('photos', () => {
  // Few bytes, but enough for the service to take them as a picture.
  const JPEG = new Uint8Array([0xff, 0xd8, 0xff, 0xe0, 1, 2, 3]);
  const FIGURES = { gender: 'male', age: '34', height: '180', weight: '82.5' };
  const GIRTHS = { chest: '104', waist: '86', hip: '99', neck: '39', biceps: '36.5' };

  // `fields` is spread last and uses the names of the form, such as `waist_circumference`, so a
  // test can spoil a single value. The side photo stays good, so a refusal is down to the front
  // one or to the fields.
  function upload(fields: Record<string, string> = {}, front: Uint8Array = JPEG) {
    const form = new FormData();
    const girths = Object.entries(GIRTHS).map(([part, cm]) => [`${part}_circumference`, cm]);
    const values = { user_id: 'usr_solo', ...FIGURES, ...Object.fromEntries(girths), ...fields };
    for (const [name, value] of Object.entries(values)) form.append(name, String(value));
    const add = (name: string, bytes: Uint8Array) => {
      const file = new Blob([bytes as never], { type: 'image/jpeg' });
      // The cast lets a third argument, the file name, past the declared type of `append`.
      (form.append as (...part: unknown[]) => void).call(form, name, file, `${name}.jpg`);
    };
    add('front_photo', front);
    add('side_photo', JPEG);
    const token = service.signIn().auth.access_token;
    // No content type is set by hand, because a multipart body needs a boundary that is made when
    // the form is sent.
    return http.request('https://service/upload-photos/', {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}` },
      body: form,
    });
  }

  // Sends no token, which is how the tests show that pictures open without one.
  const show = (path: string) => http.request(`https://service${path}`);

  test('a run stands in the series, its pictures open without a token until the account is gone', async () => {
    onSunday();
    const reply = await (await upload()).json();
    expect(reply.date).toBe(SUNDAY);
    // With 0 digits the check allows less than 0.5 either way.
    expect(reply.info.display_bodyfat_percent).toBeCloseTo(16, 0);
    const { runs } = await read('series');
    expect(runs.at(-1)).toMatchObject({ run_id: reply.run_id, day: SUNDAY, weight_kg: 82.5 });

    const { front_processed: front, side_processed: side } = reply.photos;
    const photos = {
      photo_run_id: reply.run_id,
      photo_date: SUNDAY,
      photo_front_url: front,
      photo_side_url: side,
    };
    expect((await checkIn(photos)).status).toBe(200);
    expect((await read('series')).weekly.at(-1)).toMatchObject({ photo_run_id: reply.run_id });
    const { body: last } = await service.call('solo', 'GET /user/usr_solo/last');
    // The 82.5 kg are those of the upload; the check-in sent after it said 81.4.
    expect(last).toMatchObject({ info: { weight: 82.5 }, front_photo: front });

    const picture = await show(front);
    expect(picture.headers.get('Content-Type')).toBe('image/jpeg');
    expect(new Uint8Array(await picture.arrayBuffer())).toEqual(JPEG);
    // An address that differs in its last character finds nothing.
    expect((await show(`${front.slice(0, -1)}x`)).status).toBe(404);
    removeMember(service.member());
    expect((await show(front)).status).toBe(404);
  });

  // The huge file is made of zeros like the unreadable one, yet gets 413 and not 422: size is
  // judged before content.
  test.each([
    ['an empty measurement', { waist_circumference: '' }, JPEG, 422, 'обхват талии'],
    ['a file that is no picture', {}, new Uint8Array(9), 422, 'не читается'],
    ['a huge picture', {}, new Uint8Array(16 * 1024 * 1024), 413, 'слишком большое'],
  ])('%s is refused in plain words', async (_name, fields, front, status, words) => {
    const response = await upload(fields as Record<string, string>, front);
    // These refusals come as plain text, so there is no `detail.code` to compare.
    expect([response.status, response.headers.get('Content-Type')]).toEqual([
      status,
      'text/plain; charset=utf-8',
    ]);
    expect(await response.text()).toContain(words);
  });
});
