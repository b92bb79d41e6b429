/*
 * Runs the progress tab's store against a local test service on a fake clock and checks when a
 * visit asks the service, what it shows meanwhile and what is kept on the phone. Most tests open
 * the tab for a signed-in member, change something on the phone or at the service, and look at the
 * requests of the next visit. Others hold an answer back, so that loads overlap or the member
 * changes while one is out. Time moves only when a test advances it, so work that waits for a
 * timer has to run side by side with settle.
 */
import { MINUTE_MS } from '@/lib/clock';
import { pieOn } from '@/lib/nutrition/foodLog.fixture';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { takeReport } from '@service/world/progress/takeReport';
import { restartApp } from '@testing/restartApp';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';

/** A Wednesday, the third day of the local service's third week. */
const NOON = new Date('2026-03-11T12:00:00+01:00');

let service: TestService;

/** Long enough for a failed read to be tried again. */
const settle = () => jest.advanceTimersByTimeAsync(1000);
const pass = (minutes: number) => jest.advanceTimersByTimeAsync(minutes * MINUTE_MS);

/** Opens the tab in an app that has just been started. */
async function startProgress() {
  restartApp();
  // Loaded only after the restart; an import at the top of the file would be bound to the module
  // from before it.
  const { createProgress } = await import('./createProgress');
  const progress = createProgress();
  progress.open();
  // The work and the clock run together: awaiting the work first would hang as soon as it waits
  // for a timer, such as the pause before another try.
  const finished = async (work: Promise<void>) => void (await Promise.all([work, settle()]));
  return {
    ...progress,
    visit: () => finished(progress.visit()),
    refresh: () => finished(progress.refreshProgress()),
    // Without options this is a load in the foreground, which shows that it runs and whether it
    // failed.
    retry: () => finished(progress.requestProgressLoad()),
    weightKg: () => progress.get().series.weight_kg.at(-1)?.value,
  };
}

/**
 * The sign-in comes before the tab is created, and startProgress restarts the app once more, so
 * the visit has to find the member from what outlasts a restart.
 */
async function opened(who = 'solo') {
  restartApp();
  await signIn(service, who);
  const progress = await startProgress();
  await progress.visit();
  return progress;
}

/**
 * Gives the paths of the attempts made during the act alone, in their order; an empty list means
 * that the phone sent nothing.
 */
async function requestsDuring(act: () => Promise<unknown>) {
  const before = service.attempts().length;
  await act();
  return service
    .attempts()
    .slice(before)
    .map(({ path }) => path);
}

beforeEach(() => {
  // The clock is faked before the service starts, so that both begin at NOON.
  jest.useFakeTimers({ now: NOON });
  service = startService();
});

describe('a visit', () => {
  test('draws the body before the rest has arrived', async () => {
    restartApp();
    await signIn(service);
    const progress = await startProgress();
    const history = service.hold('GET /progress/usr_solo/weekly-history');
    const series = service.hold('GET /progress/usr_solo/series');
    // Not awaited, since it can't end while the two answers are held back.
    const visit = progress.visit();
    await settle();
    expect(progress.get()).toMatchObject({ phase: { kind: 'loading' }, userId: '' });

    series.release();
    await settle();
    // The weight is drawn as soon as the series is in, while the phase still says loading, because
    // the history is held and the load isn't over.
    expect(progress.weightKg()).toBe(82);
    expect(progress.get()).toMatchObject({
      phase: { kind: 'loading' },
      selectedWeek: null,
      measurementDraft: { weight_kg: expect.stringMatching(/^8/) },
    });

    history.release();
    await visit;
    // Weeks count from zero, so the third week has index 2, and its key is the Monday before NOON.
    expect(progress.get()).toMatchObject({
      phase: { kind: 'idle' },
      mode: 'recomp',
      systemWeekIndex: 2,
      selectedWeek: { week_key: '2026-03-09' },
      appliedDossier: null,
      trends: { avg: { mood_1_5: expect.any(Number) } },
      measurementDraft: { weight_kg: '82', waist_cm: '86.5' },
    });
  });

  test('ten minutes after the last load sends nothing, also in an app started anew', async () => {
    const before = await opened();
    await pass(10);
    // The new app holds nothing in memory, so figures equal to the earlier ones, without a
    // request, can only come from the kept copy.
    const progress = await startProgress();
    expect(await requestsDuring(progress.visit)).toEqual([]);
    expect(progress.get().loaded).toEqual(before.get().loaded);
  });

  test('a minute later hears that the report which was due has come from another phone', async () => {
    await service.control('POST /__control/progress/weeks', {
      email: 'solo',
      bodies: [{}, {}],
      day_index: 6,
    });
    const progress = await opened();
    expect(progress.get().weekTransition?.needs_weekly_checkin).toBe(true);
    // The report is due, but the last load is less than a minute old, which holds back the
    // question.
    expect(await requestsDuring(progress.visit)).toEqual([]);
    await pass(2);
    const body = { weight_kg: 81, waist_cm: 87, neck_cm: 39, hip_cm: 100, chest_cm: 104, biceps_cm: 36 };
    // Put straight into the service, so nothing on this phone announces the report; only the rule
    // for a due report makes the next visit ask.
    takeReport(service.member(), { day: progress.get().todayYmd, weekIndex: 1, body, photoRun: null });
    await progress.visit();
    expect(progress.get().weekTransition?.needs_weekly_checkin).toBe(false);
  });

  test('after twenty minutes keeps the old figures when the service fails, and only a pull says so', async () => {
    const progress = await opened();
    await pass(20);
    // Enough failures to cover the repeated tries within one load as well.
    service.fault('GET /progress/usr_solo/series', { status: 500, times: 10 });
    expect(await requestsDuring(progress.visit)).toContain('/progress/usr_solo/series');
    // The visit has figures to show and loads in the background, so its failure stays silent. The
    // pull below loads in the foreground and reports it.
    expect(progress.get().phase).toEqual({ kind: 'idle' });

    await progress.refresh();
    expect(progress.get()).toMatchObject({
      phase: { kind: 'failed', text: 'series HTTP 500' },
      refreshing: false,
    });
    // A failed load leaves the figures that are already held untouched.
    expect(progress.weightKg()).toBe(82);

    service.clearFaults();
    await progress.retry();
    expect(progress.get().phase).toEqual({ kind: 'idle' });
  });

  test('keeps a part that fails to arrive, and the next one asks again', async () => {
    const progress = await opened();
    // Unlike the series, a missing history doesn't fail the load: the held weeks stay and the
    // phase is idle. The copy is written but marked stale, so the next visit asks again.
    service.fault('GET /progress/usr_solo/weekly-history', { status: 500, times: 10 });
    await progress.refresh();
    expect(progress.get()).toMatchObject({
      phase: { kind: 'idle' },
      selectedWeek: { week_key: '2026-03-09' },
    });
    expect(await requestsDuring(progress.visit)).toContain('/progress/usr_solo/weekly-history');
  });

  test('asks again once food has been logged', async () => {
    const progress = await opened();
    // Imported after opened has restarted the app, so that the food log and the tab belong to the
    // same run of it.
    const { addNutritionLogItem } = await import('@/lib/nutrition/dayLogClient');
    await Promise.all([addNutritionLogItem(pieOn('2026-03-11')), settle()]);
    expect(await requestsDuring(progress.visit)).toContain('/progress/usr_solo/weekly-history');
  });

  test('shows the starting measurements that a new member has just added', async () => {
    const none = { waist: null, hips: null, chest: null, neck: null, biceps: null };
    // Changes the service's own profile before the tab opens, so that the cycle starts without
    // measurements.
    Object.assign(service.member().profile ?? {}, { measurements: none });
    const progress = await opened();
    const { createBodyInput } = await import('./body/createBodyInput');
    const form = createBodyInput(jest.fn());
    await Promise.all([form.load(), settle()]);
    for (const field of ['waist', 'hips', 'chest', 'neck', 'biceps'] as const) form.edit(field, '77');
    await Promise.all([form.saveMeasurements(), settle()]);
    await progress.visit();
    // The list has to match in length too, so the start is the one and only point.
    expect(progress.get().series.waist_cm).toMatchObject([{ value: 77 }]);
  });

  test('asks again once a change has left the phone', async () => {
    const progress = await opened();
    expect(await requestsDuring(progress.visit)).toEqual([]);
    const { emit } = await import('@/lib/mutationOutbox/events');
    // A change that belongs to another member must leave this member's copy fresh.
    emit({ type: 'changed', user_id: 'usr_other' });
    await settle();
    expect(await requestsDuring(progress.visit)).toEqual([]);
    emit({ type: 'changed', user_id: 'usr_solo' });
    await settle();
    expect(await requestsDuring(progress.visit)).toContain('/progress/usr_solo/series');
  });

  test('follows a goal that was changed in the profile, and the next one with a connection brings its figures', async () => {
    const progress = await opened();
    const { saveProfile } = await import('@/lib/profile/profileStore');
    await Promise.all([saveProfile({ goal: { goal: 'Похудение' } }), settle()]);
    network.online = false;
    await progress.visit();
    expect(progress.get()).toMatchObject({ mode: 'cut', phase: { kind: 'idle' } });
    network.online = true;
    // The load without a connection left the kept copy stale, so the first visit online asks. That
    // load completes, and the second visit finds everything fresh.
    expect(await requestsDuring(progress.visit)).toContain('/progress/usr_solo/weekly-history');
    expect(await requestsDuring(progress.visit)).toEqual([]);
  });

  test('shows a plan that another screen has refreshed, and asks again only if it has changed', async () => {
    const progress = await opened();
    const { refreshPlanSnapshotAnew } = await import('@/lib/planStore/planRefresh');
    const refreshPlan = () => Promise.all([refreshPlanSnapshotAnew({ userId: 'usr_solo' }), settle()]);
    await refreshPlan();
    // A refresh that brings the same plan must neither invalidate the copy nor make the plan count
    // as newer than it.
    expect(await requestsDuring(progress.visit)).toEqual([]);

    await service.control('POST /__control/plan/weekly-checkin', { email: 'solo', training_days: [5, 1] });
    await refreshPlan();
    // The days arrive through the subscription to the plan store, before any visit, and in
    // ascending order: 5 and 1 become 1 and 5.
    expect(progress.get().nextTrainingDaysPref).toEqual([1, 5]);
    expect(await requestsDuring(progress.visit)).toContain('/progress/usr_solo/series');
  });

  test('asks again when the plan was changed before the tab was first opened', async () => {
    await opened();
    // This tab hasn't been visited yet, so it follows no plan and hears of no change. Only the
    // time at which the plan was stored, compared with that of the copy, tells the visit to ask.
    const progress = await startProgress();
    const { notePlanChanged } = await import('@/lib/planStore/notePlanChanged');
    await service.control('POST /__control/plan/weekly-checkin', { email: 'solo', training_days: [5, 1] });
    await Promise.all([notePlanChanged({ userId: 'usr_solo' }), settle()]);
    expect(await requestsDuring(progress.visit)).toContain('/progress/usr_solo/series');
  });

  test('sends nothing for fresh figures either while the service has not reached the phone’s day', async () => {
    jest.setSystemTime(new Date('2026-03-12T07:00:00+01:00'));
    // The phone is at seven in the morning of the 12th and the service still at eleven in the
    // evening of the 11th. The differing days alone must not make a copy count as old.
    service.world.clock.set('2026-03-11T23:00:00+01:00');
    const progress = await opened();
    expect(progress.get()).toMatchObject({ todayYmd: '2026-03-12', serverTodayYmd: '2026-03-11' });
    await pass(10);
    expect(await requestsDuring(progress.visit)).toEqual([]);
  });
});

describe('of overlapping loads', () => {
  const SERIES = 'GET /progress/usr_solo/series';

  test('a second tap joins the first, and a pull waits and then asks again', async () => {
    const progress = await opened();
    const held = service.hold(SERIES);
    const taps = [progress.retry(), progress.retry(), progress.refresh()];
    await settle();
    // Counted while the first load is out, so its request is included. The second tap adds none,
    // and the one more expected below is the pull's own load, started after the first has ended.
    const before = service.requests(SERIES).length;
    held.release();
    await Promise.all(taps);
    expect(service.requests(SERIES)).toHaveLength(before + 1);
  });

  test('one for a member who has left gives the next member neither their data nor a sign-in card', async () => {
    const progress = await opened();
    const held = service.hold(SERIES);
    void progress.refresh();
    await settle();
    // Out of view, the tab doesn't start a visit by itself when the member changes; the test makes
    // that visit below.
    progress.leave();
    await signIn(service, 'family2');
    const visit = progress.visit();
    await visit;
    // The first member's answer is let go only after the second member's visit is complete, when
    // it could do the most harm.
    held.release();
    await settle();

    const { userId } = service.member('family2');
    expect(progress.get()).toMatchObject({ userId, phase: { kind: 'idle' }, refreshing: false });
    const restarted = await startProgress();
    await restarted.visit();
    // The kept copy must be the second member's too, not overwritten by the late answer.
    expect(restarted.get().loaded).toEqual(progress.get().loaded);
  });

  test('one that is out at the sign-out ends with the sign-in card and keeps nothing', async () => {
    const progress = await opened();
    const held = service.hold(SERIES);
    void progress.refresh();
    await settle();
    // The tab is still in view, so the change of member starts a visit, which finds nobody and
    // shows the sign-in card.
    await signOut();
    held.release();
    await settle();
    expect(progress.get()).toMatchObject({ phase: { kind: 'signed_out' }, userId: '', refreshing: false });
    expect(progress.weightKg()).toBeUndefined();
    // The load that ends after the sign-out must not write its copy to the disk.
    expect([...disk.entries.keys()].filter((key) => key.includes('progress-snapshot'))).toEqual([]);
  });
});

test('what the member has typed and chosen outlasts a load, and is not kept as the service’s', async () => {
  const progress = await opened();
  const { measurementDraft } = progress.get();
  // A half-typed number has to stay as it is, comma included, and an empty list of days is a
  // choice, unlike null, which means that none was made.
  progress.edit({ typedMeasurements: { ...measurementDraft, waist_cm: '85,' }, chosenTrainingDays: [] });
  await progress.refresh();
  expect(progress.get()).toMatchObject({ measurementDraft: { waist_cm: '85,' }, nextTrainingDaysPref: [] });

  const restarted = await startProgress();
  await restarted.visit();
  // Edits lie beside the loaded figures and only the latter are kept, so after a restart the draft
  // and the days are the service's again.
  expect(restarted.get()).toMatchObject({ measurementDraft, nextTrainingDaysPref: [0, 2, 4] });
});
