/*
 * Runs the plan tab against a test service to follow a personal next week from its first request
 * to the day it becomes the current one. Each test puts an account on a day of week 2, opens the
 * tab, then moves the clock, refreshes or makes a request fail. The checks look both at the days
 * shown and at how many requests were sent, since a needless reload would not be visible on
 * screen.
 */
import { DAY_MS, MINUTE_MS } from '@/lib/clock';
import { addDays, type LocalDay } from '@/lib/localDay';
import type { TestService } from '@testing/startService';
import { mealsOf, openPlanTab, pass, restart, signedIn, TODAY, TOMORROW } from '../state/planTab.fixture';
import type { PlanTabState } from '../state/planTabState';
import { selectRollingPlanWindow } from './rollingWindow';

const daysFrom = (first: string) =>
  Array.from({ length: 7 }, (_, index) => addDays(first as LocalDay, index));
/**
 * Goes through the same window selection that the rolling view uses, so the expected days are the
 * seven from the anchor on.
 */
const shownDays = ({ shownRows, confirmableYmd }: PlanTabState) =>
  selectRollingPlanWindow(shownRows, confirmableYmd).map(({ day }) => day.ymd);

let service: TestService;
/**
 * Plan requests without auto_week in the query are the ones counted as loads of the next week.
 */
const nextWeekRequests = () => service.requests('GET /plan').filter(({ query }) => !query.auto_week);

/**
 * Index 6 is the last day of the week and 5 the day before it. The service must be set before the
 * tab opens.
 */
async function onDay(dayIndex: number, who = 'solo') {
  service = await signedIn(who);
  await service.control('POST /__control/plan/day', { email: who, week_index: 2, day_index: dayIndex });
}

test('the next week is not asked for before the last day, and is there once that has come', async () => {
  await onDay(5);
  const tab = await openPlanTab();
  expect(nextWeekRequests()).toEqual([]);

  await pass(DAY_MS);
  expect(shownDays(tab.get())).toEqual(daysFrom(TOMORROW));
  expect(nextWeekRequests()).toHaveLength(1);
});

test('on the last day the next week follows today as a preview, and after midnight it is the week', async () => {
  await onDay(6);
  const tab = await openPlanTab();
  expect(shownDays(tab.get())).toEqual(daysFrom(TODAY));
  expect(tab.row(TOMORROW)).toMatchObject({
    week_index: 3,
    day_index: 0,
    scheduled_next_week: true,
    conservative_strategy_preview: true,
  });
  expect(mealsOf(tab.row(TOMORROW))).toHaveLength(4);

  await pass(DAY_MS);
  expect(tab.get().shownRows.map((row) => row.ymd)).toEqual(daysFrom(TOMORROW));
  expect(tab.row(TOMORROW).scheduled_next_week).toBeUndefined();
});

test('the next week stays through a pull to refresh and a return, without a gap or a second request', async () => {
  await onDay(6);
  const tab = await openPlanTab();
  // Forgets the drawings made while opening, so only those from the refresh and the return are
  // judged.
  tab.drawn.length = 0;

  await tab.pull();
  await pass(2 * MINUTE_MS);
  await tab.refocus();

  // Every drawing is joined to one text. A single drawing with a missing day would add a second
  // entry to the set.
  expect(new Set(tab.drawn.map((state) => shownDays(state).join()))).toEqual(
    new Set([daysFrom(TODAY).join()]),
  );
  expect(tab.get().apiPlan?.next_week_plan).toMatchObject({ week_index: 3 });
  expect(nextWeekRequests()).toHaveLength(1);
});

test('the next week is there after a restart without a network', async () => {
  await onDay(6);
  await openPlanTab();
  restart();
  service.fault('GET /', { lose: 'request', times: 1000 });

  expect(mealsOf((await openPlanTab()).row(TOMORROW))).toHaveLength(4);
});

test('a failed load is not shown and not repeated until the strategy changes', async () => {
  await onDay(6);
  // The fault is used up by the first load, so a repeated one would get through. The count of one
  // shows that the pull did not try again.
  service.fault('GET /plan', { status: 422, times: 1 });
  const tab = await openPlanTab();
  await tab.pull();
  expect(nextWeekRequests()).toHaveLength(1);
  expect(tab.get()).toMatchObject({ planError: '', comingWeek: { rows: [] } });

  // The check-in changes the strategy, which clears the remembered failure in the loader and lets
  // the next pull load the week.
  await service.control('POST /__control/plan/weekly-checkin', { email: 'solo' });
  await tab.pull();
  expect(tab.row(TOMORROW)).toMatchObject({
    scheduled_next_week: true,
    conservative_strategy_preview: false,
  });
});

test("a personal next week is neither loaded nor shown with meals while the member may be a family's", async () => {
  await onDay(6);
  // Without an answer about the family, familyState stays null, and the loader waits.
  service.fault('GET /family/me', { status: 403, times: 1 });
  const tab = await openPlanTab();
  expect(nextWeekRequests()).toEqual([]);

  await tab.refocus();
  expect(mealsOf(tab.row(TOMORROW))).toHaveLength(4);

  // The days stay in place but lose their meals as soon as the family is in doubt again.
  service.fault('GET /family/me', { status: 403, times: 1 });
  await tab.refocus();
  expect(tab.row(TOMORROW)).toMatchObject({ meals: [], family_nutrition_pending: true });
});
