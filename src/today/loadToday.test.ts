/*
 * Drives the loading of the day against a test service, network and disk, and judges it by the
 * frames drawn, the final state and the requests made. Before each test the clock is set and a
 * service started; helpers then sign a member in, focus the screen and empty the recorded frames,
 * so later checks see just what follows. Faults, held answers and clock changes have to be in
 * place before the load they are meant for. A held answer is released later and followed by
 * settle(), which lets its effects reach the state.
 */
import { SIGN_IN_TEXT } from '@/lib/session/signInText';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { eatMeals, offerPatch } from '@testing/planOffers';
import { restartApp } from '@testing/restartApp';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { glanceAt, NOON, settle, startToday, TODAY } from './today.fixture';

const OFFLINE_TEXT = 'Не удалось обновить день. Проверь подключение к интернету.';
const CHECKING = 'Проверяю семейный режим.';
/**
 * The two moments lie on either side of midnight at +01:00: 21:00 on the 11th and 07:30 on the
 * 12th.
 */
const EVENING = new Date('2026-03-11T21:00:00+01:00');
const MORNING = new Date('2026-03-12T07:30:00+01:00');
const TOMORROW = '2026-03-12';

let service: TestService;

/**
 * Stops short of the focus, so that a test can still hold, refuse or alter an answer before the
 * first load asks for it.
 */
async function signedIn(who = 'solo') {
  restartApp();
  await signIn(service, who);
  return startToday();
}

/**
 * Setting the length to 0 empties the array in place, so the frames recorded from here on land in
 * the same array and those of the first load are gone.
 */
async function opened(who = 'solo') {
  const today = await signedIn(who);
  await today.focus();
  today.frames.length = 0;
  return today;
}

/**
 * Cuts off the requests of earlier steps by their count. Duplicates stay in the list, so a request
 * sent twice shows; sorting makes the order of parallel requests irrelevant.
 */
async function pathsAskedDuring(act: () => Promise<void>) {
  const before = service.attempts().length;
  await act();
  return service
    .attempts()
    .slice(before)
    .map(({ path }) => path)
    .sort();
}

/**
 * Puts the offered change in the queue and leaves its delivery to startSending, so a test can look
 * at the screen while the edit is still waiting.
 */
async function queueEdit(offer: Awaited<ReturnType<typeof offerPatch>>) {
  const { enqueueRemainingMealRebalanceToPlanMutation } =
    await import('@/lib/planMeals/personalPatchMutations');
  await enqueueRemainingMealRebalanceToPlanMutation(offer);
  await settle();
}

/**
 * The handlers are registered before the account is activated, so that a waiting edit finds its
 * handler once the outbox runs.
 */
async function startSending() {
  (await import('@/lib/mutationOutbox/handlers/defaultHandlers')).registerDefaultMutationOutboxHandlers();
  await (await import('@/lib/mutationOutbox/runtime')).activateMutationOutboxAccount();
  await settle();
}

beforeEach(() => {
  jest.useFakeTimers({ now: NOON });
  service = startService();
});

describe('opening', () => {
  // Nobody is signed in here, so loadToday finds no user id and returns through askToSignIn before
  // it imports the code that makes the day's requests.
  test('a guest is asked to sign in, and nothing is requested', async () => {
    const today = await startToday();
    await today.focus();
    expect(today.glance()).toMatchObject({
      isSpinning: false,
      error: SIGN_IN_TEXT,
      ymd: TODAY,
      mealCount: 0,
    });
    expect(service.attempts()).toEqual([]);
  });

  test('the first time, no meal is shown until the family check answers, and the rest does not wait for it', async () => {
    await eatMeals(service, ['breakfast']);
    await service.control('POST /__control/evening', { email: 'solo', steps: 7400 });
    const today = await signedIn();
    // Held before the focus. The focus must end all the same, because loadToday does not wait for
    // the family's answer.
    const family = service.hold('GET /family/me');
    await today.focus();

    // Looks through all frames rather than the last one, so a menu that flashed up and vanished
    // would be caught too.
    expect(today.frames.map(glanceAt).filter(({ mealCount }) => mealCount > 0)).toEqual([]);
    expect(today.glance()).toMatchObject({
      isSpinning: false,
      dayNumber: 16,
      familyNote: CHECKING,
      error: '',
    });
    expect(today.glance().eatenKcal).toBeGreaterThan(0);
    expect(today.state()).toMatchObject({
      checkins: expect.arrayContaining([expect.objectContaining({ date: TODAY, steps: 7400 })]),
      dayReview: { unlocked: true },
    });

    // From here the menu may appear. No second focus is needed, as the late answer changes the
    // plan by itself.
    family.release();
    await settle();
    expect(today.glance()).toMatchObject({ familyNote: undefined, mealCount: 4, meal: 'Обед' });
  });

  test.each(['solo', 'family2'])(
    'after a restart %s has the whole day in the first drawing, before any request',
    async (who) => {
      const before = await opened(who);
      // Stored before the second start, so the first drawing has to read the water from the disk
      // along with the plan.
      await before.addWater(250);
      const { profile } = before.state();

      const today = await startToday();
      // A server that never answers: whatever is drawn after this comes from the phone.
      network.server = () => new Promise(() => {});
      await today.recallToday();

      const first = today.frames.find(({ plan }) => plan);
      // The meal count and the water are spelled out, so that an earlier day which was itself
      // empty could not make the comparison pass.
      expect(first && glanceAt(first)).toEqual({ ...before.glance(), mealCount: 4, waterMl: 250 });
      expect(first?.profile).toMatchObject({ basic: profile?.basic });
    },
  );

  test("the outbox's code is not loaded for a member who has nothing queued", async () => {
    await opened();
    const today = await startToday();
    const load = jest.fn(() => ({}));
    // Jest runs this factory when the module is first required, so a factory that was not called
    // means that the focus did not import the outbox's runtime.
    jest.doMock('@/lib/mutationOutbox/runtime', load);
    await today.focus();
    jest.dontMock('@/lib/mutationOutbox/runtime');
    expect(today.glance().mealCount).toBe(4);
    expect(load).not.toHaveBeenCalled();
  });

  test('each load sends each of its requests once', async () => {
    const today = await signedIn();
    // Kept in alphabetical order, because the second focus below is compared with this list as it
    // stands, while the helper returns sorted paths.
    const always = ['/day-reviews/today', '/family/me', '/nutrition/log/day', '/progress/usr_solo/checkins'];
    const withAlways = (...paths: string[]) => [...always, ...paths].sort();

    // The first focus also needs the snapshot and the strength goal. A second one right after it
    // finds both still usable, and a pull goes past them, asking /plan in place of the snapshot.
    expect(await pathsAskedDuring(today.focus)).toEqual(withAlways('/v2/plan/snapshot', '/strength/goal/me'));
    expect(await pathsAskedDuring(today.focus)).toEqual(always);
    expect(await pathsAskedDuring(today.pull)).toEqual(withAlways('/plan', '/strength/goal/me'));
  });

  test('without a snapshot the plan is requested, with one reading of the strength goal', async () => {
    // With the snapshot pending, the focus has to fall back on GET /plan, whose query depends on
    // the strength goal.
    await service.control('POST /__control/plan/snapshot', { email: 'trainer', state: 'pending' });
    const today = await opened('trainer');
    expect(today.glance()).toMatchObject({ mealCount: 4, error: '' });
    // toMatchObject also compares the length of arrays, so this says that the plan was requested
    // exactly once.
    expect(service.requests('GET /plan')).toMatchObject([{ query: { strength_focus_enabled: 'true' } }]);
    expect(service.requests('GET /strength/goal')).toHaveLength(1);
  });

  test('a level check shows, also at an offline start', async () => {
    const { goal } = (await service.call('trainer', 'GET /strength/goal/me')).body;
    const setup = {
      goal: { ...goal, knows_current_level: false },
      assessmentYmd: TOMORROW,
      requestId: 'setup_1',
    };
    const { postSetup } = await import('@/lib/strength/strengthClient');
    await postSetup({ Authorization: `Bearer ${service.signIn().auth.access_token}` }, setup);
    // The opening with a network comes first, so that the phone has the assessment stored when the
    // offline start below looks for it.
    expect((await opened()).state().strengthAssessment).toMatchObject({ scheduled_ymd: TOMORROW });

    network.online = false;
    const today = await startToday();
    await today.focus();
    // Taken from the first frame that has a plan, so an assessment that arrived one drawing later
    // would fail.
    expect(today.frames.find(({ plan }) => plan)?.strengthAssessment).toMatchObject({
      scheduled_ymd: TOMORROW,
    });
  });

  test('the evening preview has the service judge by an evening', async () => {
    const today = await signedIn();
    // The clock still stands at NOON and no evening was set up on the service, so the unlocked
    // review has to come from this option.
    await today.loadToday({ eveningPreview: true });
    expect(today.state().dayReview).toMatchObject({ unlocked: true });
  });

  test('a log that another screen has loaded shows without a reload', async () => {
    const today = await opened();
    const { getNutritionDayLog } = await import('@/lib/nutrition/dayLogClient');
    await eatMeals(service, ['breakfast']);
    await getNutritionDayLog('usr_solo', TODAY, 'plan_day');
    // Tomorrow's log, empty of meals, is loaded last on purpose: it must not replace what was
    // eaten today. No focus follows, so the screen has to notice the loaded log by itself.
    await getNutritionDayLog('usr_solo', TOMORROW);
    expect(today.glance().eatenKcal).toBeGreaterThan(0);
  });
});

describe('refreshing', () => {
  test.each(['solo', 'family'])(
    'nothing of the day of %s changes or blanks on the way through a focus or a pull',
    async (who) => {
      await eatMeals(service, ['breakfast'], { who });
      const today = await opened(who);
      const day = today.glance();
      // Two minutes pass, so that the focus does not simply meet the plan it has just fetched.
      await jest.advanceTimersByTimeAsync(120_000);

      await today.focus();
      await today.pull();

      expect(day).toMatchObject({ mealCount: 4, error: '' });
      // Without this the loop below would pass on an empty list, having checked nothing.
      expect(today.frames.length).toBeGreaterThan(0);
      for (const frame of today.frames) expect(glanceAt(frame)).toEqual(day);
    },
  );

  test('a slow pull leaves the old day usable, and replaces it in one step', async () => {
    const today = await opened();
    const old = today.glance();
    // The service's day changes after the old one was noted: 333 grams and an eaten breakfast mark
    // whatever comes from the new answers.
    await offerPatch(service, { from_grams: 333 });
    await eatMeals(service, ['breakfast']);
    service.fault('GET /plan', { delayMs: 3000 });
    service.fault('GET /nutrition/log/day', { delayMs: 3000 });

    const pull = today.loadToday({ forcePlanFresh: true });
    // 4000 ms are longer than one delay of 3000 ms but shorter than two in a row. The 3000 ms
    // further down make 7000, enough for both.
    await jest.advanceTimersByTimeAsync(4000);
    // A press in the middle of the pull has to show at once, although the pull's own changes are
    // still being gathered.
    await today.addWater(250);
    expect(today.state().refreshing).toBe(true);
    expect(today.glance()).toEqual({ ...old, waterMl: 250 });

    today.frames.length = 0;
    // The clock must move while the pull is awaited; awaiting the pull alone would never end,
    // since its delays run on fake timers.
    await Promise.all([pull, jest.advanceTimersByTimeAsync(3000)]);
    // One element means exactly one frame: the plan, the log and the end of refreshing arrive
    // together.
    expect(today.frames).toMatchObject([{ refreshing: false, waterMl: 250 }]);
    expect(today.glance().grams[0]).toBe(333);
    expect(today.glance().eatenKcal).toBeGreaterThan(0);
  });

  // Each row gives the name of the failure, how to bring it about, and the text expected for it.
  // The first and third rows share the offline text, as neither failure is worded for a member.
  test.each<[string, () => void, string]>([
    ['no network', () => void (network.online = false), OFFLINE_TEXT],
    ['a refused plan', () => service.fault('GET /plan', { status: 500, body: 'сбой' }), 'PLAN 500: сбой'],
    [
      'check-ins that are no JSON',
      () => service.fault('GET /progress', { status: 200, body: '<html>' }),
      OFFLINE_TEXT,
    ],
    [
      'a refused log',
      () => service.fault('GET /nutrition/log', { status: 500 }),
      'Не удалось обновить часть данных дня.',
    ],
  ])(
    'a pull that meets %s says so and keeps the day, until the next one succeeds',
    async (_name, fail, error) => {
      await eatMeals(service, ['breakfast']);
      const today = await opened();
      const day = today.glance();

      fail();
      await today.pull();
      // Full equality: besides the error line nothing of the day may differ from what stood there
      // before the pull.
      expect(today.glance()).toEqual({ ...day, error });
      expect(today.state().refreshing).toBe(false);

      // Just the network has to be restored by hand. The other faults were used up by the pull
      // that met them.
      network.online = true;
      await today.pull();
      expect(today.glance()).toEqual(day);
    },
  );

  test('the error line does not blink at every return while the network is away', async () => {
    const today = await opened();
    network.online = false;
    await today.focus();
    // The first offline focus has put the error up; the frames are emptied so that the second
    // focus is the one measured. For a member already open, loadToday leaves loadError alone until
    // the load ends.
    today.frames.length = 0;
    await today.focus();
    expect([...today.frames, today.state()].filter(({ loadError }) => loadError !== OFFLINE_TEXT)).toEqual(
      [],
    );
  });

  test('check-ins that fail after the plan has are no unhandled rejection', async () => {
    const today = await opened();
    // Held so that the plan fails first and ends the load. The check-ins then fail with nobody
    // waiting for them any more.
    const checkins = service.hold('GET /progress');
    service.fault('GET /plan', { status: 500 });
    await today.pull();

    // Under Jest an unhandled rejection ends the whole run.
    checkins.release(new Response('<html>'));
    await settle();
    expect(today.glance().error).toMatch(/^PLAN 500/);
  });

  test('a failed log or evening card is no error when the screen merely opens', async () => {
    // All three faults are set before the opening, so the first load meets them. A pull would
    // report a refused log; an opening keeps the error line empty and leaves the values at null or
    // an empty list.
    service.fault('GET /nutrition/log', { status: 500 });
    service.fault('GET /day-reviews', { status: 500 });
    service.fault('GET /progress', { status: 500 });
    const today = await opened();
    expect(today.state()).toMatchObject({ loadError: '', log: null, dayReview: null, checkins: [] });
    expect(today.glance().mealCount).toBe(4);
  });

  // The first value is JSON cut off in the middle and cannot be parsed; the second parses, but is
  // a number instead of a profile.
  test.each(['{"version":2,"bas', '42'])('a damaged profile, %s, is fetched anew', async (damaged) => {
    const today = await opened();
    disk.entries.set('velmo.profileData', damaged);
    // Offline first: with the profile unreadable and no way to fetch it, the stored meals must
    // still stand.
    network.online = false;
    await today.focus();
    await settle();
    expect(today.glance()).toMatchObject({ error: OFFLINE_TEXT, mealCount: 4 });

    network.online = true;
    await today.focus();
    expect(today.glance()).toMatchObject({ error: '', mealCount: 4 });
    expect(today.state().profile).toMatchObject({ basic: { weight: 82 } });
  });

  test('a profile without a weight is named above the stored day, until the whole one arrives', async () => {
    const today = await opened();
    const profile = JSON.parse(disk.entries.get('velmo.profileData') ?? '');
    // Keeps the rest of the stored profile and replaces its basic part with one that has no
    // weight.
    disk.entries.set('velmo.profileData', JSON.stringify({ ...profile, basic: { user_id: 'usr_solo' } }));
    // The missing weight stops the load before it sends anything, so even the requests that do not
    // concern the plan stay away.
    expect(await pathsAskedDuring(today.focus)).toEqual([]);
    expect(today.glance()).toMatchObject({ error: 'В профиле не найден корректный вес.', mealCount: 4 });

    // The arrival of the profile starts a load through onProfileArrived while the screen is in
    // view, which is why no focus follows here.
    await (await import('@/lib/session/authSessionService')).hydrateLoggedInProfileOnBoot();
    await settle();
    expect(today.glance()).toMatchObject({ error: '', mealCount: 4 });
  });

  test.each(['GET /family/me', 'GET /progress', 'GET /day-reviews'] as const)(
    'a late answer to %s changes nothing once the screen is left',
    async (line) => {
      await service.control('POST /__control/evening', { email: 'solo' });
      const today = await signedIn();
      const late = service.hold(line);
      // Not awaited, because the held answer may keep the load from ending; settle() takes it as
      // far as it can get.
      void today.loadToday();
      await settle();
      // Leaving raises the run number, so the running load finds itself stale after its next wait.
      // The frames are emptied afterwards, since leaving may itself draw a change.
      today.leaveToday();
      today.frames.length = 0;

      late.release();
      await settle();
      expect(today.frames).toEqual([]);
    },
  );

  test('of two loads the later one wins, also when the earlier ends last', async () => {
    const today = await opened();
    const outdated = service.hold('GET /nutrition/log');
    void today.loadToday({ forcePlanFresh: true });
    // Breakfast is logged once the earlier load has asked for the log, so that load belongs to a
    // time before the meal.
    await outdated.arrived;
    await eatMeals(service, ['breakfast']);
    // The later load runs to its end while the earlier one still waits. When the earlier is
    // released, its run number is out of date and its log must not replace the one with breakfast.
    await today.focus();
    outdated.release();
    await settle();
    expect(today.glance().eatenKcal).toBeGreaterThan(0);
    expect(today.state().refreshing).toBe(false);
  });
});

describe('a queued edit', () => {
  test('stays on screen through focus, pull and restart, and never blinks when it is delivered', async () => {
    const offer = await offerPatch(service, { from_grams: 200, to_grams: 120 });
    let today = await opened();
    // Collects the different gram values of the first meal over the frames and the present state,
    // skipping those without a plan. A set of one value proves that no other was shown in between.
    const lunches = () =>
      new Set(
        [...today.frames, today.state()].filter(({ plan }) => plan).map((frame) => glanceAt(frame).grams[0]),
      );
    expect(lunches()).toEqual(new Set([200]));

    await queueEdit(offer);
    today.frames.length = 0;
    await today.focus();
    await today.pull();
    expect(lunches()).toEqual(new Set([120]));

    // A new start without a network: the 120 grams can come only from what the phone has stored,
    // the queued edit included.
    network.online = false;
    today = await startToday();
    await today.focus();
    expect(lunches()).toEqual(new Set([120]));

    network.online = true;
    // After 61 seconds the focus asks for the plan again, so the edit has to hold over a newly
    // fetched plan as well.
    await jest.advanceTimersByTimeAsync(61_000);
    await today.focus();
    await startSending();
    expect(service.requests('POST /plan')).toMatchObject([{ status: 200 }]);
    // The frames were not emptied since the restart, so this covers the offline start, the new
    // plan and the delivery together.
    expect(lunches()).toEqual(new Set([120]));
  });

  test('is not undone by a family check that began before it', async () => {
    const offer = await offerPatch(service, { from_grams: 200, to_grams: 120 });
    const today = await opened();
    // The family request goes out before the edit is queued and is answered after it, so the
    // answer knows nothing of the 120 grams.
    const family = service.hold('GET /family/me');
    await today.focus();
    await queueEdit(offer);
    today.frames.length = 0;
    family.release();
    await settle();
    for (const frame of [...today.frames, today.state()]) expect(glanceAt(frame).grams[0]).toBe(120);
  });

  test('leaves the screen when the service refuses it', async () => {
    const offer = await offerPatch(service, { from_grams: 200, to_grams: 120 });
    const today = await opened();
    await queueEdit(offer);
    // Moves the plan's revision on after the edit was queued, which makes the service refuse it on
    // delivery. The screen then has to return to the 200 grams of the plan itself.
    await service.control('POST /__control/plan/revision', { email: 'solo' });
    await startSending();
    expect(today.glance().grams[0]).toBe(200);
  });
});

describe('overnight', () => {
  // Leaves the clock at the next morning with the screen untouched, so each test picks its own way
  // back. The eaten dinner and the 1500 ml are there to be seen if they were carried over.
  async function usedLastEvening(who: string) {
    jest.setSystemTime(EVENING);
    await eatMeals(service, ['dinner'], { who });
    const today = await opened(who);
    await today.addWater(1500);
    expect(today.glance()).toMatchObject({ ymd: TODAY, meal: 'Ужин', waterMl: 1500 });
    jest.setSystemTime(MORNING);
    today.frames.length = 0;
    return today;
  }
  // Day 16 of the evening becomes 17, and what was eaten and drunk starts from zero.
  const FRESH_MORNING = {
    ymd: TOMORROW,
    dayNumber: 17,
    meal: 'Завтрак',
    mealCount: 4,
    eatenKcal: 0,
    waterMl: 0,
  };

  test.each(['solo', 'family2'])('an offline start shows %s the new day of the stored plan', async (who) => {
    await usedLastEvening(who);
    network.online = false;
    const today = await startToday();
    await today.focus();
    // Kept whole, so that the comparison after reconnecting allows no difference but the vanished
    // error.
    const offline = today.glance();
    expect(offline).toMatchObject({ ...FRESH_MORNING, error: OFFLINE_TEXT });

    network.online = true;
    await today.focus();
    expect(today.glance()).toEqual({ ...offline, error: '' });
  });

  test.each([
    ['solo', true],
    ['solo', false],
    ['family', false],
  ])('left open by %s, it turns to the new day in one step (online: %s)', async (who, online) => {
    const today = await usedLastEvening(who);
    network.online = online;
    await today.resume();
    // An undefined value would fail here too, so this also proves that there is a first frame and
    // that the loop below checks something.
    expect(today.frames[0]?.dayReview).toBeNull();
    for (const frame of today.frames) expect(glanceAt(frame)).toMatchObject(FRESH_MORNING);

    await today.addWater(250);
    // Water is stored under its date: the press writes 250 for the new day, not 1750, and
    // yesterday's 1500 stay as they were.
    expect(disk.entries.get(`velmo_water_ml_by_ymd:${TOMORROW}`)).toBe('250');
    expect(disk.entries.get(`velmo_water_ml_by_ymd:${TODAY}`)).toBe('1500');
  });

  test('when the stored week is over, no old day passes for today', async () => {
    // Index 6 is the last of seven days counted from zero, so the next morning lies outside the
    // stored week.
    await service.control('POST /__control/plan/day', { email: 'solo', week_index: 2, day_index: 6 });
    const today = await usedLastEvening('solo');
    network.online = false;
    await today.resume();
    // Neither yesterday's menu nor a spinner may stand in for the missing day: it shows the new
    // date, no meals and the reason.
    expect(today.glance()).toMatchObject({
      ymd: TOMORROW,
      mealCount: 0,
      isSpinning: false,
      error: OFFLINE_TEXT,
    });

    network.online = true;
    await today.focus();
    expect(today.glance()).toMatchObject({ ...FRESH_MORNING, dayNumber: 21 });
  });

  test.each(['solo', 'family2'])(
    'a new day that another screen has fetched begins with breakfast for %s',
    async (who) => {
      const today = await usedLastEvening(who);
      const { refreshPlanSnapshot } = await import('@/lib/planStore/planRefresh');
      // Neither a focus nor a return follows. The plan store turns the day, and Today loads again
      // by itself to complete it, for a family with the family's menu.
      await Promise.all([refreshPlanSnapshot({ userId: `usr_${who}` }, { force: true }), settle()]);
      expect(today.glance()).toMatchObject(FRESH_MORNING);
    },
  );

  test('a plan of a minute ago is not fresh once midnight has passed', async () => {
    // Twenty seconds on from 23:59:50 it is 00:00:10: the plan is young by its age, but belongs to
    // yesterday.
    jest.setSystemTime(new Date('2026-03-11T23:59:50+01:00'));
    const today = await opened();
    await jest.advanceTimersByTimeAsync(20_000);
    expect(await pathsAskedDuring(today.resume)).toContain('/v2/plan/snapshot');
  });

  test('further east than the service, the new day comes with the first return after it has begun there', async () => {
    jest.setSystemTime(MORNING);
    // The phone is at the morning of the 12th while the service is still at the evening of the
    // 11th, and the service's date is the one shown.
    service.world.clock.set(EVENING.toISOString());
    const today = await opened();
    expect(today.glance().ymd).toBe(TODAY);

    service.world.clock.set(MORNING.toISOString());
    // The phone's date has not changed since the opening. resumeToday loads all the same, because
    // the plan's day, the 11th, is earlier than the phone's 12th.
    await today.resume();
    expect(today.glance()).toMatchObject(FRESH_MORNING);
  });

  test('a plan older than a day is given up', async () => {
    const today = await opened();
    // Jumps to the 13th without a network. The stored plan is dropped, and loading has to end
    // although there is nothing to show.
    jest.setSystemTime(new Date('2026-03-13T12:00:00+01:00'));
    network.online = false;
    await today.focus();
    expect(today.state()).toMatchObject({ plan: null, loading: false, loadError: OFFLINE_TEXT });
  });

  test("the service's day holds against a phone whose calendar is ahead", async () => {
    // The phone says 00:30 on the 12th and the service 23:30 on the 11th, an hour behind.
    jest.setSystemTime(new Date('2026-03-12T00:30:00+01:00'));
    service.world.clock.set('2026-03-11T23:30:00+01:00');
    expect((await opened()).glance()).toMatchObject({ ymd: TODAY, dayNumber: 16 });
  });

  test('a return on the same day moves on to the meal of the hour and requests nothing', async () => {
    const today = await opened();
    jest.setSystemTime(EVENING);
    // Date and plan still agree, so resumeToday changes the local hour and starts no load; the
    // hour alone moves the meal on to dinner.
    expect(await pathsAskedDuring(today.resume)).toEqual([]);
    expect(today.glance().meal).toBe('Ужин');
  });
});

describe('a family', () => {
  type Week = { week_plan: { ymd: string }[] };
  // Copies the date at index 5 onto index 6, so the week keeps its number of rows but names one
  // date twice and lacks another.
  function repeatDate({ week_plan: days }: Week) {
    Object.assign(days[6] ?? {}, { ymd: days[5]?.ymd });
  }

  test('a week with two rows of one date is not ready, and no menu stands in for it', async () => {
    const today = await signedIn('family');
    service.tamper('GET /v2/plan/snapshot', repeatDate, { skip: 1 });
    service.tamper('GET /family/nutrition/week-plan', repeatDate);
    await today.focus();
    expect(today.glance()).toMatchObject({
      familyNote: 'Семейный рацион для текущей недели ещё не готов.',
      ymd: TODAY,
    });
    // Not even for a moment may the member's own menu appear in place of the family's unfinished
    // week.
    expect(today.frames.map(glanceAt).filter(({ mealCount }) => mealCount > 0)).toEqual([]);

    today.frames.length = 0;
    // Altered once more for the pull, so that it meets the same unready week and the note has no
    // cause to change.
    service.tamper('GET /family/nutrition/week-plan', repeatDate);
    await today.pull();
    expect(today.frames.map(glanceAt).filter(({ familyNote }) => familyNote === CHECKING)).toEqual([]);

    // After an offline restart the note is that of a running check, and there is still no menu.
    network.online = false;
    const restarted = await startToday();
    await restarted.focus();
    expect(restarted.glance()).toMatchObject({ familyNote: CHECKING, mealCount: 0 });
  });

  test.each<[string, Parameters<TestService['fault']>[1]]>([
    ['is refused', { status: 500 }],
    ['cannot be reached', { lose: 'request', times: 2 }],
    ['is answered by a web page', { status: 200, body: '<html>' }],
  ])('no meals are shown when the only family check %s', async (_name, fault) => {
    service.fault('GET /family/me', fault);
    // The failure shows in the note and the missing meals, while the error line stays empty.
    expect((await opened()).glance()).toMatchObject({ familyNote: CHECKING, mealCount: 0, error: '' });
  });

  test('a refused family check also takes away a menu that was known', async () => {
    const today = await opened();
    // Set after a complete opening, unlike in the test above, so a menu is already on screen and
    // has to go.
    service.fault('GET /family/me', { status: 500 });
    await today.focus();
    expect(today.glance()).toMatchObject({ familyNote: CHECKING, mealCount: 0 });
  });

  test('who has joined a family on another screen no longer sees their own menu, even offline', async () => {
    const today = await opened();
    await service.control('POST /__control/family/members', { email: 'family', members: ['solo'] });
    // Stands for the other screen's reading. It is the phone's last word on the family before the
    // network goes, so the offline focus can rely on it.
    await (await import('@/lib/family/knownFamily')).askMyFamily('usr_solo');
    network.online = false;
    await today.focus();
    expect(today.glance()).toMatchObject({ familyNote: CHECKING, mealCount: 0 });
  });

  test('a meal changed in the editor shows at the next visit, however soon that is', async () => {
    const today = await opened('family2');
    await offerPatch(service, { who: 'family2', from_grams: 333 });
    // The visit follows at once, when the held family week would still do; marking it as outdated
    // is what makes the focus fetch the 333 grams.
    await (await import('@/lib/family/familyWeekInvalidation')).invalidateFamilyWeekPlan();
    await today.focus();
    expect(today.glance().grams[0]).toBe(333);
  });

  test.each([
    ['their own menu', true, { mealCount: 4, familyNote: undefined }],
    ['no menu, if the family could not be read again', false, { mealCount: 0, familyNote: CHECKING }],
  ])('who has left the family on another screen sees, even offline, %s', async (_name, isRead, seen) => {
    const today = await opened('family2');
    const { askMyFamily, noteFamilyChanged } = await import('@/lib/family/knownFamily');
    await service.call('family2', 'POST /family/leave');
    await noteFamilyChanged();
    // Decides between the two rows: after this reading the phone knows that there is no family,
    // and without it the question stays open and the menu hidden.
    if (isRead) await askMyFamily('usr_family2');
    network.online = false;
    await today.focus();
    // Holds for both rows: the family's part is gone from the plan even where the member's own
    // menu may not be shown yet.
    expect(today.state().plan).not.toHaveProperty('family_effective_context');
    expect(today.glance()).toMatchObject(seen);
  });

  test('who has come back from the group before its answer sees their own menu after it', async () => {
    const today = await opened('family2');
    await service.call('family2', 'POST /family/leave');
    // The screen is still in view, so the notice alone starts a new load through onFamilyChanged,
    // and its answer brings the menu back.
    await (await import('@/lib/family/knownFamily')).noteFamilyChanged();
    await settle();
    expect(today.glance()).toMatchObject({ mealCount: 4, familyNote: undefined });
  });

  test('who is left alone gets their own menu back', async () => {
    const today = await opened('family');
    // Makes sure the family's part was there at first; otherwise its absence at the end would
    // prove nothing.
    expect(today.state().plan).toHaveProperty('family_effective_context');
    await service.control('POST /__control/family/members', { email: 'family', members: [] });
    await today.focus();
    expect(today.state().plan).not.toHaveProperty('family_effective_context');
    expect(today.glance().mealCount).toBe(4);
  });
});

describe('the account', () => {
  // The state after a reset. The error and loading fields are left out, as they depend on how the
  // account was left.
  const NOBODY = {
    userId: '',
    plan: null,
    profile: null,
    log: null,
    checkins: [],
    dayReview: null,
    waterMl: 0,
  };

  test('a sign-out empties the day at once, and leaves nothing of the family on the phone', async () => {
    const today = await opened('family');
    await today.addWater(250);
    await signOut();
    // Checked without a settle() after the sign-out, so the day must be empty by the time
    // signOut() is done.
    expect(today.state()).toMatchObject({ ...NOBODY, loadError: SIGN_IN_TEXT });
    // Joins all the stored values into one text, so a trace of the family's id is found under
    // whichever key it lies.
    expect([...disk.entries.values()].join()).not.toContain('fam_1');
  });

  test.each([
    ['a sign-out', () => signOut()],
    ['another sign-in', () => signIn(service, 'ward')],
  ])('the day that the start has read for a screen never opened goes with %s', async (_name, leave) => {
    await opened('family');
    const today = await startToday();
    // Opens the member's day without bringing the screen into view. The watch on the session is
    // set up with the day, so leaving the account still empties it.
    await today.recallToday();
    expect(today.glance().mealCount).toBe(4);

    await leave();
    expect(today.state()).toMatchObject(NOBODY);
  });

  test.each([
    'GET /v2/plan/snapshot',
    'GET /strength/goal',
    'GET /family/me',
    'GET /nutrition/log',
    'GET /progress',
    'GET /day-reviews',
  ] as const)("a late answer to one member's %s never reaches the next", async (line) => {
    await service.control('POST /__control/evening', { email: 'family' });
    const today = await signedIn('family');
    const late = service.hold(line);
    void today.loadToday();
    await settle();

    // The observer in dayOf closes the first member's day, which makes the waiting load stale.
    // Nothing has loaded for the new member yet, so the state asks for a sign-in until the focus
    // below.
    await signIn(service, 'ward');
    late.release();
    await settle();
    expect(today.state()).toMatchObject({ ...NOBODY, loadError: SIGN_IN_TEXT });
    // The late answer must not reach the disk either, where it would outlast the change of
    // account.
    expect([...disk.entries.values()].join()).not.toContain('usr_family');

    await today.focus();
    expect(today.state()).toMatchObject({ userId: 'usr_ward', plan: { user_id: 'usr_ward' }, loadError: '' });
  });

  test.each<[string, 'focus' | 'pull', () => unknown]>([
    ['a refused snapshot', 'focus', () => service.fault('GET /v2/plan/snapshot', { status: 401 })],
    ['a forbidden plan', 'pull', () => service.fault('GET /plan', { status: 403 })],
    [
      'a lost token',
      'pull',
      async () => (await import('@/platform/secureStore')).secureStore.remove('velmo.auth.accessToken'),
    ],
  ])('%s empties the day and asks to sign in', async (_name, load, fail) => {
    const today = await opened();
    // Lets the plan grow older than a minute, so that the focus in the first row requests the
    // snapshot and meets the refusal.
    await jest.advanceTimersByTimeAsync(61_000);
    await fail();
    await today[load]();
    expect(today.state()).toMatchObject({
      ...NOBODY,
      loadError: SIGN_IN_TEXT,
      loading: false,
      refreshing: false,
    });
  });
});

describe('water', () => {
  test('is written one press at a time, and a failed write leaves the total', async () => {
    const today = await opened();
    // Both presses start together, and the second is dropped while the first is being saved: the
    // total is 250, not 500.
    await Promise.all([today.addWater(250), today.addWater(250)]);
    expect(today.state()).toMatchObject({ waterMl: 250, waterSaving: false });

    // The hook makes the disk fail. The reset must neither throw nor show 0, and waterSaving has
    // to be released, or the next press would be blocked.
    disk.before = () => Promise.reject(new Error('disk is full'));
    await today.resetWater();
    expect(today.state()).toMatchObject({ waterMl: 250, waterSaving: false });

    disk.before = () => {};
    await today.resetWater();
    expect(today.state().waterMl).toBe(0);
  });
});
