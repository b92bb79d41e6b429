/*
 * Follows the loading of the list through whole visits to the screen, with the service's answers
 * held back, refused or missing and the clock moved on by `pass`. `openShopping` ends with a list
 * loaded and kept on the disk, so a later `visitShopping` can start from that copy. The request
 * counts include this first load, which is why they often begin at one.
 */
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { boughtKeysOf } from '@/lib/shopping/shoppingRows.fixture';
import { network } from '@/platform/http.memory';
import { openShopping, pass, startShopping, visitShopping } from '../shopping.fixture';

const PERSONAL_LIST = 'GET /nutrition/shopping-list/week';
const FAMILY_LIST = 'GET /family/nutrition/shopping-list/week';
const OWN_LIST = 'GET /family/nutrition/my-shopping-list/week';
const IN_FAMILY = { family_active: '1', family_id: 'fam_1' };
const OATS = 'oats_dry';

test('asks for the current week, with what the address says and else what the profile does', async () => {
  const { service, list } = await openShopping('solo', {
    week_index: '3',
    goal: ['Похудение'],
    family_active: '0',
  });

  // The address names week 3, yet week 0 with `auto_week` is requested: the route's week lives on
  // only in the context. The goal is the address's, put into the service's word, and the weight
  // comes from the profile.
  expect(service.requests(PERSONAL_LIST).map(({ query }) => query)).toMatchObject([
    { user_id: 'usr_solo', week_index: '0', auto_week: '1', planner: 'v2', goal: 'cut', weight_kg: '82' },
  ]);
  expect(list.get()).toMatchObject({ isLoading: false, loadError: '', context: { routeWeekIndex: 3 } });
});

// Each row gives the member, the address and the mode expected. The third and fourth show that the
// family known on the phone outweighs an address that asks for "mine" or denies the family.
test.each([
  ['solo', {}, 'mine'],
  ['family', {}, 'family'],
  ['family', { ...IN_FAMILY, shopping_mode: 'mine' }, 'family'],
  ['family', { family_active: '0' }, 'family'],
  ['family2', {}, 'mine'],
])(
  '%s opens the kept list days later and can tick it while nothing answers: %j',
  async (who, route, mode) => {
    const { close, rows } = await openShopping(who);
    const kept = rows();
    close();
    await pass(3 * DAY_MS);
    // A promise that never settles gives neither an answer nor an error, so the rows can come only
    // from the disk.
    network.server = () => new Promise(() => {});

    const visit = await visitShopping(route);
    expect(visit.list.get()).toMatchObject({ mode, isLoading: false });
    expect(visit.rows()).toEqual(kept);
    await visit.togglePurchase(visit.row(OATS));
    expect(boughtKeysOf(visit.list.get().list)).toEqual([OATS]);
    await pass(MINUTE_MS);
  },
);

test("a new week doesn't open with the list of the week before", async () => {
  const { service, close } = await openShopping();
  close();
  // Seven days later the week's start lies at least seven days back, on whichever weekday the list
  // was first opened, and `isOfPastWeek` holds.
  await pass(7 * DAY_MS);
  const answer = service.hold(PERSONAL_LIST);

  const { list, close: leave } = await visitShopping();
  expect(list.get()).toMatchObject({ list: null, isLoading: true });
  answer.release();
  await pass();
  expect(list.get()).toMatchObject({ list: { ok: true }, isLoading: false });

  // Nor does a screen that was left open go on with it.
  leave();
  await pass(7 * DAY_MS);
  network.online = false;
  // The same list is opened again, with last week's rows still in its store. Being offline, it
  // gets no answer to replace them, so `start` itself must have cleared them.
  const leaveAgain = list.open();
  await pass();
  expect(list.get().list).toBeNull();
  leaveAgain();
});

test("a member who is not the head is taken to their own list, and the family's late answer is dropped", async () => {
  const service = await startShopping('family2');
  // Both are held so that the family state arrives while the family's list is still on its way,
  // and the switch to "mine" has a load to overtake.
  const [family, familyList] = [service.hold('GET /family/me'), service.hold(FAMILY_LIST)];
  const { list } = await visitShopping({ ...IN_FAMILY, shopping_mode: 'family' });
  family.release();
  await pass();
  const own = list.get().list;

  familyList.release();
  await pass();
  expect(service.requests(FAMILY_LIST)).toHaveLength(1);
  expect(service.requests(OWN_LIST)).toHaveLength(1);
  expect(list.get()).toMatchObject({ mode: 'mine', list: { user_id: 'usr_family2' } });
  // Compares identity, not content: the late answer has not even led to an equal list being built
  // anew.
  expect(list.get().list).toBe(own);
});

test("the head's choice of list outlasts a slow family state, and ends with the family", async () => {
  const { service, close } = await openShopping('family');
  close();
  // Held so that the member's choice falls between the entry and the family's answer, which would
  // otherwise bring its own preferred mode.
  const family = service.hold('GET /family/me');
  const { list } = await visitShopping();
  list.switchMode('mine');
  // The other list has another store query, so `learn` empties the screen at once rather than show
  // the family's rows as the member's own.
  expect(list.get()).toMatchObject({ list: null, isLoading: true });
  family.release();
  await pass();
  expect(list.get()).toMatchObject({ mode: 'mine', context: { isHead: true, isStockEditable: false } });

  await service.control('POST /__control/family/members', { email: 'family', members: [] });
  // Unlike an ordinary family answer, `reloadFamily` forgets the chosen mode.
  await list.reloadFamily();
  await pass();
  expect(service.requests(PERSONAL_LIST)).toHaveLength(1);
  expect(list.get().context).toMatchObject({ hasActiveFamily: false, isStockEditable: true });
});

test('a group that ended on another phone gives way to the personal list at the second try', async () => {
  const { service, list } = await openShopping('family');
  await service.control('POST /__control/family/members', { email: 'family', members: [] });
  await list.reload();
  // This failure is needed for the next step: with a `loadError` set, `askWhatIsMissing` asks for
  // the family again, and learning that it has ended starts a load of the personal list.
  expect(list.get()).toMatchObject({ loadError: 'Семейный рацион недоступен.' });
  void list.reload();
  await pass();
  expect(list.get()).toMatchObject({
    loadError: '',
    context: { hasActiveFamily: false },
    list: { ok: true },
  });
});

describe("while the service has not prepared the family's list", () => {
  const NOT_READY = { status: 409, code: 'family_snapshot_not_ready' };

  test('the kept one stays, and is asked for again after 1, 3 and 8 seconds', async () => {
    const { service, list } = await openShopping('family');
    service.fault(FAMILY_LIST, { ...NOT_READY, times: 9 });
    await list.reload();
    const counts = [];
    // Each pair of waits stops a millisecond short of a delay and then completes it: 999 + 1, 2999
    // + 1, 7999 + 1. The hour at the end shows that no fourth try follows.
    for (const waitMs of [999, 1, 2999, 1, 7999, 1, HOUR_MS]) {
      await pass(waitMs);
      // Two requests are not retries: the one on opening and the reload that was refused first.
      counts.push(service.requests(FAMILY_LIST).length - 2);
    }
    expect(counts).toEqual([0, 1, 1, 2, 2, 3, 3]);
    expect(list.get()).toMatchObject({ list: { ok: true }, loadError: '' });
  });

  test.each([
    ['the kept one is a day old', NOT_READY, 25 * HOUR_MS, 'reload'],
    ['the member pulls', NOT_READY, 0, 'forceReload'],
    ['it prepares none', { status: 503, code: 'family_snapshot_contract_not_enabled' }, 0, 'reload'],
  ] as const)('the whole one is asked for when %s', async (_, refusal, ageMs, action) => {
    const { service, list } = await openShopping('family');
    await pass(ageMs);
    // Refuses only requests for the prepared snapshot. The whole list goes through, so success
    // depends on the second kind of request being made.
    service.intercept(
      FAMILY_LIST,
      async (proceed, { query }) =>
        query.snapshot_only ? Response.json({ detail: refusal }, refusal) : proceed(),
      { times: 9 },
    );
    void list[action]();
    // Shorter than the first retry delay of one second, so the whole list must have been asked for
    // within the same load.
    await pass(900);
    expect(service.requests(FAMILY_LIST).at(-1)?.query).not.toHaveProperty('snapshot_only');
    expect(list.get()).toMatchObject({ loadError: '', isRefreshing: false });
  });
});

test('an answer that a tick has overtaken is dropped, and asked for again', async () => {
  const { service, list, row, togglePurchase } = await openShopping();
  const answer = service.hold(PERSONAL_LIST);
  const reload = list.reload();
  // Lets the request go out before the tick. A tick made earlier would already be in the edit
  // count that the load compares with.
  await pass();
  await togglePurchase(row(OATS));
  await pass();
  answer.release();

  expect(await reload).toBeNull();
  expect(row(OATS).is_purchased).toBe(true);
  await pass(MINUTE_MS);
  // The opening, the overtaken load, and the one that follows two seconds after its answer was
  // dropped.
  expect(service.requests(PERSONAL_LIST)).toHaveLength(3);
});

// A message from the service is shown as it is. A bare code, or a body that is no list, falls back
// to the general text.
test.each([
  [{ status: 403, code: 'family_forbidden' }, 'Не удалось загрузить закупку.'],
  [{ status: 403, body: { detail: { message: 'Группа закрыта.' } } }, 'Группа закрыта.'],
  [{ body: { raw: '<html>' } }, 'Не удалось загрузить закупку.'],
])('a failed load keeps the list and says so in Russian: %j', async (fault, loadError) => {
  const { service, list } = await openShopping('family2');
  const shown = list.get().list;
  service.fault(OWN_LIST, fault);
  void list.forceReload();
  await pass(SECOND_MS);
  expect(list.get()).toMatchObject({ list: shown, loadError, isRefreshing: false });
});

test('without a weight there is no personal list', async () => {
  const { service, list } = await openShopping('nobody@velmolab.example');
  expect(list.get()).toMatchObject({
    isLoading: false,
    loadError: 'Не указан вес профиля. Обнови план и открой закупку ещё раз.',
  });
  // The missing weight is noticed before anything is sent, so the service never sees a request
  // without one.
  expect(service.requests(PERSONAL_LIST)).toEqual([]);
});
