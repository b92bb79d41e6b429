import { MINUTE_MS } from '@/lib/clock';
import { readPath, readRecords, type JsonRecord } from '@/lib/read';
import { network } from '@/platform/http.memory';
import {
  mealsOf,
  openPlanTab,
  pass,
  restart,
  SETTLED_MS,
  signedIn,
  TODAY,
  TOMORROW,
  type OpenTab,
} from './planTab.fixture';
import type { PlanTabState } from './planTabState';

const WEEK = 'GET /family/nutrition/week-plan';

function foodOf({ view, shownRows }: PlanTabState): 'none' | 'family' | 'personal' {
  const items = shownRows.flatMap(mealsOf).flatMap(({ items }) => readRecords(items));
  if (view !== 'plan' || items.length === 0) return 'none';
  return items.every((item) => item.family_member_portion_item) ? 'family' : 'personal';
}

const foodDrawn = (tab: OpenTab, from = 0) => [...new Set(tab.drawn.slice(from).map(foodOf))];
const revisionOf = ({ familyWeek }: PlanTabState) =>
  Number(readPath(familyWeek, 'family_dependency_fence.family_plan_revision'));
const hasOffers = ({ familyWeek }: PlanTabState) => Boolean(familyWeek?.remaining_day_plan_shadow);

test('a member of a family sees their portions with their own training, and never a personal meal', async () => {
  const service = await signedIn('family2');
  const tab = await openPlanTab();

  expect(foodDrawn(tab)).toEqual(['none', 'family']);
  expect([...new Set(tab.drawn.map(({ familyStatus }) => familyStatus?.title).filter(Boolean))].at(-1)).toBe(
    'Загружаю семейный рацион…',
  );
  expect(tab.get()).toMatchObject({
    familyStatus: null,
    openDay: { ymd: TODAY, focusMealSlot: 'breakfast' },
  });
  expect(tab.row(TODAY).workout).toBeDefined();

  const drawnBefore = tab.drawn.length;
  await tab.refocus();
  expect(foodDrawn(tab, drawnBefore)).toEqual(['family']);
  expect(
    service.requests('GET /v2/plan/snapshot').filter(({ query }) => query.scope === 'family'),
  ).toHaveLength(1);
});

test('a member whose own week began on another day than the family’s keeps their own training days', async () => {
  const service = await signedIn('family2');
  await service.control('POST /__control/plan/day', { email: 'family2', week_index: 1, day_index: 5 });
  const tab = await openPlanTab();
  // Their own week ends tomorrow, with its day of rest.
  expect(tab.row(TOMORROW)).toMatchObject({ day_index: 3, workout: { kind: 'rest' } });

  await tab.actions.completeDay(tab.row(TODAY), TODAY);

  expect(service.requests('POST /training/complete')).toMatchObject([
    { body: { week_index: 1, day_index: 5, ymd: TODAY } },
  ]);
});

test.each([
  ['is refused', { status: 500, body: 'Internal Server Error' }, 'Не удалось загрузить семейную группу.'],
  ['never arrives', { lose: 'request' }, 'Нет связи с сервером. Проверь подключение к интернету.'],
] as const)(
  'when the first family check %s no meals are shown until a retry succeeds',
  async (_, fault, errorText) => {
    const service = await signedIn('family');
    service.fault('GET /family/me', { ...fault, times: 99 });
    const tab = await openPlanTab();

    expect(tab.get().familyStatus).toMatchObject({
      title: 'Не удалось проверить семейный режим',
      errorText,
      isBusy: false,
    });
    expect(tab.row(TODAY)).toMatchObject({
      family_nutrition_pending_reason: 'family_state_pending',
      family_nutrition_error: errorText,
    });

    service.clearFaults();
    await tab.actions.retryFamily();
    await pass(SETTLED_MS);
    expect(foodDrawn(tab)).toEqual(['none', 'family']);
    expect(tab.get().familyStatus).toBeNull();
  },
);

test('an outage leaves who eats alone their menu', async () => {
  const service = await signedIn();
  const tab = await openPlanTab();
  service.fault('GET /family/me', { status: 502, times: 99 });

  await tab.refocus();

  expect(foodOf(tab.get())).toBe('personal');
});

test('a refused check puts even a known answer in doubt, also on the next visit', async () => {
  const service = await signedIn();
  const tab = await openPlanTab();
  service.fault('GET /family/me', { status: 403, times: 99 });

  await tab.refocus();
  const drawnBefore = tab.drawn.length;
  await tab.refocus();

  expect(foodDrawn(tab, drawnBefore - 1)).toEqual(['none']);
});

test('offline after a restart the family’s stored week is shown, without offers', async () => {
  await signedIn('family');
  await openPlanTab();
  await pass(120_000);
  restart();
  network.online = false;

  const tab = await openPlanTab();

  expect(foodDrawn(tab)).toEqual(['none', 'family']);
  expect([foodOf(tab.get()), hasOffers(tab.get()), tab.get().familyStatus]).toEqual(['family', false, null]);
});

test('a week that came without offers is shown, but is not complete: the next visit asks for them', async () => {
  const service = await signedIn('family');
  service.fault('GET /v2/plan/snapshot', { skip: 1, status: 404, times: 99 });
  service.tamper(WEEK, (week) => ({ ...week, remaining_day_plan_shadow: null }));
  const tab = await openPlanTab();
  expect([foodOf(tab.get()), hasOffers(tab.get())]).toEqual(['family', false]);

  await tab.refocus();

  expect(hasOffers(tab.get())).toBe(true);
});

test('a stored week does not outlast the service’s refusal', async () => {
  const service = await signedIn('family');
  await openPlanTab();
  await pass(120_000);
  restart();
  service.fault('GET /v2/plan/snapshot', { status: 404, times: 99 });
  service.fault(WEEK, { status: 409, code: 'plan_week_not_found', times: 99 });

  const tab = await openPlanTab();

  expect(foodOf(tab.get())).toBe('none');
  expect(tab.get().familyStatus?.errorText).toMatch(/^[А-Я]/);
});

test('a week of other members is not shown, and the retry brings the right one', async () => {
  const service = await signedIn('family');
  service.fault('GET /v2/plan/snapshot', { skip: 1, status: 404, times: 99 });
  service.tamper(WEEK, (week) => ({ ...week, active_member_user_ids: ['usr_family', 'usr_other'] }));
  const tab = await openPlanTab();

  expect(foodDrawn(tab)).toEqual(['none']);
  expect(tab.get().familyStatus).toMatchObject({
    title: 'Семейный рацион временно недоступен',
    errorText: 'Семейный рацион для текущей недели ещё не готов.',
  });

  await tab.actions.retryFamily();
  expect(foodOf(tab.get())).toBe('family');
});

test.each([
  ['an older revision leaves the newer on screen', (shown: number) => shown - 1, false],
  ['no revision is taken as it comes', () => 'unknown', true],
])('an answer with %s', async (_, revisionFor, isTaken) => {
  const service = await signedIn('family');
  const tab = await openPlanTab();
  const family_dependency_fence = { family_plan_revision: revisionFor(revisionOf(tab.get())) };
  service.tamper(WEEK, (week: JsonRecord) => ({ ...week, family_dependency_fence, late: true }));

  await tab.pull();

  expect(service.requests(WEEK)).toHaveLength(1);
  expect(tab.get().familyWeek?.late === true).toBe(isTaken);
});

test('a change made on another screen takes the offers away at once, then a compact and a full load follow', async () => {
  const service = await signedIn('family');
  const tab = await openPlanTab();
  const oldRevision = revisionOf(tab.get());
  expect(hasOffers(tab.get())).toBe(true);

  tab.blur();
  await service.control('POST /__control/family/edit', { email: 'family' });
  await (await import('@/lib/family/familyWeekInvalidation')).invalidateFamilyWeekPlan();
  const [drawnBefore, askedBefore] = [tab.drawn.length, service.requests().length];
  service.fault('GET /v2/plan/snapshot', { delayMs: 1000 });
  await tab.refocus(900);
  expect(hasOffers(tab.get())).toBe(false);

  await pass(SETTLED_MS);
  await tab.refocus();
  const loads = service
    .requests()
    .slice(askedBefore)
    .filter(({ path }) => /snapshot|week-plan/.test(path));
  expect(loads.map(({ path, query }) => [path, query.view])).toEqual([
    ['/v2/plan/snapshot', 'family_viewer_compact'],
    ['/family/nutrition/week-plan', undefined],
  ]);
  expect(revisionOf(tab.get())).toBeGreaterThan(oldRevision);
  expect(hasOffers(tab.get())).toBe(true);
  expect(foodDrawn(tab, drawnBefore)).toEqual(['family']);
});

test('a change older than the week held causes no load', async () => {
  const service = await signedIn('family');
  const tab = await openPlanTab();
  tab.blur();
  await (await import('@/lib/family/familyWeekInvalidation')).invalidateFamilyWeekPlan();
  await tab.pull();
  const askedBefore = service.requests(WEEK).length;

  await tab.refocus();

  expect(service.requests(WEEK)).toHaveLength(askedBefore);
});

test('a load that another has overtaken writes nothing, not even the end of loading', async () => {
  const service = await signedIn('family');
  service.fault('GET /v2/plan/snapshot', { skip: 1, status: 404, times: 99 });
  const [first, second] = [service.hold(WEEK), service.hold(WEEK)];
  const tab = await openPlanTab({ waitMs: 1000 });
  void tab.actions.retryFamily();
  await second.arrived;

  first.release();
  await pass(100);
  expect(tab.get()).toMatchObject({ familyWeek: null, familyWeekLoading: true });

  second.release();
  await pass(100);
  expect([foodOf(tab.get()), tab.get().familyWeekLoading]).toEqual(['family', false]);
});

test('a member left alone in the family gets their own menu back', async () => {
  const service = await signedIn('family');
  const tab = await openPlanTab();
  await service.control('POST /__control/family/members', { email: 'family', members: [] });

  await tab.refocus();

  expect(foodOf(tab.get())).toBe('personal');
  expect(tab.get()).toMatchObject({ familyWeek: null, familyStatus: null });
});

test('who has come back from the group before its answer is shown their own menu after it', async () => {
  const service = await signedIn('family2');
  const tab = await openPlanTab();
  await service.call('family2', 'POST /family/leave');
  await (await import('@/lib/family/knownFamily')).noteFamilyChanged();
  await pass(SETTLED_MS);
  expect(foodOf(tab.get())).toBe('personal');
});

test.each([
  ['left', 'family2', 'POST /family/leave', undefined, 'personal'],
  ['joined', 'solo', 'POST /family/join', { invite_code: 'FAM-7K2M9Q' }, 'none'],
] as const)(
  'who has %s a family on another screen is not shown the old menu, even offline',
  async (_name, who, line, body, food) => {
    const service = await signedIn(who);
    const tab = await openPlanTab();
    tab.blur();
    const { askMyFamily, noteFamilyChanged } = await import('@/lib/family/knownFamily');
    await service.call(who, line, body);
    await noteFamilyChanged();
    await askMyFamily(`usr_${who}`);
    network.online = false;
    const from = tab.drawn.length;

    await tab.refocus();

    expect(foodOf(tab.get())).toBe(food);
    expect(['none', food]).toEqual(expect.arrayContaining(foodDrawn(tab, from)));
  },
);

test('after a fast clock has been put right, the next visit asks for the family’s week', async () => {
  const service = await signedIn('family');
  const rightTime = jest.now();
  jest.setSystemTime(rightTime + 4 * MINUTE_MS);
  const tab = await openPlanTab();
  jest.setSystemTime(rightTime);
  const asked = () =>
    service.requests('GET /v2/plan/snapshot').filter(({ query }) => query.scope === 'family');
  const askedBefore = asked().length;

  await tab.refocus();

  expect(asked().length).toBeGreaterThan(askedBefore);
});
