/*
 * Drives the whole tab against an in-memory service and checks both what it draws and which
 * requests it sends. Every test signs in first, opens the tab through the fixture and lets time
 * run with pass. Faults and held requests are set up before the step that sends the request they
 * concern. The states in tab.drawn matter as much as the last one, since a wrong screen may show
 * just for a moment.
 */
import { SIGN_IN_TEXT } from '@/lib/session/signInText';
import { disk } from '@/platform/keyValueStore.memory';
import { network } from '@/platform/http.memory';
import { signIn, signOut } from '@testing/signIn';
import { mealsOf, openPlanTab, pass, restart, SETTLED_MS, signedIn, TODAY } from './planTab.fixture';

test('the tab opens on today with one request of each kind, and a quick return asks for no plan', async () => {
  const service = await signedIn();
  // Signing in may send requests of its own, so the comparison below starts from this count.
  const before = service.requests().length;
  const tab = await openPlanTab();

  const paths = service.requests().map(({ path }) => path);
  // Sorted, because the requests may go out in any order. A second request of one kind would make
  // the list longer and fail, and so would GET /plan, which is not needed once the snapshot is
  // painted.
  expect(paths.slice(before).sort()).toEqual([
    '/family/me',
    '/nutrition/log/day',
    '/nutrition/log/week',
    '/strength/goal/me',
    '/v2/plan/snapshot',
  ]);
  expect(tab.get()).toMatchObject({
    view: 'plan',
    confirmableYmd: TODAY,
    selectedYmd: TODAY,
    openDay: { ymd: TODAY, mode: 'food', focusMealSlot: 'breakfast' },
    familyStatus: null,
    mealStructure: { mealsPerDay: 4 },
    strengthAction: { kind: 'setup', ready: true },
  });
  // Looks through all the states drawn so far, so that even a brief flash of the sign-in view
  // fails.
  expect(tab.drawn.map(({ view }) => view)).not.toContain('no_profile');

  const drawnBefore = tab.drawn.length;
  await tab.refocus();
  expect(service.requests('GET /v2/plan/snapshot')).toHaveLength(1);
  expect(service.requests('GET /plan')).toEqual([]);
  // The family is checked again, but the food stays, and is not even made anew.
  expect(service.requests('GET /family/me')).toHaveLength(2);
  // The slice starts one state early, at the last one drawn before the return. A Set compares
  // arrays by reference, so size 1 means that the very same rows were kept, not equal ones.
  expect(new Set(tab.drawn.slice(drawnBefore - 1).map(({ shownRows }) => shownRows)).size).toBe(1);
});

test('after a restart the stored week and its targets are there before any answer', async () => {
  const service = await signedIn();
  await openPlanTab();
  await pass(120_000);
  restart();
  // With answers two seconds late and waitMs 0, what the next checks see must come from storage.
  service.fault('GET /', { delayMs: 2000, times: 99 });

  const tab = await openPlanTab({ waitMs: 0 });

  expect(tab.get().targets?.calories).toBeGreaterThan(1000);
  // A drawn state is either still loading or has all four meals of today; nothing half filled is
  // allowed in between.
  for (const { view, todayRow } of tab.drawn)
    expect(view === 'loading' || mealsOf(todayRow ?? {}).length === 4).toBe(true);
  expect(tab.get().view).toBe('plan');
  // A stored copy makes no offers.
  expect(tab.get().apiPlan?.remaining_day_plan_shadow).toBeNull();
  await pass(SETTLED_MS);
  expect(tab.get().apiPlan?.remaining_day_plan_shadow).toMatchObject({ days: expect.any(Array) });
});

test('a guest is asked to sign in, and nothing is requested', async () => {
  const service = await signedIn();
  await signOut();
  const before = service.requests().length;

  const tab = await openPlanTab();

  expect(tab.get()).toMatchObject({ view: 'no_profile', planError: SIGN_IN_TEXT });
  expect(service.requests()).toHaveLength(before);
});

test('a snapshot refused to the member takes their plan off the screen', async () => {
  const service = await signedIn();
  const tab = await openPlanTab();
  service.fault('GET /v2/plan/snapshot', { status: 403 });
  // A quick return reuses the snapshot, as the first test shows. After a minute the refocus asks
  // again and meets the 403.
  await pass(60_000);

  await tab.refocus();

  expect(tab.get()).toMatchObject({ view: 'no_profile', apiPlan: null, planError: SIGN_IN_TEXT });
});

// Neither state brings a plan, so paintSnapshot reports 'missing' and the load goes on to one full
// request.
test.each(['pending', 'rebuilding'])(
  'with the snapshot %s the plan comes from the full request',
  async (state) => {
    const service = await signedIn();
    await service.control('POST /__control/plan/snapshot', { email: 'solo', state });

    const tab = await openPlanTab();

    expect(service.requests('GET /plan')).toHaveLength(1);
    expect(mealsOf(tab.row(TODAY))).toHaveLength(4);
    expect(tab.get()).toMatchObject({ planError: '', isRequestingPlan: false, familyStatus: null });
  },
);

test('with neither a stored plan nor a network, the failure stands over a week to start with', async () => {
  await signedIn();
  network.online = false;

  const tab = await openPlanTab();

  expect(tab.get()).toMatchObject({
    view: 'plan',
    planError: 'Нет связи с сервером. Проверь подключение к интернету.',
    isRequestingPlan: false,
  });
  expect(tab.get().shownRows.map(({ day }) => day)).toEqual(['Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб', 'Вс']);
});

test('a plan store that cannot be read does not send a signed-in member to sign in', async () => {
  await signedIn();
  // The mock reaches modules loaded after it, so it has to come before restart. The rejection
  // makes the load take the member's id from ownIdentity instead.
  jest.doMock('@/lib/planStore/planStore', () => ({
    ...jest.requireActual('@/lib/planStore/planStore'),
    hydrateActiveAccountPlanStore: () => Promise.reject(new Error('disk')),
  }));
  restart();
  const tab = await openPlanTab();
  // Lifted again so that later tests load the real store.
  jest.dontMock('@/lib/planStore/planStore');

  expect(tab.get()).toMatchObject({ view: 'plan', planError: '', familyStatus: null });
});

// An empty text has to read as null, although Number('') would give 0.
test.each([
  ['18.5', 18.5],
  ['', null],
  ['много', null],
])('the stored body fat "%s" reads as %s', async (text, percent) => {
  await signedIn();
  disk.entries.set('last_analysis_bodyfat', text);
  expect((await openPlanTab()).get().bodyFatPercent).toBe(percent);
});

test('a request that fails after the member has left the tab writes no error, and ends the loading line', async () => {
  const service = await signedIn();
  await service.control('POST /__control/plan/snapshot', { email: 'solo', state: 'pending' });
  service.fault('GET /plan', { delayMs: 2000, status: 400 });
  // At 500 ms the snapshot has been answered and GET /plan, delayed by 2000 ms, is still on its
  // way.
  const tab = await openPlanTab({ waitMs: 500 });
  expect(tab.get()).toMatchObject({ view: 'loading', isRequestingPlan: true });

  tab.blur();
  await pass(SETTLED_MS);

  // The view stays at loading because a load that was called off writes nothing more. The request
  // flag is still lowered, since the loader does that without asking whether its caller is there.
  expect(tab.get()).toMatchObject({ view: 'loading', planError: '', isRequestingPlan: false });
});

test('a closed tab leaves no timer behind', async () => {
  await signedIn('family');
  // Closes after 50 ms, while loads are still under way and may yet try to set timers.
  const tab = await openPlanTab({ waitMs: 50 });
  tab.close();
  await pass(SETTLED_MS);
  expect(jest.getTimerCount()).toBe(0);
});

test.each([
  ['a pull', 'GET /plan', 'refreshCurrentScreen'],
  ['a pull', 'GET /family/me', 'refreshCurrentScreen'],
  ['a pull', 'GET /nutrition/log/day', 'refreshCurrentScreen'],
  ['a pull', 'GET /nutrition/log/week', 'refreshCurrentScreen'],
  ['START', 'POST /training/start', 'startPlanWeek'],
  ['a finished training', 'POST /training/complete', 'completeDay'],
] as const)(
  'when another member signs in during %s, the late answer to %s changes nothing',
  async (_, line, action) => {
    const service = await signedIn();
    const tab = await openPlanTab();
    // The hold must stand before the action starts. Waiting for late.arrived then makes sure that
    // the request left under the first member.
    const late = service.hold(line);
    // Not awaited: the action cannot end while its request is held.
    void tab.actions[action](tab.row(TODAY), TODAY);
    await late.arrived;

    await signIn(service, 'family2');
    await tab.refocus(3000);
    const theirs = tab.get();
    const requestCount = service.requests().length;
    late.release();
    await pass(SETTLED_MS);

    expect(theirs).toMatchObject({
      apiPlan: { user_id: 'usr_family2' },
      dayLog: { log: { user_id: 'usr_family2' } },
      isRefreshing: false,
      isCompletingTraining: false,
      isStarting: false,
    });
    // Asks for the same state object, which is stricter than equal contents. The count below also
    // rules out a follow-up request.
    expect(tab.get()).toBe(theirs);
    expect(service.requests()).toHaveLength(requestCount);
  },
);
