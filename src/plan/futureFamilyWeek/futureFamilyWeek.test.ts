import { clock, DAY_MS, HOUR_MS, SECOND_MS } from '@/lib/clock';
import { addDays, type LocalDay } from '@/lib/localDay';
import { type JsonRecord, readRecord } from '@/lib/read';
import { disk } from '@/platform/keyValueStore.memory';
import type { TestService } from '@testing/startService';
import {
  mealsOf,
  openPlanTab,
  type OpenTab,
  pass,
  restart,
  signedIn,
  TODAY,
  TOMORROW,
} from '../state/planTab.fixture';

const TARGET_WEEK = 'GET /family/nutrition/target-week-plan';
const ALWAYS = 1000;
const NEXT_WEEK = Array.from({ length: 7 }, (_, index) => addDays(TOMORROW as LocalDay, index));

let service: TestService;

beforeEach(async () => {
  service = await signedIn('family');
  await control('family/day', { week_index: 2, day_index: 6 });
});

const control = (path: string, body: JsonRecord = {}) =>
  service.control(`POST /__control/${path}`, { email: 'family', ...body });
const storedCopies = () =>
  [...disk.entries.keys()].filter((key) => key.includes('future-family-week:snapshot'));
const shownDays = (tab: OpenTab) => tab.get().shownRows.map((row) => row.ymd);
const statuses = () => service.requests(TARGET_WEEK).map(({ status }) => status);
const breakfastOf = (tab: OpenTab, ymd: string) => JSON.stringify(mealsOf(tab.row(ymd))[0]?.items);

/** Lets `answer` reply to every request for the next week; gives the seconds since the first of each of them. */
function timeRequests(answer: (proceed: () => Response, count: number) => Response | Promise<Response>) {
  const times: number[] = [];
  service.intercept(TARGET_WEEK, async (proceed) => answer(proceed, times.push(clock.now())), {
    times: ALWAYS,
  });
  return () => times.map((time) => Math.round((time - Math.min(...times)) / SECOND_MS));
}

/** The service has its new day, but does not give the family's current week until `clearFaults`. */
async function passMidnightWithoutFamilyWeek() {
  service.fault('GET /family/nutrition/week-plan', { status: 500, times: ALWAYS });
  service.intercept(
    'GET /v2/plan/snapshot',
    async (proceed, { query }) => (query.scope === 'family' ? Response.json({}, { status: 500 }) : proceed()),
    { times: ALWAYS },
  );
  await pass(DAY_MS);
}

async function letFamilyWeekThrough(tab: OpenTab) {
  service.clearFaults();
  await tab.pull();
}

describe('on the last day of the week', () => {
  test("the family's next week is asked for once and follows the current one, read-only", async () => {
    const tab = await openPlanTab();
    await pass(HOUR_MS);
    await tab.refocus();

    expect(shownDays(tab).slice(6)).toEqual([TODAY, ...NEXT_WEEK]);
    expect(mealsOf(tab.row(TOMORROW))).toHaveLength(4);
    expect(tab.row(TOMORROW)).toMatchObject({
      readonly: true,
      scheduled_next_week: true,
      conservative_strategy_preview: true,
      promoted_display_pending_current: false,
      future_training_unavailable: false,
    });
    expect(service.requests(TARGET_WEEK)).toMatchObject([
      { query: { source_week_key: '2026-03-05', target_week_key: TOMORROW, target_week_index: '3' } },
    ]);
    expect(service.requests('GET /plan')).toEqual([]);
  });

  test('a day earlier it is not asked for', async () => {
    await control('family/day', { week_index: 2, day_index: 5 });
    expect(shownDays(await openPlanTab())).toHaveLength(7);
    expect(statuses()).toEqual([]);
  });

  test('after a restart the stored copy serves, and a pull to refresh has it confirmed once', async () => {
    await openPlanTab();
    restart();
    const tab = await openPlanTab();
    expect(shownDays(tab).slice(7)).toEqual(NEXT_WEEK);
    expect(statuses()).toEqual([200]);

    await tab.pull();
    await tab.refocus();
    expect(statuses()).toEqual([200, 304]);
  });

  test('without a network it is there after a restart, and a pull to refresh does not take it away', async () => {
    await openPlanTab();
    restart();
    service.fault('GET /', { lose: 'request', times: ALWAYS });
    const tab = await openPlanTab();
    await tab.pull();

    expect(shownDays(tab).slice(7)).toEqual(NEXT_WEEK);
  });

  test('an edit of its menu arrives with the next look at the current week', async () => {
    const tab = await openPlanTab();
    const { new_food_id } = await control('family/edit', { week_index: 3 });
    await pass(HOUR_MS);
    await tab.refocus();

    expect(breakfastOf(tab, TOMORROW)).toContain(new_food_id);
    expect(storedCopies()).toHaveLength(1);
  });

  test('days without a training plan say why', async () => {
    const training_transition = { available: false, availability: { reason_code: 'viewer_plan_missing' } };
    service.tamper(TARGET_WEEK, (week) => ({ ...week, training_transition }));

    expect((await openPlanTab()).row(TOMORROW)).toMatchObject({
      future_training_unavailable: true,
      future_training_unavailable_reason: 'viewer_plan_missing',
    });
  });

  test('after a weekly check-in it is asked for until it is adaptive', async () => {
    const tab = await openPlanTab();
    const { query } = service.requests(TARGET_WEEK)[0] ?? {};
    const path = `${TARGET_WEEK}?${new URLSearchParams(query as Record<string, string>)}` as const;
    const conservative = readRecord((await service.call('family', path)).body);
    await control('plan/weekly-checkin');
    const seconds = timeRequests(async (proceed, count) => {
      const { family_dependency_fence } = await proceed().json();
      return count < 3 ? Response.json({ ...conservative, family_dependency_fence }) : proceed();
    });

    await pass(HOUR_MS);
    await tab.refocus();
    expect(tab.row(TOMORROW).conservative_strategy_preview).toBe(true);
    await pass(HOUR_MS);

    expect(seconds()).toEqual([0, 2, 12]);
    expect(tab.row(TOMORROW).conservative_strategy_preview).toBe(false);
  });

  test.each<[string, (week: JsonRecord) => Response, number[]]>([
    [
      'a refusal that may pass',
      () => Response.json({ detail: { retryable: true } }, { status: 409 }),
      [0, 2, 12, 42, 162, 462],
    ],
    [
      'a week that is behind the current one',
      (week) => {
        const fence = { ...readRecord(week.family_dependency_fence), family_plan_revision: 0 };
        return Response.json({ ...week, family_dependency_fence: fence });
      },
      [0, 2, 12, 42, 162, 462],
    ],
    ['a final refusal', () => Response.json({}, { status: 404 }), [0]],
    ["another member's week", (week) => Response.json({ ...week, viewer_user_id: 'usr_family2' }), [0]],
  ])('%s shows nothing; the requests end, and a pull to refresh asks anew', async (_, answer, expected) => {
    const seconds = timeRequests(async (proceed) => answer(await proceed().json()));
    const tab = await openPlanTab();
    await pass(HOUR_MS);
    expect(seconds()).toEqual(expected);
    expect(tab.get()).toMatchObject({ familyStatus: null, planError: '', comingWeek: { rows: [] } });

    await letFamilyWeekThrough(tab);
    expect(shownDays(tab).slice(7)).toEqual(NEXT_WEEK);
  });

  test('an answer that comes after the tab has closed is not kept, and nothing is asked again', async () => {
    const answer = service.hold(TARGET_WEEK);
    const tab = await openPlanTab({ waitMs: SECOND_MS });
    tab.close();
    answer.release();
    await pass(HOUR_MS);

    expect(service.requests(TARGET_WEEK)).toHaveLength(1);
    expect(storedCopies()).toEqual([]);
  });

  test('a failed family check costs nothing of it, and it takes over at midnight all the same', async () => {
    const tab = await openPlanTab();
    service.fault('GET /family/me', { status: 403, times: ALWAYS });
    await tab.refocus();
    expect(tab.get().familyState).toBeNull();
    expect(mealsOf(tab.row(TOMORROW))).toHaveLength(4);
    expect(storedCopies()).toHaveLength(1);

    await pass(DAY_MS);
    expect(shownDays(tab)).toEqual(NEXT_WEEK);
    expect(tab.row(TOMORROW).promoted_display_pending_current).toBe(true);
  });

  test('it outlasts a moment without a personal plan, and so without a today', async () => {
    const tab = await openPlanTab();
    const headers = { 'X-Plan-Snapshot-Schema-Version': '99' };
    service.intercept('GET /v2/plan/snapshot', async () => Response.json({}, { headers }));
    service.fault('GET /plan', { delayMs: SECOND_MS });
    await pass(HOUR_MS);
    await tab.refocus();

    expect(shownDays(tab).slice(7)).toEqual(NEXT_WEEK);
    expect(statuses()).toEqual([200]);
  });

  test('leaving the family takes it off the screen and the disk', async () => {
    const tab = await openPlanTab();
    await service.call('family', 'POST /family/leave');
    await tab.refocus();

    expect(tab.row(TOMORROW)).not.toHaveProperty('future_family_week');
    expect(storedCopies()).toEqual([]);
  });
});

describe('over midnight', () => {
  test('an unchanged menu stays on screen, read-only until the current week confirms it', async () => {
    const tab = await openPlanTab();
    tab.drawn.length = 0;
    await passMidnightWithoutFamilyWeek();

    expect(shownDays(tab)).toEqual(NEXT_WEEK);
    expect(tab.get()).toMatchObject({ familyStatus: null, todayRow: { ymd: TOMORROW, readonly: true } });

    await letFamilyWeekThrough(tab);
    expect(shownDays(tab)).toEqual(NEXT_WEEK);
    expect(tab.row(TOMORROW)).not.toHaveProperty('scheduled_next_week');
    expect(storedCopies()).toEqual([]);
    const mealCounts = tab.drawn.map(({ shownRows }) => mealsOf(shownRows.at(-1) ?? {}).length);
    expect(new Set(mealCounts)).toEqual(new Set([4]));
  });

  test('a menu edited after the preview was read takes its place as soon as it is here', async () => {
    const tab = await openPlanTab();
    const { new_food_id } = await control('family/edit', { week_index: 3 });
    await pass(DAY_MS);

    expect(breakfastOf(tab, TOMORROW)).toContain(new_food_id);
    expect(tab.row(TOMORROW)).not.toHaveProperty('scheduled_next_week');
    expect(storedCopies()).toEqual([]);
  });

  test('another menu that is no newer than the preview does not take its place', async () => {
    service.tamper(TARGET_WEEK, (week) => ({
      ...week,
      family_week_revision: { revision_id: 'other', content_hash: 'ab'.repeat(32) },
    }));
    const tab = await openPlanTab();
    await pass(DAY_MS);

    expect(tab.get()).toMatchObject({ isFamilyWeekCurrent: true, comingWeek: { isPromoted: true } });
  });

  test('an app started on the new day finds the stored week', async () => {
    await openPlanTab();
    restart();
    await passMidnightWithoutFamilyWeek();
    const tab = await openPlanTab();
    expect(shownDays(tab)).toEqual(NEXT_WEEK);
    expect(tab.get().comingWeek.isPromoted).toBe(true);

    await letFamilyWeekThrough(tab);
    expect(tab.get().comingWeek).toMatchObject({ isPromoted: false, currentWeekAcknowledged: true });
  });

  test("a week later the new preview takes over again, not last week's confirmed menu", async () => {
    const tab = await openPlanTab();
    await pass(7 * DAY_MS);
    tab.drawn.length = 0;
    await passMidnightWithoutFamilyWeek();

    expect(shownDays(tab)).toEqual(NEXT_WEEK.map((day) => addDays(day, 7)));
    expect(tab.drawn.filter(({ todayRow }) => !todayRow)).toEqual([]);
    expect(tab.drawn.filter((state) => state.comingWeek.isPromoted && state.isFamilyWeekUsable)).toEqual([]);
  });
});
