/*
 * Drives the whole plan tab against an in-memory service and network to pin how the open day, the
 * food logs and the change of date affect each other. A test signs in, opens the tab, then moves
 * the clock with pass, so requests and timers run in a fixed order. Expectations read both the
 * tab's state and the requests the service received, since a right state can hide a needless
 * request. TODAY is 11 March 2026, and the tests that cross midnight expect TOMORROW to take its
 * place.
 */
import { network } from '@/platform/http.memory';
import { eatMeals } from '@testing/planOffers';
import { logOfDay } from './dayLogs';
import { openPlanTab, pass, SETTLED_MS, signedIn, TODAY, TOMORROW } from './planTab.fixture';

const WEEK_LOGS = 'GET /nutrition/log/week';
const DAY_LOG = 'GET /nutrition/log/day';

describe('food logs', () => {
  // The window moves because openToday watches the logs. A pressed day sets isDayChosen, and
  // openToday then returns early, so the lunch eaten afterwards leaves tomorrow's breakfast open.
  test('today’s window moves on to the next open meal, until the member chooses a day', async () => {
    const service = await signedIn();
    const tab = await openPlanTab();
    await eatMeals(service, ['breakfast']);
    await pass(30_000);
    await tab.refocus();
    expect(tab.get().openDay).toMatchObject({ ymd: TODAY, focusMealSlot: 'lunch', focusMealIndex: 1 });
    expect(tab.get().daySummary.confirmedMeals).toBe(1);

    tab.actions.pressDay(tab.row(TOMORROW), TOMORROW);
    await eatMeals(service, ['lunch']);
    await tab.pull();

    expect(tab.get()).toMatchObject({
      selectedYmd: TOMORROW,
      openDay: { ymd: TOMORROW, focusMealSlot: 'breakfast' },
    });
  });

  test('offline, a newly chosen day does not borrow the log of the day before', async () => {
    const service = await signedIn();
    await eatMeals(service, ['breakfast']);
    // An empty week leaves only the single day's log to read. That log belongs to TODAY, so
    // logOfDay must compare its date and give null for TOMORROW.
    service.tamper(WEEK_LOGS, () => ({ logs: {} }));
    const tab = await openPlanTab();
    expect(tab.get().daySummary.actual?.kcal).toBeGreaterThan(0);
    network.online = false;

    tab.actions.pressDay(tab.row(TOMORROW), TOMORROW);
    await pass(SETTLED_MS);

    expect(logOfDay(tab.get(), TOMORROW)).toBeNull();
    expect(tab.get()).toMatchObject({
      daySummary: { actual: null, confirmedMeals: 0 },
      openDay: { focusMealSlot: 'breakfast' },
    });
  });

  test('quick taps ask for the last day only, and a late log of an earlier day does not replace its own', async () => {
    const service = await signedIn();
    const late = service.hold(DAY_LOG);
    const tab = await openPlanTab({ waitMs: 1000 });
    // 2026-03-13 is left again after 200 ms, and the list of requests expected below does not
    // contain it. TODAY is there because opening the tab asked for it.
    for (const ymd of ['2026-03-13', TOMORROW]) {
      tab.actions.pressDay(tab.row(ymd), ymd);
      await pass(200);
    }
    await pass(100);
    // The answer for TODAY comes only now, after TOMORROW was selected; storing it without looking
    // at the selection would put the wrong day into dayLog.
    late.release();
    await pass(100);

    expect(service.requests(DAY_LOG).map(({ query }) => query.ymd)).toEqual([TODAY, TOMORROW]);
    expect(tab.get().dayLog?.ymd).toBe(TOMORROW);
  });

  test.each([
    ['all days came, they are not asked for again', 0, 1],
    ['a day is missing, they are asked for again', 1, 2],
  ])('a failed week is read day by day; when %s', async (_, failedDays, weekRequests) => {
    const service = await signedIn();
    service.fault(WEEK_LOGS, { status: 404 });
    // The skip lets one day through before the fault strikes, so six of the seven logs arrive and
    // the week still counts as incomplete.
    if (failedDays) service.fault(DAY_LOG, { skip: 1, status: 404 });
    const tab = await openPlanTab();
    expect(Object.keys(tab.get().weekLogs)).toHaveLength(7 - failedDays);

    // Completing a day makes the tab look at its logs again. A full week read day by day is kept,
    // so the first case stays at one week request, while the gap in the second leads to another.
    void tab.actions.completeDay(tab.row(TODAY), TODAY);
    await pass(SETTLED_MS);

    expect(service.requests(WEEK_LOGS)).toHaveLength(weekRequests);
  });
});

describe('opening days', () => {
  test('cells keep the mode, mode buttons switch it, and either closes what is open', async () => {
    await signedIn();
    const { get, actions, row } = await openPlanTab();

    actions.toggleExpandedDayMode(TODAY, 'training');
    // The breakfast focus comes from the food window open before: toggleExpandedDayMode spreads
    // the open day and replaces only its date and mode. Pressing a cell in training mode clears
    // both focus fields instead.
    expect(get().openDay).toEqual({
      ymd: TODAY,
      mode: 'training',
      focusMealSlot: 'breakfast',
      focusMealIndex: 0,
    });
    actions.pressDay(row(TOMORROW), TOMORROW);
    expect(get().openDay).toEqual({
      ymd: TOMORROW,
      mode: 'training',
      focusMealSlot: null,
      focusMealIndex: null,
    });
    expect(get().scrollRequest).toEqual({ ymd: TOMORROW, cause: 'cell' });
    actions.toggleExpandedDayMode(TOMORROW, 'training');
    expect(get().openDay).toBeNull();

    // Nothing is open at this point, so the press starts in food mode. A row of next week opens
    // its window but selects nothing, and TOMORROW stays selected.
    actions.pressDay({ ...row(TODAY), scheduled_next_week: true }, '2026-03-16');
    expect(get()).toMatchObject({ selectedYmd: TOMORROW, openDay: { ymd: '2026-03-16', mode: 'food' } });
    // Closing compares the date alone, so a bare row is enough here.
    actions.pressDay({ scheduled_next_week: true }, '2026-03-16');
    expect(get().openDay).toBeNull();
  });

  // The index arrives as text: '2' becomes 2 and 'abc' becomes null while the slot is kept. In the
  // last case the training flag outweighs the food mode, and the meal focus is dropped with it.
  test.each([
    [
      { openMealSlot: 'lunch', openMealIndex: '2' },
      { mode: 'food', focusMealSlot: 'lunch', focusMealIndex: 2 },
    ],
    [
      { openMealSlot: 'lunch', openMealIndex: 'abc' },
      { mode: 'food', focusMealSlot: 'lunch', focusMealIndex: null },
    ],
    [
      { openMode: 'food', openTraining: 'true', openMealSlot: 'lunch' },
      { mode: 'training', focusMealSlot: null },
    ],
  ])('the link %j opens its day once, and today never opens by itself', async (fields, opened) => {
    await signedIn();
    const link = { openYmd: TOMORROW, ...fields };
    const tab = await openPlanTab({ link });
    expect(tab.get()).toMatchObject({
      selectedYmd: TOMORROW,
      openDay: opened,
      scrollRequest: { cause: 'link' },
    });
    // Looks through every drawn state, since today's window could open for a moment before the
    // link is applied and be gone from the final one.
    expect(tab.drawn.some(({ openDay }) => openDay?.ymd === TODAY)).toBe(false);

    tab.actions.pressDay(tab.row(TOMORROW), TOMORROW);
    // A copy with equal texts is no new link, so followLink leaves the state alone. The pull then
    // checks that fresh plan data does not apply the old link a second time.
    tab.followLink({ ...link });
    await tab.pull();
    expect(tab.get().openDay).toBeNull();
  });
});

describe('midnight', () => {
  const MINUTE = 60_000;
  // Months count from zero, so this is local midnight at the start of 12 March. It is worked out
  // on each call because the tests move the clock.
  const untilMidnightMs = () => new Date(2026, 2, 12).getTime() - Date.now();

  test('the tab moves on to the new day, and has the family’s week checked', async () => {
    const service = await signedIn('family');
    const tab = await openPlanTab();
    await pass(untilMidnightMs() + 1000);
    // Still empty one second into the new day, so the single request counted at the end of the
    // test is the check for the new date. The further 300 minutes show that a successful check is
    // not repeated.
    expect(service.requests('GET /plan')).toEqual([]);

    await pass(SETTLED_MS);

    expect(tab.get()).toMatchObject({
      selectedYmd: TOMORROW,
      openDay: { ymd: TOMORROW },
      familyWeek: { server_today_ymd: TOMORROW },
    });
    await pass(300 * MINUTE);
    expect(service.requests('GET /plan')).toHaveLength(1);
  });

  test.each([true, false])(
    'a phone that slept through it shows the new day on waking (online: %s)',
    async (online) => {
      await signedIn();
      const tab = await openPlanTab();
      const { setAppActive } = await import('@/platform/appState.memory');
      setAppActive(false);
      // Unlike `pass`, this holds the timers back.
      jest.setSystemTime(Date.now() + untilMidnightMs() + 480 * MINUTE);
      network.online = online;
      setAppActive(true);
      await pass(SETTLED_MS);

      expect(tab.get()).toMatchObject({ confirmableYmd: TOMORROW, openDay: { ymd: TOMORROW } });
    },
  );

  test.each(['a tap', 'a link'])(
    'today’s training opened by %s gives way to the new day in the morning',
    async (way) => {
      await signedIn();
      const tab = await openPlanTab({
        link: way === 'a link' ? { openYmd: TODAY, openMode: 'training' } : {},
      });
      if (way === 'a tap') tab.actions.toggleExpandedDayMode(TODAY, 'training');
      await pass(untilMidnightMs() + SETTLED_MS);
      // Midnight alone does not take the window away: TODAY was chosen or linked to, and its row
      // is still in the strip although the day is over.
      expect(tab.get().openDay).toMatchObject({ ymd: TODAY, mode: 'training' });

      // Marks TODAY as over, so neither the choice nor the link holds openToday back. Pressing the
      // same day afterwards clears that mark, and the pull must then leave it selected.
      tab.leaveEndedDay(TODAY);
      expect(tab.get()).toMatchObject({ selectedYmd: TOMORROW, openDay: { ymd: TOMORROW, mode: 'food' } });
      tab.actions.pressDay(tab.row(TODAY), TODAY);
      await tab.pull();
      expect(tab.get().selectedYmd).toBe(TODAY);
    },
  );

  test('a day opened from Today gives way to the new today once its week is over', async () => {
    await signedIn();
    const tab = await openPlanTab({ link: { openYmd: TODAY, openMode: 'training' } });
    expect(tab.get().openDay).toMatchObject({ ymd: TODAY, mode: 'training' });
    // Eight days after 11 March is 19 March. By then the linked day's row has left the strip, so
    // openToday no longer respects the link, even without leaveEndedDay.
    await pass(8 * 24 * 60 * MINUTE);
    await tab.refocus();

    expect(tab.get()).toMatchObject({ selectedYmd: '2026-03-19', openDay: { ymd: '2026-03-19' } });
  });

  test('while the service keeps the old day it is asked six more times, and then left until the next night', async () => {
    const service = await signedIn();
    const tab = await openPlanTab();
    await pass(untilMidnightMs());
    // Puts the service back to the morning of the 11th while the phone is already at midnight, so
    // its answers keep naming the old day.
    service.world.clock.set('2026-03-11T10:00:00Z');
    const midnight = Date.now();
    const minutesAsked: number[] = [];
    service.intercept(
      'GET /plan',
      (proceed) => {
        minutesAsked.push(Math.round((Date.now() - midnight) / MINUTE));
        return proceed();
      },
      { times: 99 },
    );

    await pass(1400 * MINUTE);
    expect(tab.get().confirmableYmd).toBe(TODAY);
    await pass(100 * MINUTE);

    // The waits between the asks are 1, 5, 15, 30, 60 and 120 minutes, which add up to 231. The
    // next ask comes at 1440, a full day after the first, and that one brings TOMORROW.
    expect(minutesAsked).toEqual([0, 1, 6, 21, 51, 111, 231, 1440]);
    expect(tab.get().confirmableYmd).toBe(TOMORROW);
  });

  test('a night without a network brings the new day too, and the check that failed is repeated', async () => {
    const service = await signedIn();
    const tab = await openPlanTab();
    network.online = false;
    await pass(untilMidnightMs() + 30_000);
    expect(tab.get()).toMatchObject({ confirmableYmd: TOMORROW, openDay: { ymd: TOMORROW } });
    network.online = true;

    // One minute is the first of the repeat waits. The count of one shows that the attempt made
    // offline never reached the service, and the empty planError that its failure left no message.
    await pass(MINUTE);

    expect(service.requests('GET /plan')).toHaveLength(1);
    expect(tab.get()).toMatchObject({ confirmableYmd: TOMORROW, planError: '' });
  });

  test('without a network the last day of a week gives way to the next week, which can only be looked at', async () => {
    const service = await signedIn();
    // Day index 6 is the last of the week, so the row for TOMORROW can only come from the week
    // after it.
    await service.control('POST /__control/plan/day', { email: 'solo', week_index: 2, day_index: 6 });
    const tab = await openPlanTab();
    network.online = false;
    await pass(untilMidnightMs() + 30_000);

    expect(tab.get().todayRow).toMatchObject({ ymd: TOMORROW, scheduled_next_week: true });
  });
});
