/*
 * Runs family replacements and removals through an open shopping list, the outbox and an in-memory
 * service. Each test queues a change, lets time go by with `pass`, and reads what the list shows.
 * Going offline or holding back an answer isolates the state between the end of a change and the
 * arrival of a list that contains it. The last tests cover refusals, where the change may only be
 * dropped once the family's list has been read again.
 */
import { MINUTE_MS, SECOND_MS } from '@/lib/clock';
import {
  enqueueFamilyBaseFoodReplacementBatch,
  enqueueFamilyShoppingItemRemovalBatch,
} from '@/lib/family/familyMutations';
import { keysOf } from '@/lib/shopping/shoppingRows.fixture';
import { network } from '@/platform/http.memory';
import { editableSources, removalOf, replacementOf } from '../../../testing/sync/listRows';
import { purchaseCounts } from '../screen/listLines';
import { answerAlert, openShopping, type OpenShopping, pass, visitShopping } from '../shopping.fixture';

const REPLACE = 'POST /family/nutrition/replace-base-food/batch';
const FAMILY_LIST = 'GET /family/nutrition/shopping-list/week';
const OATS = 'oats_dry';

/**
 * Queues the replacement as the screen does: `holdOperation` shows it at once, before the outbox
 * is read again.
 */
async function replaceOats({ list, row }: OpenShopping) {
  const replacement = replacementOf(list.get().list!, row(OATS), 'buckwheat_dry');
  list.holdOperation(await enqueueFamilyBaseFoodReplacementBatch(replacement));
}

test('a replacement holds back ticks until a stored list contains it, and removals only until its receipt', async () => {
  const shopping = await openShopping('family');
  const { service, list, rows, togglePurchase } = shopping;
  await replaceOats(shopping);
  expect(list.get()).toMatchObject({ isAwaitingAmounts: true, isRemovalBlocked: true });

  // Not awaited, so that the alert it raises can be read and answered by the next statement.
  void togglePurchase(rows()[1]!);
  expect(await answerAlert()).toEqual([
    'Список обновляется',
    'Отметка покупки будет доступна после обновления количества.',
  ]);
  expect(list.get()).toMatchObject({ isAwaitingAmounts: true, isRemovalBlocked: false });

  // The forced reload does not settle for a kept list, so the answer can contain the replacement
  // and release the ticks.
  await list.forceReload();
  await pass();
  expect(list.get()).toMatchObject({ isAwaitingAmounts: false, operations: [] });
  // No request may carry a reconciliation week: an accepted replacement gets by with the ordinary
  // list.
  expect(service.requests(FAMILY_LIST).filter(({ query }) => query.reconciliation_week_key)).toEqual([]);
});

test('a bought product is at home, and not what has replaced it', async () => {
  const shopping = await openShopping('family');
  const { list, row, togglePurchase } = shopping;
  await togglePurchase(row(OATS));
  await pass(SECOND_MS);
  const purchased = () => purchaseCounts(list.get().list).purchased;
  expect(purchased()).toBe(1);

  // Offline, the replacement stays queued, so the row below is the served list with the change
  // laid over it.
  network.online = false;
  await replaceOats(shopping);
  // The row is still found by its old key although its food has changed, and the tick given to the
  // oats must not pass to the buckwheat.
  expect(row(OATS)).toMatchObject({ food_id: 'buckwheat_dry', is_purchased: false });
  expect(purchased()).toBe(0);
});

test("nor is it bought in the member's own list, which keeps the change after its end", async () => {
  const shopping = await openShopping('family');
  const { list, row, togglePurchase } = shopping;
  list.switchMode('mine');
  await pass();
  // Ticked in the member's own list, before the replacement is made from the family's.
  await togglePurchase(row(OATS));
  list.switchMode('family');
  await pass(SECOND_MS);
  await replaceOats(shopping);
  await pass(SECOND_MS);

  // With no network, the member's list cannot be fetched anew with the replacement already in it.
  network.online = false;
  list.switchMode('mine');
  await pass();
  // The queue is empty, so the buckwheat in the next check does not come from a pending operation.
  expect(list.get().operations).toEqual([]);
  expect(row(OATS)).toMatchObject({ food_id: 'buckwheat_dry', is_purchased: false });
});

test('a replacement that ended after the list was closed is there the next time offline', async () => {
  const shopping = await openShopping('family');
  await replaceOats(shopping);
  // Closed before the change has ended: this list is no longer there to take in its result.
  shopping.close();
  await pass(MINUTE_MS);

  network.online = false;
  const { rows } = await visitShopping();
  // Guards the next check, which an empty list would pass too.
  expect(rows().length).toBeGreaterThan(0);
  expect(keysOf(rows())).not.toContain(OATS);
});

test("a row removed from the member's own list does not come back between the change's end and the next list", async () => {
  const { service, list, rows } = await openShopping('family');
  list.switchMode('mine');
  await pass();
  const row = rows().find((one) => editableSources(one).length > 0)!;
  const gramsShown = () => rows().find(({ item_key }) => item_key === row.item_key)?.total_grams;
  // Holds the answer back to stretch the gap in which the removal has ended but the served list
  // still has the old amount.
  const reload = service.hold('GET /family/nutrition/my-shopping-list/week');
  list.holdOperation(await enqueueFamilyShoppingItemRemovalBatch(removalOf(list.get().list!, 'mine', row)));
  // Collects the amount at each notification, because a brief return of the old one would be
  // missed by a look at the end. A row that is gone adds undefined, which is allowed.
  const drawn = new Set([gramsShown()]);
  list.subscribe(() => drawn.add(gramsShown()));

  await pass(2 * SECOND_MS);
  expect(list.get().operations).toEqual([]);
  // The request has arrived and is unanswered: this is the gap itself.
  await reload.arrived;
  reload.release();
  await pass();
  expect(drawn).not.toContain(row.total_grams);
  expect(rows().filter((one) => one.family_removal_pending)).toEqual([]);
});

// The first wording belongs to an operation with the status 'conflict', the second to other
// refusals. Both appear only after reconciliation has succeeded; otherwise the list says that the
// operation is kept.
test.each([
  [409, 'Семейный рацион уже изменился. Замена отменено, список обновлён.'],
  [422, 'Сервер не принял семейную замену. Локальное изменение отменено.'],
])('a replacement refused with %i is taken back, and the member is told', async (status, loadError) => {
  const shopping = await openShopping('family');
  shopping.service.fault(REPLACE, { status, code: 'refused' });
  await replaceOats(shopping);
  await pass(SECOND_MS);
  expect(shopping.list.get()).toMatchObject({ loadError, operations: [], isAwaitingAmounts: false });
  expect(shopping.row(OATS).food_id).toBe(OATS);
});

test.each([
  ['retryProblems', 'Замена не переотправлена и сохранена безопасно.'],
  ['cancelProblems', 'Операция пока не удалена.'],
] as const)("a refused replacement stays until the family's own list is back: %s", async (action, text) => {
  const shopping = await openShopping('family');
  const { service, list } = shopping;
  service.fault(REPLACE, { status: 409, code: 'refused' });
  // The two faults last through the first action and are used up by the second, so the same call
  // first leaves the problem in place and then clears it.
  service.fault(FAMILY_LIST, { status: 403, times: 2 });
  await replaceOats(shopping);
  await pass(SECOND_MS);
  expect(list.get().loadError).toContain('Операция сохранена для безопасного разбора.');

  await list[action]();
  expect(list.get().loadError).toContain(text);
  expect(list.get().notice).toEqual({ kind: 'problem', hasFamilyProblem: true });

  await list[action]();
  await pass(SECOND_MS);
  expect(list.get()).toMatchObject({ loadError: '', notice: null });
  // Neither action sends the refused replacement again, not even the retry.
  expect(service.requests(REPLACE)).toHaveLength(1);
});
