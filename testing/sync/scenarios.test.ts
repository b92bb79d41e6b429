/*
 * Plays single sync scenarios from end to end, with the app, its stores and a test service in one
 * process. Each test starts the app, holds or spoils chosen requests, queues a change and moves
 * time on with `pass`. It then compares three accounts: what the service received and applied,
 * which events the outbox reported, and what the screens show. The lengths of time passed are part
 * of the checks, since deadlines and retries are expected at those moments.
 */
import { MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { compactShoppingWeek, fullShoppingWeek } from '@/lib/family/shoppingWeek.fixture';
import { readRecord, readRecords } from '@/lib/read';
import { boughtKeysOf, keysOf, rowsOf } from '@/lib/shopping/shoppingRows.fixture';
import type { ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { disk } from '@/platform/keyValueStore.memory';
import { noticeText } from '@/shopping/list/noticeText';
import { appliedWrites } from '@service/frame/once';
import { personalList } from '@service/world/shopping/shoppingLists';
import { eatMeals, offerPatch } from '../planOffers';
import { signIn, signOut } from '../signIn';
import type { TestService } from '../startService';
import { editableSources, placeOf, removalOf, replacementOf } from './listRows';
import type { OpenList, Screens } from './screens';
import { reopen, startSync } from './startSync';
import { pass } from './time';

const MARK = 'PUT /nutrition/shopping-list/week/item';
const REPLACE = 'POST /family/nutrition/replace-base-food/batch';
const REMOVE = 'POST /family/nutrition/shopping-list/week/item/remove/batch';
const FAMILY_LIST = 'GET /family/nutrition/shopping-list/week';
const REBALANCE = 'POST /plan/remaining-meal/rebalance/apply';
const SNAPSHOT = 'GET /v2/plan/snapshot';
const OATS = 'oats_dry';
const BUCKWHEAT = 'buckwheat_dry';

function rowOf(list: OpenList, itemKey: string) {
  const row = list.rows().find(({ item_key }) => item_key === itemKey);
  if (!row) throw new Error(`No row ${itemKey} among ${keysOf(list.rows())}`);
  return row;
}

/** Ticks the row, and gives what was queued for it. */
async function tick(list: OpenList, row: ShoppingItem) {
  await list.toggle(row);
  // The newest operation is the last. This works only while the mark is still held: once
  // acknowledged, it would be gone from the list.
  return list.get().operations.at(-1)!;
}

/**
 * Gives the field from each request in order of arrival, repeats included, so a change sent twice
 * shows up as the same id twice.
 */
const sent = (service: TestService, line: Parameters<TestService['requests']>[0], field: string) =>
  service.requests(line).map(({ body }) => readRecord(body)[field]);

/**
 * Reads the service's own list rather than the app's copy, so a mark that is merely drawn on
 * screen does not count as bought.
 */
const boughtAtService = (service: TestService) => boughtKeysOf(personalList(service.member('solo'), 2));

/**
 * Takes the first item of the second meal on the day at index 2. Callers pass either the confirmed
 * plan or the one with queued changes laid over it.
 */
function lunchGrams(plan: ReturnType<Screens['plan']>) {
  const [, lunch] = readRecords(readRecords(plan?.week_plan)[2]?.meals);
  return readRecords(lunch?.items)[0]?.grams;
}

describe('a mark', () => {
  test('whose answer is lost is sent again under its id, and applied once', async () => {
    const { service, screens, outcomes } = await startSync('solo');
    // The service carries out the mark and only its answer is held, so the app cannot know that it
    // was applied.
    service.hold(MARK, 'answer');
    const { request_id } = await tick(screens.mine, rowOf(screens.mine, OATS));
    await pass(30 * SECOND_MS);
    expect(service.requests(MARK)).toHaveLength(1);

    // Nothing was repeated in the first 30 seconds, and the second request is there after 31.1, so
    // giving up on the answer and the wait before the retry both fit into that time.
    await pass(1100);
    expect(sent(service, MARK, 'request_id')).toEqual([request_id, request_id]);
    // Two requests, one applied write: the repeated id is what lets the service recognise the
    // second as the same mark.
    expect(appliedWrites(service.world)).toHaveLength(1);
    expect(outcomes()).toEqual(['retry', 'ack']);
    expect(screens.operations()).toEqual([]);
    expect(rowOf(screens.mine, OATS).is_purchased).toBe(true);
  });

  test('that was on its way when the app was killed goes out again at the next start', async () => {
    const { service, screens: before } = await startSync('solo');
    service.hold(MARK, 'request');
    const { request_id } = await tick(before.mine, rowOf(before.mine, OATS));
    await pass();

    const { app, screens } = await reopen('solo');
    // The stored status still says that the mark is on its way, although the app that sent it is
    // gone. Nothing has been started yet, so the start-up below has to pick it up.
    expect(screens.operations()).toMatchObject([{ status: 'in_flight' }]);
    app.runStartUp();
    await pass();
    // The count of 2 shows that the attempt before the kill was stored as well, and not just the
    // one made now.
    expect(screens.events).toMatchObject([
      { type: 'ack', operation: { request_id, attempt_count: 2 } },
      { type: 'changed' },
      { type: 'drained', response: { reason: 'app_boot' } },
    ]);
    expect(sent(service, MARK, 'request_id')).toEqual([request_id, request_id]);
    expect(boughtKeysOf(screens.mine.shown())).toEqual([OATS]);
    expect(boughtAtService(service)).toEqual([OATS]);
  });

  test('is parked by a 401 that does not end the session, until the member has signed in again', async () => {
    const { service, screens, outcomes } = await startSync('solo');
    service.refuseTokens('solo', 'reauthentication_required');
    const [first, second] = screens.mine.rows();
    const { request_id } = await tick(screens.mine, first!);
    const next = await tick(screens.mine, second!);
    // An hour brings no further request: waiting does not unblock the first mark, and the second
    // stays pending behind it.
    await pass(60 * MINUTE_MS);
    expect(screens.operations().map(({ status }) => status)).toEqual(['auth_blocked', 'pending']);
    expect(outcomes()).toEqual(['auth_blocked']);
    expect(noticeText(screens.mine.get().notice!)).toEqual({
      title: 'Изменение ждёт авторизации',
      text: expect.stringMatching(/ · 1$/),
    });
    expect(service.requests(MARK)).toHaveLength(1);

    await signIn(service, 'solo');
    await pass();
    // The blocked mark goes first under its old id and the later one follows, so the order in
    // which they were made survives the sign-in.
    expect(sent(service, MARK, 'request_id')).toEqual([request_id, request_id, next.request_id]);
    expect(boughtAtService(service)).toEqual(keysOf([first!, second!]));
    expect(screens.mine.get().notice).toBeNull();
  });
});

test("marks in mid-air never go out with the next member's token, and their late answer changes nothing", async () => {
  const { service, screens, outcomes } = await startSync('solo');
  // Only the first mark gets as far as the service. The other two are still queued when the member
  // signs out.
  const first = service.hold(MARK, 'answer');
  for (const row of screens.mine.rows().slice(0, 3)) await screens.mine.toggle(row);
  await pass();
  await signOut();
  const { access_token } = await signIn(service, 'family');
  await pass();

  // A copy is needed, because `disk.entries` is the live map and comparing it with itself would
  // prove nothing.
  const stored = new Map(disk.entries);
  first.release();
  await pass(60 * MINUTE_MS);
  // One attempt in all: the two marks left in the queue were not sent after the sign-out, nor
  // under the next member's session.
  expect(service.attempts(MARK)).toHaveLength(1);
  expect(service.attempts(MARK)[0]?.headers.authorization).not.toContain(access_token);
  expect([...disk.entries.keys()].filter((key) => key.includes('usr_solo'))).toEqual([]);
  expect(disk.entries).toEqual(stored);
  expect(outcomes()).toEqual([]);
});

test('a full outbox refuses a 51st item, takes a second thought on one of the 50, and sends each once', async () => {
  // Without handlers nothing is sent, so the marks pile up and the outbox stays full until the
  // handlers are registered further down.
  const { service, app, screens } = await startSync('family', { withHandlers: false });
  const { family: list } = screens;
  const rows = list.rows();
  for (const row of rows.slice(0, 50)) await list.toggle(row);
  await pass(5 * SECOND_MS);

  const lastKey = String(rows[50]!.item_key);
  // Not awaited at first, so that the row can be seen ticked before the refusal arrives and takes
  // the tick back.
  const refused = list.toggle(rows[50]!);
  expect(rowOf(list, lastKey).is_purchased).toBe(true);
  await refused;
  expect(rowOf(list, lastKey).is_purchased).toBe(false);
  expect(app.alerts.current()?.title).toBe('Закупка');
  app.alerts.clear();
  const extra = { ...placeOf(list.shown()), item_key: lastKey, is_purchased: true };
  // The screen turns the refusal into an alert, while the same call made directly rejects. Both
  // ways have to leave the 50 queued marks alone.
  await expect(app.enqueueFamilyNutritionShoppingListItemPurchased(extra)).rejects.toThrow(
    'mutation_outbox_capacity_exceeded',
  );

  // This row already has a mark in the full outbox. The toggle is not awaited, because it raises a
  // question that is answered just below.
  void list.toggle(list.rows()[0]!);
  const question = app.alerts.current()!;
  app.alerts.answer(
    question,
    question.buttons.find(({ text }) => text === 'Убрать')!,
  );
  await pass();
  // Row 0 has been taken back and row 50 was refused, which leaves rows 1 to 49.
  const bought = keysOf(rows.slice(1, 50));
  expect(keysOf(list.rows().filter((row) => row.is_purchased))).toEqual(bought);

  app.registerDefaultMutationOutboxHandlers();
  await pass(2 * SECOND_MS);
  // The second thought takes the place of the queued mark instead of joining it: 50 items give 50
  // requests, and row 0 is sent once, as not bought. Both sides are sorted, so the order of
  // sending is not checked.
  expect(sent(service, 'PUT /family', 'item_key').sort()).toEqual(keysOf(rows.slice(0, 50)).sort());
  expect(screens.operations()).toEqual([]);
  await list.reload();
  expect(boughtKeysOf(list.shown())).toEqual(bought);
});

describe("the family's list", () => {
  test('shows a replacement at once, then as accepted, then plainly when the list has caught up', async () => {
    const { service, app, screens, outcomes } = await startSync('family');
    const { family: list } = screens;
    const accepted = Number(list.shown().family_plan_revision) + 1;
    const write = service.hold(REPLACE, 'request');
    // The list is refused twice after the replacement has been accepted, which keeps the row in
    // its in-between state long enough to be looked at.
    service.fault(FAMILY_LIST, { status: 409, code: 'family_snapshot_not_ready', times: 2 });

    const replacement = replacementOf(list.shown(), rowOf(list, OATS), BUCKWHEAT);
    await app.enqueueFamilyBaseFoodReplacementBatch({ ...replacement, new_food_name: 'Гречка' });
    await pass();
    expect(rowOf(list, OATS)).toMatchObject({ food_id: BUCKWHEAT, name: 'Гречка', display: 'Рассчитываю…' });

    write.release();
    // The waits add up to 2999 ms, one short of the 3000 at which the third look at the list is
    // due. The 2 ms passed further down step over that moment.
    await pass(750 + 750 + 1499);
    expect(rowOf(list, OATS)).toMatchObject({
      display: 'Обновляется…',
      family_replacement_trusted_delta: true,
    });
    expect(screens.operations()).toMatchObject([{ status: 'receipt_accepted', accepted_revision: accepted }]);

    await pass(2);
    expect(outcomes()).toEqual(['ack', 'retry', 'retry', 'ack']);
    expect(screens.operations()).toEqual([]);
    expect(keysOf(list.rows())).not.toContain(OATS);
    // Rows that still carried an outbox or pending flag would show that the replacement was being
    // laid over a list that already contains it.
    expect(list.rows().filter((row) => row.mutation_outbox || row.family_replacement_pending)).toEqual([]);
    const kept = await app.readShoppingListSnapshot({
      accountId: 'acc_family',
      userId: 'usr_family',
      familyId: 'fam_1',
      context: 'family',
      mode: 'family',
      requestedWeekIndex: 2,
      autoWeek: false,
    });
    expect(kept?.data).toEqual({ ...list.shown(), family_plan_revision: accepted });
  });

  test("builds each change on the one before, while the member's own stream goes its own way", async () => {
    const { service, app, screens } = await startSync('family');
    const [shown, own] = [screens.family.shown(), screens.mine.shown()];
    const isEditable = (row: ShoppingItem) => editableSources(row).length > 0;
    const [first, second] = rowsOf(shown).filter(isEditable);
    const sharedBase = Number(shown.family_plan_revision);
    // With the prepared list held back, the first replacement stays at `receipt_accepted`, so the
    // second has to be built on a change that the list does not show yet.
    await service.control('POST /__control/family/switches', { email: 'family', prepared_list: 'held' });
    await app.enqueueFamilyBaseFoodReplacementBatch(replacementOf(shown, first!, BUCKWHEAT));
    await pass();

    service.fault(REPLACE, { status: 503 });
    // The payload is still made from the list as first shown, with the old base revision. The
    // queued operation is expected to carry the accepted one instead.
    await app.enqueueFamilyBaseFoodReplacementBatch(replacementOf(shown, second!, BUCKWHEAT));
    await app.enqueueFamilyShoppingItemRemovalBatch(removalOf(own, 'mine', rowsOf(own).find(isEditable)!));
    await pass();
    expect(screens.operations()).toMatchObject([
      { status: 'receipt_accepted', accepted_revision: sharedBase + 1 },
      { status: 'pending', scope: { base_revision: sharedBase + 1 } },
      { status: 'receipt_accepted' },
    ]);
    // The removal from the member's own list keeps the member projection's revision. The family
    // changes ahead of it neither raise it nor hold it up.
    expect(sent(service, REMOVE, 'base_revision')).toEqual([own.member_projection_revision]);

    await pass(2 * SECOND_MS);
    // With a shared revision of 7 this would read 7, 8, 8: the first replacement, the second one
    // met by the 503, and its retry on the same base.
    expect(sent(service, REPLACE, 'base_revision')).toEqual([sharedBase, sharedBase + 1, sharedBase + 1]);
    expect(appliedWrites(service.world)).toHaveLength(3);
  });

  test('is the same in both forms, and stays on screen when a compact one does not add up', async () => {
    const { service, screens } = await startSync('family');
    const { family: list } = screens;
    // Both fixtures get the revision already on screen, so that only their form differs.
    const revision = { family_plan_revision: list.shown().family_plan_revision };
    async function rowsAfter(week: object) {
      service.fault(FAMILY_LIST, { body: { ...week, ...revision } });
      await list.reload();
      return list.rows();
    }

    const rows = await rowsAfter(fullShoppingWeek());
    expect(keysOf(rows)).toEqual(['oats', 'rice', 'curd']);
    expect(await rowsAfter(compactShoppingWeek())).toEqual(rows);
    expect(list.isStale()).toBe(false);
    // A count of 6 does not match the sources that the fixture brings. The rows from the previous
    // reload stay, and the stale flag is what tells the member.
    expect(await rowsAfter(compactShoppingWeek({ sources_count: 6 }))).toEqual(rows);
    expect(list.isStale()).toBe(true);
  });
});

describe('a change of the personal plan', () => {
  async function startWithOffer() {
    const sync = await startSync('solo');
    const offer = await offerPatch(sync.service, { from_grams: 150, to_grams: 120 });
    await sync.screens.loadPlan();
    const write = sync.service.hold(REBALANCE, 'request');
    const operation = await sync.app.enqueueRemainingMealRebalanceToPlanMutation(offer);
    await pass();
    return { ...sync, offer, write, operation };
  }

  test('shows at once, keeps a second one out, and is taken into the held plan from its receipt', async () => {
    const { service, app, screens, offer, write, operation } = await startWithOffer();
    // `planState()` holds the confirmed plan and still says 150, while `plan()` lays the queued
    // change over it and says 120.
    expect(lunchGrams(screens.planState().plan)).toBe(150);
    expect(lunchGrams(screens.plan())).toBe(120);
    const second = await offerPatch(service, { slots: ['dinner'] });
    await expect(app.enqueueRemainingMealRebalanceToPlanMutation(second)).rejects.toMatchObject({
      code: 'mutation_outbox_plan_stream_busy',
      active_operation_id: operation.op_id,
    });

    // Counted before the write is released and compared at the end: an unchanged number proves
    // that the new plan came from the receipt and not from a reload.
    const reads = service.requests(SNAPSHOT).length;
    write.release();
    await pass();
    const confirmed = screens.planState();
    expect(screens.operations()).toEqual([]);
    expect(lunchGrams(confirmed.plan)).toBe(120);
    expect(confirmed.metadata?.personalRevision).toBe(String(offer.base_revision + 1));

    // The same offer goes out a second time but is not applied again. The `toBe` below also
    // requires that the held plan state is the very same object, not an equal copy.
    await app.enqueueRemainingMealRebalanceToPlanMutation(offer);
    await pass();
    expect(service.requests(REBALANCE)).toHaveLength(2);
    expect(appliedWrites(service.world)).toHaveLength(1);
    expect(screens.planState()).toBe(confirmed);
    expect(screens.operations()).toEqual([]);
    expect(service.requests(SNAPSHOT)).toHaveLength(reads);
  });

  test('is taken back when the meal was confirmed on another phone, and makes way for the next', async () => {
    const { service, app, screens, write, outcomes } = await startWithOffer();
    await eatMeals(service, ['lunch']);
    // Holding the reload makes the conflict visible. Without it, the refused operation could be
    // gone before the test looks.
    const reload = service.hold(SNAPSHOT);
    write.release();
    await pass();
    expect(screens.operations()).toMatchObject([
      { status: 'conflict', last_error: { status: 409, code: 'meal_already_confirmed' } },
    ]);
    // The refused change is no longer laid over the plan, although the fresh one has not arrived
    // yet.
    expect(lunchGrams(screens.plan())).toBe(150);

    reload.release();
    await pass();
    expect(screens.operations()).toEqual([]);
    // A conflict that stayed in the outbox would keep the plan stream busy and turn this offer
    // away, as happened to the second one in the test above.
    await app.enqueueRemainingMealRebalanceToPlanMutation(await offerPatch(service, { slots: ['dinner'] }));
    await pass();
    expect(outcomes()).toEqual(['conflict', 'ack']);
  });
});
