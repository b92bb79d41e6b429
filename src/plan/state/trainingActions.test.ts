import { disk } from '@/platform/keyValueStore.memory';
import { openPlanTab, pass, SETTLED_MS, signedIn, TODAY } from './planTab.fixture';

/**
 * The reset has to come before the tab opens, so that the tab loads a plan that has not been
 * started and shows prestart.
 */
async function tabBeforeStart() {
  const service = await signedIn();
  await service.call('solo', 'POST /training/reset', { user_id: 'usr_solo' });
  const tab = await openPlanTab();
  expect(tab.get()).toMatchObject({ view: 'prestart', selectedYmd: null, openDay: null });
  return { service, tab };
}

test('START tapped twice starts once, and opens today’s breakfast in week 0', async () => {
  const { service, tab } = await tabBeforeStart();
  service.fault('POST /training/start', { delayMs: 1000 });
  // Prestart was drawn with isStarting false before the tap as well, so the check at the end looks
  // only at states drawn from here on.
  const drawnBefore = tab.drawn.length;

  void tab.actions.startPlanWeek();
  void tab.actions.startPlanWeek();
  await pass(SETTLED_MS);

  // Matching against an array also compares its length, so a second start request would fail here.
  expect(service.requests('POST /training/start')).toMatchObject([
    { body: { user_id: 'usr_solo', week_index: 0 } },
  ]);
  expect(service.requests('GET /plan')).toHaveLength(1);
  expect(tab.get().shownRows).toHaveLength(7);
  expect(tab.get()).toMatchObject({
    view: 'plan',
    apiPlan: { week_index: 0 },
    openDay: { ymd: TODAY, mode: 'food', focusMealSlot: 'breakfast' },
    planStartYmd: TODAY,
  });
  // The button does not come back between the two requests.
  expect(
    tab.drawn.slice(drawnBefore).some(({ view, isStarting }) => view === 'prestart' && !isStarting),
  ).toBe(false);
});

test.each(['POST /training/start', 'GET /plan'] as const)(
  'when %s fails, START can be tapped again',
  async (line) => {
    const { service, tab } = await tabBeforeStart();
    service.fault(line, { status: 400 });

    await tab.actions.startPlanWeek();
    expect(tab.get()).toMatchObject({ view: 'prestart', isStarting: false, isRequestingPlan: false });

    // The fault is spent on the first try. When it was GET /plan that failed, the start had
    // already been posted, so this tap posts it a second time.
    await tab.actions.startPlanWeek();
    expect(tab.get()).toMatchObject({ view: 'plan', isStarting: false, planError: '' });
  },
);

test('a training is sent once, and shows as done before the plan has come again', async () => {
  const service = await signedIn();
  const tab = await openPlanTab();
  // With the stored date removed, the value checked at the end can only have been written after
  // this point.
  disk.entries.delete('dorvak.plan_start_ymd');
  // While the reload is held, the finished day can come only from the training_state in the answer
  // to the completion.
  const reload = service.hold('GET /plan');

  void tab.actions.completeDay(tab.row(TODAY), TODAY);
  void tab.actions.completeDay(tab.row(TODAY), TODAY);
  await pass(1000);
  const done = { apiPlan: { training_state: { completed_days: expect.arrayContaining([2]) } } };
  expect(tab.get()).toMatchObject({ ...done, isCompletingTraining: true });

  reload.release();
  await pass(SETTLED_MS);
  expect(tab.get()).toMatchObject({ ...done, isCompletingTraining: false });
  expect(service.requests('POST /training/complete').map(({ body }) => body)).toEqual([
    {
      user_id: 'usr_solo',
      week_index: 2,
      day_index: 2,
      ymd: TODAY,
      duration_min: 30,
      source: 'manual',
      rpe_1_10: 7,
      note: 'ok',
    },
  ]);
  expect(disk.entries.get('dorvak.plan_start_ymd')).toBe('2026-02-23');
  // The request body holds the date, but with debug logs off an empty object is logged in its
  // place.
  expect(JSON.stringify(jest.mocked(console.info).mock.calls)).not.toContain(TODAY);
});

test('a refused training says so and leaves the plan alone', async () => {
  const service = await signedIn();
  const tab = await openPlanTab();
  service.fault('POST /training/complete', { status: 409, body: 'locked' });

  await tab.actions.completeDay(tab.row(TODAY), TODAY);

  expect(tab.get()).toMatchObject({
    planError: 'Не удалось отметить тренировку. Попробуй ещё раз.',
    isCompletingTraining: false,
  });
  // The refusal is thrown before either reload is reached, so no plan is requested.
  expect(service.requests('GET /plan')).toEqual([]);
});

test('a plan that was asked for before the training was marked does not take the mark away', async () => {
  const service = await signedIn();
  const tab = await openPlanTab();
  const early = service.hold('GET /plan');
  void tab.actions.refreshCurrentScreen();
  // The early plan request must have reached the service before the tap, or the order under test
  // would not arise.
  await early.arrived;
  void tab.actions.completeDay(tab.row(TODAY), TODAY);
  await pass(1000);
  const drawnBefore = tab.drawn.length;

  early.release();
  await pass(SETTLED_MS);

  // Going through each drawn state catches a mark that vanishes for a moment and comes back, which
  // the final state would hide.
  for (const { apiPlan } of tab.drawn.slice(drawnBefore))
    expect(apiPlan?.training_state).toMatchObject({ completed_days: expect.arrayContaining([2]) });
  expect(tab.get()).toMatchObject({ isRefreshing: false, isRequestingPlan: false });
});
