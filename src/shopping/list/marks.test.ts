/*
 * Follows a tick from the tap to the service and back: what the row shows while the change is
 * queued, sent, confirmed, refused or lost, and what is left of it on the disk. The tests hold
 * either the request or the answer of a write to stop it between two of these states. Most of them
 * watch one row, and `watchOats` records its changes so that a blink can't pass unseen between two
 * checks.
 */
import { MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { boughtKeysOf } from '@/lib/shopping/shoppingRows.fixture';
import type { ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { clearAllShoppingListSnapshots } from '@/lib/shoppingListStore/shoppingListStore';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { answerAlert, openShopping, type OpenShopping, pass, visitShopping } from '../shopping.fixture';
import { noticeText } from './noticeText';

const MARK = 'PUT /nutrition/shopping-list/week/item';
const LIST = 'GET /nutrition/shopping-list/week';
const OATS = 'oats_dry';

/** Every state that the row is drawn in from now on, without repeats. */
function watchOats({ list, row }: Pick<OpenShopping, 'list' | 'row'>) {
  const drawn: unknown[] = [];
  list.subscribe(() => {
    // With no list there is no row to read, so the last state is repeated and an empty screen
    // doesn't count as a change.
    const isPurchased = list.get().list ? row(OATS).is_purchased : drawn.at(-1);
    if (drawn.at(-1) !== isPurchased) drawn.push(isPurchased);
  });
  return drawn;
}

function failOutboxReads() {
  disk.before = ({ kind, keys }) => {
    // Only reads of the outbox fail. The kept lists stay readable, so a visit can still show rows.
    if (kind === 'get' && keys.join().includes('outbox')) throw new Error('disk I/O error');
  };
}

test.each([
  ['solo', MARK, 'personal_shopping_item', { user_id: 'usr_solo' }],
  ['family2', MARK, 'personal_shopping_item', { user_id: 'usr_family2' }],
  ['family', 'PUT /family', 'family_shopping_item', { expected_family_id: 'fam_1' }],
] as const)(
  'a tick of %s shows at once, never blinks, and needs no reload',
  async (who, line, prefix, owner) => {
    const shopping = await openShopping(who);
    const { service, list, row } = shopping;
    // Taken before the tick: the number of reads is compared again at the end, to show that
    // nothing was reloaded.
    const [drawn, reads, planned_grams] = [
      watchOats(shopping),
      service.requests('GET /').length,
      row(OATS).total_grams,
    ];

    // Not awaited, so the next check sees the state that the tap itself has set, before any write
    // can have finished.
    void shopping.togglePurchase(row(OATS));
    expect(list.get()).toMatchObject({
      savingItemKey: OATS,
      list: { purchased_summary: { purchased_count: 1 } },
    });
    const request_id = `${prefix}:2026-03-09:${OATS}:1:${Date.now()}`;
    await pass(MINUTE_MS);

    // A single entry: had the mark gone missing between the layers even once, the record would
    // read true, false, true.
    expect(drawn).toEqual([true]);
    expect(list.get()).toMatchObject({ savingItemKey: null, notice: null });
    expect(service.requests(line)).toMatchObject([
      { body: { ...owner, week_index: 2, planned_grams, request_id } },
    ]);
    expect(service.requests('GET /')).toHaveLength(reads);
  },
);

test('taking a tick back asks first, and the notice counts the row once', async () => {
  const { service, list, row, togglePurchase } = await openShopping();
  // The first tick stays without an answer, so its taking back is queued while it is still
  // unfinished.
  const first = service.hold(MARK);
  await togglePurchase(row(OATS));

  void togglePurchase(row(OATS));
  expect(await answerAlert()).toEqual([
    'Убрать из доступного запаса?',
    expect.stringContaining(`«${row(OATS).name}»`),
  ]);
  // The question was only read here, not answered, and until it is the row must stay ticked.
  expect(row(OATS).is_purchased).toBe(true);

  void togglePurchase(row(OATS));
  await answerAlert('Убрать');
  expect(row(OATS).is_purchased).toBe(false);
  // Two changes have been made but one row is concerned, and `noticeOf` counts distinct rows.
  expect(noticeText(list.get().notice!).text).toBe('Отправляю изменение · 1');

  const drawn = watchOats({ list, row });
  first.lose();
  await pass();
  // A lost answer leaves the operation pending with an error noted, which turns "sending" into
  // "noAnswer".
  expect(noticeText(list.get().notice!).text).toBe('Нет ответа от сервера · повторю автоматически · 1');
  await pass(MINUTE_MS);
  // Repeating the first tick must not bring its mark back on screen, as the member's latest word
  // is the taking back.
  expect(drawn).toEqual([false]);
  expect(service.requests(MARK).at(-1)?.body).toMatchObject({ is_purchased: false });
});

test.each([
  ['solo', MARK],
  ['family', 'PUT /family'],
] as const)(
  "the stock follows a tick of %s and its taking back, as the service's will",
  async (who, line) => {
    const { service, list, row, togglePurchase } = await openShopping(who);
    const stockOf = (item: ShoppingItem) => [item.inventory_available_grams, item.inventory_purchased_grams];
    const planned = row(OATS).total_grams;

    // Pairs of available and purchased grams, first after the tick, then after its taking back.
    // The second empties what is available but leaves the purchased amount as it was.
    for (const expected of [
      [planned, planned],
      [0, planned],
    ]) {
      // The request is held before the service acts on it, so the `queued` figures are worked out
      // on the phone alone.
      const write = service.hold(line, 'request');
      void togglePurchase(row(OATS));
      // Only the taking back puts a question. For the tick it is enough to let the queue move.
      await (expected[0] === 0 ? answerAlert('Убрать') : pass());
      const queued = stockOf(row(OATS));
      write.release();
      await pass();
      const confirmed = stockOf(row(OATS));
      // Offline, a second visit has nothing but the disk to read, which shows what was stored
      // after the confirmation.
      network.online = false;
      const offline = await visitShopping();
      const kept = stockOf(offline.row(OATS));
      offline.close();
      network.online = true;
      await list.reload();
      const served = stockOf(row(OATS));
      // The same figures have to come from all four places, or the stock would jump as the change
      // passes from the outbox to the confirmed list, the disk and a fresh answer.
      expect({ queued, confirmed, kept, served }).toEqual({
        queued: expected,
        confirmed: expected,
        kept: expected,
        served: expected,
      });
    }
  },
);

test('a row without an amount is restocked, not ticked', async () => {
  const { list, stock, row, togglePurchase } = await openShopping();
  const openSheet = jest.spyOn(stock, 'openInventorySheet');
  // The amount is set to 0 on a copy, while the row in the list keeps its own. What counts is the
  // item handed over.
  const item = { ...row(OATS), total_grams: 0 };
  await togglePurchase(item);
  expect(openSheet).toHaveBeenCalledWith('restock', item);
  expect(list.get().operations).toEqual([]);
});

test("only the head ticks the family's list", async () => {
  const { list, row, togglePurchase } = await openShopping('family2');
  list.switchMode('family');
  await pass();
  void togglePurchase(row(OATS));
  expect(await answerAlert()).toEqual(['Закупка', 'Семейную закупку может отмечать только глава группы.']);
  expect(row(OATS).is_purchased).toBe(false);
});

test('an answer given after the list has changed takes nothing back', async () => {
  const { list, row, togglePurchase, service } = await openShopping('family');
  await togglePurchase(row(OATS));
  void togglePurchase(row(OATS));
  // The question is still open when the list under it changes, so the answer would concern a row
  // no longer shown.
  list.switchMode('mine');
  await answerAlert('Убрать');
  // The one request is the first tick. The confirmed removal has sent nothing.
  expect(service.requests('PUT /')).toHaveLength(1);
});

test('a tick that went out after the list was closed is there the next time offline', async () => {
  const { service, close, row, togglePurchase } = await openShopping();
  const answer = service.hold(MARK);
  await togglePurchase(row(OATS));
  close();
  answer.release();
  await pass();

  network.online = false;
  const { list } = await visitShopping();
  // With the outbox empty, the mark below can come only from the kept list, which must have been
  // updated after the screen closed.
  expect(list.get().operations).toEqual([]);
  expect(boughtKeysOf(list.get().list)).toEqual([OATS]);
});

test('a tick confirmed while the first list is on its way is not missing from it', async () => {
  const { service, close, row, togglePurchase } = await openShopping();
  // Held on its way out, so that the service doesn't know of the tick yet when the list is read.
  const write = service.hold(MARK, 'request');
  await togglePurchase(row(OATS));
  close();

  const answer = service.hold(LIST);
  // Without a kept copy this visit has nothing to show until the service answers, so the mark has
  // no list to be laid on when it is confirmed.
  await clearAllShoppingListSnapshots();
  const { list } = await visitShopping();
  // The order matters: the tick is confirmed first, then the older list arrives without it. By
  // then the operation has left the outbox, and only the late marks still hold it.
  write.release();
  await pass();
  answer.release();
  await pass();
  expect(boughtKeysOf(list.get().list)).toEqual([OATS]);
});

test('an outbox that cannot be read is not taken for an empty one', async () => {
  const { service, close, row, togglePurchase } = await openShopping();
  // Keeps the operation in the outbox throughout, so there is something that a failed read could
  // wrongly leave out.
  const write = service.hold(MARK, 'request');
  await togglePurchase(row(OATS));
  await pass();
  close();

  failOutboxReads();
  const visit = await visitShopping();
  expect(visit.list.get().loadError).toContain('Отметки могут быть неточными');
  disk.before = () => {};
  // The outbox is read again without the member's doing, and the warning goes away with the mark
  // in place.
  await pass(2 * SECOND_MS);
  expect(visit.list.get().loadError).toBe('');
  expect(visit.row(OATS).is_purchased).toBe(true);

  const drawn = watchOats(visit);
  failOutboxReads();
  // This time the read fails with the operation already known. It must stay laid over the list, or
  // the record would show a blink.
  await visit.list.reload();
  disk.before = () => {};
  write.release();
  await pass(MINUTE_MS);
  expect(drawn).toEqual([true]);
});

test('an answer that does not repeat the tick is not believed: the list is loaded again', async () => {
  const { service, row, togglePurchase } = await openShopping();
  // The answer says ok but reports the row as not purchased, the opposite of what was sent.
  service.fault(MARK, {
    body: { ok: true, user_id: 'usr_solo', week_key: '2026-03-09', item_key: OATS, is_purchased: false },
  });
  await togglePurchase(row(OATS));
  await pass(149);
  expect(row(OATS).is_purchased).toBe(false);
  expect(service.requests(LIST)).toHaveLength(1);
  // The checks enclose the reload: after 149 ms there is still only the opening request, after 151
  // ms a second.
  await pass(2);
  expect(service.requests(LIST)).toHaveLength(2);
});

test.each([
  ['retryProblems', true],
  ['cancelProblems', false],
] as const)('a refused tick goes back at once and waits for the member: %s', async (action, isPurchased) => {
  const { service, list, row, togglePurchase } = await openShopping();
  service.fault(MARK, { status: 409, code: 'week_changed' });
  await togglePurchase(row(OATS));
  await pass();
  expect(row(OATS).is_purchased).toBe(false);
  expect(list.get().loadError).toContain('Не удалось подтвердить одно из изменений закупки');
  // A minute leaves time for automatic retries. The notice stays, so a refused change waits for
  // the member's decision.
  await pass(MINUTE_MS);
  expect(list.get().notice).toEqual({ kind: 'problem', hasFamilyProblem: false });

  await list[action]();
  await pass();
  // Both ways out leave the outbox empty and the message gone. They differ only in whether the
  // tick has been made after all.
  expect(list.get()).toMatchObject({ notice: null, loadError: '', operations: [] });
  expect(row(OATS).is_purchased).toBe(isPurchased);
});
