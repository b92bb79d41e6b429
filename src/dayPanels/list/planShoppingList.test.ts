/*
 * Runs the shopping list against an in-memory service, with the real outbox handlers registered.
 * Each test opens a signed-in plan tab with the weekly products unfolded, then controls the order
 * of events by going offline, holding requests back or making them fail. Time moves only through
 * pass, so a test has to let enough of it go by before it looks at the state or at what was sent.
 */
import { MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { readRecord, readRecords } from '@/lib/read';
import { openPlanTab, pass, signedIn } from '@/plan/state/planTab.fixture';
import { network } from '@/platform/http.memory';

const LIST = 'GET /nutrition/shopping-list/week';
const MARK = 'PUT /nutrition/shopping-list/week/item';
const MARK_ALL = 'PUT /nutrition/shopping-list/week/items';
const OATS = 'oats_dry';

/**
 * Modules are imported after sign-in. Unfolding the products starts the first load, and the second
 * that passes lets it finish, so a test begins with a list in place.
 */
async function openList(who = 'solo') {
  const service = await signedIn(who);
  (await import('@/lib/mutationOutbox/handlers/defaultHandlers')).registerDefaultMutationOutboxHandlers();
  const { connectPlanTab } = await import('../connectPlanTab');
  const { createPlanShoppingList } = await import('./createPlanShoppingList');
  const { alerts } = await import('@/platform/alerts');
  const tab = await openPlanTab();
  const panelsTab = connectPlanTab(tab);
  const shopping = createPlanShoppingList(panelsTab);
  shopping.setWeeklyProductsOpen(true);
  await pass(SECOND_MS);
  const rows = () => readRecords(shopping.get().list?.items);
  const oats = () => rows().find(({ item_key }) => item_key === OATS) ?? {};
  // What the service was told of the oats one by one, in order; "mark all" goes to another path
  // and isn't counted.
  const sentMarks = () =>
    service.requests(MARK).flatMap(({ body }) => {
      const { item_key, is_purchased } = readRecord(body);
      return item_key === OATS ? [is_purchased] : [];
    });
  // Reads the oats at the moment of the press, so each call flips what is shown then. Time passes
  // alongside, as the press may be waiting for it.
  const flipOats = () => Promise.all([shopping.togglePlanShoppingItemPurchased(oats()), pass()]);
  return { service, panelsTab, shopping, alerts, rows, oats, flipOats, sentMarks };
}

// The first mark is sent; the second is made offline and stays in the outbox.
test('after "mark all", a mark that waited offline no longer undoes it', async () => {
  const { shopping, rows, oats, flipOats, sentMarks } = await openList();
  await flipOats();
  await pass(SECOND_MS);
  network.online = false;
  await flipOats();
  expect(oats().is_purchased).toBe(false);

  network.online = true;
  void shopping.setPlanShoppingItemsPurchased(true);
  // Long enough for a mark left in the outbox to be tried again, which would show up in sentMarks.
  await pass(60 * MINUTE_MS);
  void shopping.loadPlanShoppingList();
  await pass(SECOND_MS);

  expect(rows().filter(({ is_purchased }) => !is_purchased)).toEqual([]);
  expect(shopping.get()).toMatchObject({
    isSavingAll: false,
    list: { purchased_summary: { all_purchased: true } },
  });
  // The offline false is absent: it was withdrawn before "mark all" went out.
  expect(sentMarks()).toEqual([true]);
});

// Here the single mark has already left for the service and can't be withdrawn, so the bulk
// request must not overtake it.
test('"mark all" waits for a mark that is being sent', async () => {
  const { service, shopping, flipOats, oats } = await openList();
  const sending = service.hold(MARK, 'request');
  await flipOats();
  void shopping.setPlanShoppingItemsPurchased(false);
  await pass();
  expect(service.requests(MARK_ALL)).toEqual([]);

  sending.release();
  await pass(SECOND_MS);
  expect(service.requests(MARK_ALL)).toHaveLength(1);
  expect(oats().is_purchased).toBe(false);
});

// The offline mark is withdrawn for "mark all" and queued again after the refusal. In the end only
// the oats are bought, and their own mark has reached the service.
test('a refused "mark all" is told, and leaves the marks made before it', async () => {
  const { service, shopping, alerts, rows, flipOats, sentMarks } = await openList();
  network.online = false;
  await flipOats();
  network.online = true;
  service.fault(MARK_ALL, { status: 500, body: '' });
  void shopping.setPlanShoppingItemsPurchased(true);
  await pass(MINUTE_MS);

  expect(alerts.current()?.message).toBe('shopping items state 500');
  expect(rows().flatMap(({ item_key, is_purchased }) => (is_purchased ? item_key : []))).toEqual([OATS]);
  expect(sentMarks()).toEqual([true]);
});

// The first answer is held until after the mark. Since a load is under way, the mark starts a
// second one, and the first answer must then change nothing.
test('of two loads the later counts, and a list that was asked for before a mark does not undo it', async () => {
  const { service, shopping, oats, flipOats } = await openList();
  const early = service.hold(LIST);
  void shopping.loadPlanShoppingList();
  await pass();
  await flipOats();
  await pass(SECOND_MS);
  early.release();
  await pass(SECOND_MS);
  expect(oats().is_purchased).toBe(true);
  expect(shopping.get().isLoading).toBe(false);
});

// In the 'mine' view the list comes from the family service, yet the mark takes the personal path.
// In the 'family' view it goes to the family path with the family's id.
test('a family member sees and marks their own products, or all of the family at once', async () => {
  const { service, shopping, flipOats, oats } = await openList('family');
  expect(service.requests('GET /family/nutrition/my-shopping-list/week')).toHaveLength(1);
  await flipOats();
  expect(service.requests(MARK)).toHaveLength(1);

  shopping.setViewMode('family');
  await pass(SECOND_MS);
  const write = service.hold('PUT /family', 'request');
  const wasPurchased = oats().is_purchased;
  // The press can't finish while its request is held, so the race lets the test go on and see the
  // local mark before the answer.
  await Promise.race([flipOats(), pass()]);
  expect(oats().is_purchased).toBe(!wasPurchased);
  write.release();
  await pass(SECOND_MS);
  expect(service.requests('PUT /family')).toMatchObject([
    { body: { expected_family_id: 'fam_1', item_key: OATS, week_key: '2026-03-09' } },
  ]);
  expect(shopping.get().savingItemKey).toBeNull();
});

// The refusal comes through the outbox after the press has ended. It leads to a new load, whose
// projection puts the problem flag on the product.
test('a mark that the service refuses is taken back, and flagged on its product', async () => {
  const { service, oats, flipOats, shopping, panelsTab } = await openList();
  service.fault(MARK, { status: 422, body: '' });
  await flipOats();
  await pass(MINUTE_MS);
  expect(oats()).toMatchObject({ is_purchased: false, mutation_outbox: { pending: false, problem: true } });

  // Opening a meal folds the products. A second mark then clears the flag locally, and the count
  // shows that no list is fetched for it.
  const asked = service.requests(LIST).length;
  panelsTab.openMeal('2026-03-12', null, null);
  void shopping.togglePlanShoppingItemPurchased(oats());
  await pass(MINUTE_MS);
  expect(shopping.get().isWeeklyProductsOpen).toBe(false);
  expect(oats()).toMatchObject({ is_purchased: true, mutation_outbox: undefined });
  expect(service.requests(LIST)).toHaveLength(asked);
});

// The failed load leaves no list and so no week key, which is why the press ends in an alert
// before anything is sent.
test('a refused load is told in the list, and what has no list sends nothing', async () => {
  const { service, shopping, alerts } = await openList();
  service.fault(LIST, { status: 400, body: '' });
  void shopping.loadPlanShoppingList();
  await pass(SECOND_MS);
  expect(shopping.get()).toMatchObject({
    list: null,
    errorText: 'shopping list week 400',
    isLoading: false,
  });

  await shopping.togglePlanShoppingItemPurchased({ item_key: OATS });
  expect(alerts.current()?.message).toMatch(/^Не удалось определить продукт недели/);
  expect(service.attempts('PUT /')).toEqual([]);
});

// The change of profile sets off a load, as the products are unfolded, but without a weight no
// request can be built.
test('a member without a weight has no list, and none is asked for', async () => {
  const { service, panelsTab, shopping } = await openList();
  const asked = service.attempts(LIST).length;
  panelsTab.set({ profile: null });
  await pass(SECOND_MS);
  expect(shopping.get()).toMatchObject({ list: null, isLoading: false });
  expect(service.attempts(LIST)).toHaveLength(asked);
});
