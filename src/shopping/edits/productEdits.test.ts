/*
 * Drives the stores of the screen against a simulated service: a test opens the list of an
 * account, makes its choices through the edits store, and checks alerts, rows and the requests
 * that went out. Faults, holds and intercepts are set on a route before the call they are meant
 * for. A write that ends in an alert is started with `void` and waited for through `answerAlert`;
 * a queued one shows no alert on success, so the call itself is awaited.
 */
import { API_BASE } from '@/lib/api/apiAccess';
import { getFamilyWeekPlanInvalidationMarker } from '@/lib/family/familyWeekInvalidation';
import { buildPlanUrl } from '@/lib/plan/planQuery';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { getPlanJsonCached } from '@/lib/planStore/planRequestCache';
import { getPlanStoreState } from '@/lib/planStore/planStore';
import { getFullProfile, saveProfile } from '@/lib/profile/profileStore';
import { readRecord, readRecords } from '@/lib/read';
import { getAuthHeadersForUser } from '@/lib/session/authSessionService';
import { keysOf } from '@/lib/shopping/shoppingRows.fixture';
import { alerts } from '@/platform/alerts';
import { network } from '@/platform/http.memory';
import { signIn } from '@testing/signIn';
import { answerAlert, openShopping, type OpenShopping, pass, visitShopping } from '../shopping.fixture';

/**
 * Each way of changing the plan has a route of its own, so the requests counted on a route tell
 * which way an edit took.
 */
const CANDIDATES = 'GET /nutrition/replacement-candidates';
const REPLACE_WEEK = 'POST /nutrition/replace-food-week';
const REPLACE_SHARED = 'POST /family/nutrition/replace-base-food';
const REPLACE_STAND_IN = 'POST /family/nutrition/replace-my-restriction-food';
const REMOVE_OWN = 'POST /plan/meal-item/remove/apply';
const REMOVE_FAMILY = 'POST /family/nutrition/shopping-list/week/item/remove';
const REMOVED = ['Продукт удалён', 'Рацион и недельная закупка пересчитаны.'];

/** In three meals of both the personal and the family's week, boiled in some and grilled in others. */
const CHICKEN = 'chicken_breast_raw';
/** What `family2` gets in place of fish. */
const STAND_IN = 'turkey_raw';

async function openSheet(
  { edits, row }: OpenShopping,
  itemKey: string,
  action: 'replace' | 'remove' = 'replace',
) {
  edits.openProductActions(row(itemKey));
  edits.chooseAction(action);
  // Lets the request for candidates settle, unless the test holds it back.
  await pass();
}

async function choose(shopping: OpenShopping, itemKey: string, foodId: string) {
  await openSheet(shopping, itemKey);
  const food = shopping.edits.get().candidates?.find(({ id }) => id === foodId);
  // Without this check an empty choice would make `applyReplacement` return silently, and the test
  // would wait for an alert that does not come.
  if (!food) throw new Error(`${foodId} is not offered`);
  shopping.edits.select(food);
}

async function withoutQueuedWrites(who: string) {
  const shopping = await openShopping(who);
  await shopping.service.control('POST /__control/family/switches', { email: who, queued_writes: false });
  // An edit reads the contract version and the revision from the loaded list, so the list has to
  // be fetched again after the switch.
  await shopping.list.reload();
  return shopping;
}

async function reconnect() {
  network.online = true;
  // The long wait leaves time for the queued writes to be sent and for the list to follow.
  await pass(120_000);
}

/**
 * Gives one day per source, so a day is repeated when several portions fall on it.
 */
const daysOf = ({ row }: OpenShopping, itemKey: string) =>
  readRecords(row(itemKey).sources).map((source) => source.day_index);

describe('candidates', () => {
  test('are asked for again after a failure and a change of the profile, but not after an answer', async () => {
    const shopping = await openShopping();
    const { edits, service } = shopping;
    // The first opening fails. As failures are not kept, the first turn of the loop below has to
    // ask again.
    service.fault(CANDIDATES, { status: 500 });
    await openSheet(shopping, CHICKEN);
    expect(edits.get()).toMatchObject({
      errorText: 'Не удалось загрузить варианты замены.',
      isLoadingCandidates: false,
    });

    for (let visit = 0; visit < 2; visit++) {
      edits.closeReplacement();
      await openSheet(shopping, CHICKEN);
      expect(edits.get().candidates).toContainEqual(expect.objectContaining({ id: 'veal_raw' }));
    }
    // One is the failed request, the other comes from the first turn of the loop. The second turn
    // is served from the kept answer.
    expect(service.requests(CANDIDATES)).toHaveLength(2);

    edits.closeReplacement();
    await saveProfile({ dietary: { vegetarian: true } });
    // Product and grams are the same as before, so only the count of confirmed changes in the key
    // can lead to a new request here.
    await notePlanChanged({ userId: 'usr_solo' });
    await openSheet(shopping, CHICKEN);
    expect(edits.get().candidates).not.toContainEqual(expect.objectContaining({ id: 'veal_raw' }));
  });

  test('that come late do not land in the sheet of another product', async () => {
    const shopping = await openShopping();
    // Catches the request for the chicken. The one for the banana gets through, or `choose` would
    // throw.
    const late = shopping.service.hold(CANDIDATES);
    await openSheet(shopping, CHICKEN);
    shopping.edits.closeReplacement();
    await choose(shopping, 'banana', 'apple');
    // The whole state is compared later, so a late answer that touched no more than the loading
    // flag would be noticed too.
    const sheet = shopping.edits.get();

    late.release();
    await pass();

    expect(shopping.edits.get()).toEqual(sheet);
  });
});

describe('a personal list', () => {
  test('a failed replacement keeps the choice; tried again with a double tap, it changes the whole week once', async () => {
    const shopping = await openShopping();
    const { edits, service, rows } = shopping;
    await choose(shopping, CHICKEN, 'veal_raw');
    // The request gets lost on its way, so the plan is unchanged and the choice can be applied
    // again.
    service.fault(REPLACE_WEEK, { lose: 'request' });
    void edits.applyReplacement();
    expect(await answerAlert()).toEqual(['Ошибка замены', expect.stringContaining('Нет связи')]);

    void edits.applyReplacement();
    // The call before it has already set `isBusy`, so this one returns at once, and the attempt to
    // close the sheet does nothing either.
    void edits.applyReplacement();
    edits.closeReplacement();
    expect(edits.get().target).not.toBeNull();

    expect(await answerAlert()).toEqual(['Замена применена', expect.stringMatching(/^Кур.* → Телятина/)]);
    // The lost try does not count as a request, so one means that the double tap sent a single
    // write.
    expect(service.requests(REPLACE_WEEK)).toHaveLength(1);
    expect(keysOf(rows())).not.toContain(CHICKEN);
    // These are the three days that had chicken.
    expect(daysOf(shopping, 'veal_raw')).toEqual([2, 3, 6]);
    expect(edits.get()).toMatchObject({ target: null, isBusy: false });
  });

  test.each(['replace', 'remove'] as const)(
    'the plan and the editor learn of a change: %s',
    async (action) => {
      const shopping = await openShopping();
      const userId = 'usr_solo';
      const url = buildPlanUrl(API_BASE, await getFullProfile(), { userId });
      const editorsPlan = async () =>
        getPlanJsonCached(url, { headers: await getAuthHeadersForUser(userId) });
      // Looks at the entry with index 6 only, and for the name without `_raw`, so that cooked
      // forms of the chicken count as well.
      const hasChicken = (plan: unknown) =>
        JSON.stringify(readRecords(readRecord(plan).week_plan)[6]?.meals).includes('chicken_breast');
      // Also fills the cache with the plan from before the change. Without that, the read at the
      // end would be fresh in any case and prove nothing.
      expect(hasChicken(await editorsPlan())).toBe(true);

      await (action === 'replace'
        ? choose(shopping, CHICKEN, 'veal_raw')
        : openSheet(shopping, CHICKEN, action));
      void (action === 'replace' ? shopping.edits.applyReplacement() : shopping.edits.removeProduct());
      await answerAlert();

      expect([getPlanStoreState({ userId }).plan, await editorsPlan()].map(hasChicken)).toEqual([
        false,
        false,
      ]);
    },
  );

  test('a list that comes with the answer is shown, and is still there in a shop without a connection', async () => {
    const shopping = await openShopping();
    const { service } = shopping;
    await choose(shopping, CHICKEN, 'veal_raw');
    // The write goes through first, then the new list is fetched and put into the answer. The
    // connection is cut before the answer returns, so the row cannot come from a later reload.
    service.intercept(REPLACE_WEEK, async (proceed) => {
      proceed();
      const query = 'user_id=usr_solo&weight_kg=80&week_index=0&auto_week=1&planner=v2&debug=0';
      const { body } = await service.call('solo', `GET /nutrition/shopping-list/week?${query}`);
      network.online = false;
      return Response.json({ shopping: body });
    });

    void shopping.edits.applyReplacement();
    await answerAlert();

    expect(keysOf(shopping.rows())).toContain('veal_raw');
    shopping.close();
    // This visit starts without a connection, so the row has to come from what the first visit
    // left on the device.
    expect(keysOf((await visitShopping({ family_active: '0' })).rows())).toContain('veal_raw');
  });

  test('removal from the replacement sheet asks first, and passes over what is already eaten', async () => {
    const shopping = await openShopping();
    const { edits, service } = shopping;
    await service.control('POST /__control/confirm-meal', { email: 'solo', meal_slot: 'lunch' });
    await openSheet(shopping, CHICKEN);
    edits.confirmProductRemoval();
    await answerAlert('Отмена');
    expect(service.requests(REMOVE_OWN)).toEqual([]);

    edits.confirmProductRemoval();
    // Two alerts follow each other: this answers the question, the next one brings the result.
    await answerAlert('Удалить');
    expect(await answerAlert()).toEqual(['Продукт удалён', expect.stringContaining('съеденные приёмы не')]);
    // Days 3 and 6 are cleared. Day 2 stays because its lunch was confirmed above.
    expect(daysOf(shopping, CHICKEN)).toEqual([2]);

    await openSheet(shopping, CHICKEN, 'remove');
    void edits.removeProduct();
    // Now the eaten meal is the only one left, so nothing can be removed and the result is an
    // error instead of a partial success.
    expect(await answerAlert()).toEqual([
      'Ошибка удаления',
      'Этот приём уже подтверждён и не может быть изменён.',
    ]);
  });

  test('a day is rebalanced even when the first of its meals with the product is eaten', async () => {
    const shopping = await openShopping();
    const { edits, service } = shopping;
    // Replacing the cod gives day 2 a second meal with chicken, so it has both an eaten and an
    // open one after the next step.
    await choose(shopping, 'cod_raw', CHICKEN);
    void edits.applyReplacement();
    await answerAlert();
    await service.control('POST /__control/confirm-meal', { email: 'solo', meal_slot: 'lunch' });
    await openSheet(shopping, CHICKEN, 'remove');

    void edits.removeProduct();
    await answerAlert();

    // Both requests are for day 2. The open dinner goes first and carries the flag for
    // rebalancing; the eaten lunch comes last and is refused. With the flag on the lunch alone,
    // the day would stay as it was.
    expect(service.requests(REMOVE_OWN).slice(-2)).toMatchObject([
      { status: 200, body: { day_index: 2, meal_slot: 'dinner', rebalance_other_unconfirmed_meals: true } },
      { status: 409, body: { day_index: 2, meal_slot: 'lunch' } },
    ]);
  });

  test('a removal that stops half-way says so and shows what is left', async () => {
    const shopping = await openShopping();
    const { edits, list, service } = shopping;
    await openSheet(shopping, CHICKEN, 'remove');
    // The first removal passes and the second is refused, which stops the run in the middle.
    service.fault(REMOVE_OWN, { skip: 1, status: 409, code: 'remove_item_would_empty_meal' });

    void edits.removeProduct();
    // Can be read straight away, since the mark is set before the removal first waits.
    expect(list.get().savingItemKey).toBe(CHICKEN);

    expect(await answerAlert()).toEqual(['Ошибка удаления', expect.stringContaining('единственный продукт')]);
    // Day 6 is gone and the two earlier days are left, so the removal works from the end of the
    // week backwards.
    expect(daysOf(shopping, CHICKEN)).toEqual([2, 3]);
    expect([list.get().savingItemKey, edits.get().isBusy]).toEqual([null, false]);
  });
});

describe('the family’s list', () => {
  test('a replacement made offline shows at once, holds removals back, and arrives when the connection does', async () => {
    const shopping = await openShopping('family');
    const { edits, row, rows } = shopping;
    await choose(shopping, CHICKEN, 'pork_fillet_raw');
    // Taken before the edit, to show at the end that the family's plan was marked as changed.
    const lastChangeAt = await getFamilyWeekPlanInvalidationMarker();
    network.online = false;

    await edits.applyReplacement();
    // The row keeps its old key while the change is pending, though it already shows the new food.
    expect(row(CHICKEN)).toMatchObject({ food_id: 'pork_fillet_raw', family_replacement_pending: true });
    expect([edits.get().target, alerts.current()]).toEqual([null, null]);

    await openSheet(shopping, 'banana');
    void edits.removeProduct();
    // The removal is of another product, and still it has to wait for the pending replacement.
    expect((await answerAlert())[0]).toBe('Список обновляется');

    await reconnect();
    expect(keysOf(rows())).not.toContain(CHICKEN);
    // Three days with two portions each; the old row is gone once the service has answered.
    expect(daysOf(shopping, 'pork_fillet_raw')).toEqual([0, 0, 1, 1, 6, 6]);
    expect(await getFamilyWeekPlanInvalidationMarker()).toBeGreaterThan(lastChangeAt);
  });

  test.each([
    ['family', CHICKEN, { target_scope: 'family_base', target_user_id: null }],
    ['family2', STAND_IN, { target_scope: 'member_restriction', target_user_id: 'usr_family2' }],
  ])(
    'a removal that %s makes offline shows at once and arrives as one batch',
    async (who, itemKey, whose) => {
      const shopping = await openShopping(who);
      const { edits, list, service, rows } = shopping;
      await openSheet(shopping, itemKey, 'remove');
      network.online = false;

      await edits.removeProduct();
      expect(keysOf(rows())).not.toContain(itemKey);

      await reconnect();
      // The array must have exactly one entry, so a request per meal would fail here.
      expect(service.requests(REMOVE_FAMILY)).toMatchObject([{ status: 200, body: whose }]);
      expect(keysOf(rows())).not.toContain(itemKey);
      expect([list.get().notice, alerts.current()]).toEqual([null, null]);
    },
  );

  test('a queued removal that meets an eaten meal leaves that one and is no failure', async () => {
    const shopping = await openShopping('family2');
    const { edits, list, row, service } = shopping;
    const today = readRecords(row(STAND_IN).sources)[0];
    await service.control('POST /__control/confirm-meal', { email: 'family2', meal_slot: today?.meal_slot });
    await openSheet(shopping, STAND_IN, 'remove');

    await edits.removeProduct();
    await pass(120_000);

    // Only the eaten meal is left. The queue counts the rest as done, so there is neither a notice
    // nor an error.
    expect(daysOf(shopping, STAND_IN)).toEqual([2]);
    expect(list.get()).toMatchObject({ notice: null, loadError: '', isAwaitingAmounts: false });
  });

  test('a member’s portions of shared food stay in the row when their stand-ins are removed', async () => {
    const shopping = await openShopping('family2');
    const standIns = shopping.row(STAND_IN);
    await shopping.edits.openReplacement(
      { ...standIns, total_grams: Number(standIns.total_grams) + 180 },
      { removalOnly: true },
    );
    network.online = false;

    await shopping.edits.removeProduct();

    expect(shopping.row(STAND_IN)).toMatchObject({ total_grams: 180, family_removal_pending: true });
  });

  test('a replacement that breaks off shows the meals that it has changed', async () => {
    const shopping = await openShopping('family2');
    await choose(shopping, STAND_IN, 'pork_fillet_raw');
    // The first meal is changed normally. The second is changed too, but its answer gets lost, so
    // the app cannot know.
    shopping.service.fault(REPLACE_STAND_IN, { skip: 1, lose: 'answer' });

    void shopping.edits.applyReplacement();

    expect((await answerAlert())[0]).toBe('Ошибка замены');
    // Days 2 and 4 are both gone, although only the first was acknowledged: the list was loaded
    // anew after the failure.
    expect(daysOf(shopping, STAND_IN)).toEqual([6]);
  });

  test('a replacement goes no further when somebody else signs in', async () => {
    const shopping = await openShopping('family2');
    await choose(shopping, STAND_IN, 'pork_fillet_raw');
    // Keeps the write for the first meal open, so that the account changes before the next one is
    // due.
    const first = shopping.service.hold(REPLACE_STAND_IN);

    void shopping.edits.applyReplacement();
    await pass();
    await signIn(shopping.service, 'family');
    first.release();
    await pass();

    expect(shopping.service.attempts(REPLACE_STAND_IN)).toHaveLength(1);
  });

  test('the family’s list stays on screen when the head replaces a stand-in of their own', async () => {
    const shopping = await openShopping('family');
    const { edits, list, row, service } = shopping;
    const [place] = readRecords(row(STAND_IN).sources);
    const own = { ...place, portion_user_id: 'usr_family', can_replace_by_viewer: true };
    await edits.openReplacement({ ...row(STAND_IN), sources: [own] });
    edits.select({ id: 'veal_raw', name: 'Телятина', per100: null });
    // The answer brings an empty list without a family. Taking it over would replace the family's
    // list on screen.
    service.intercept(REPLACE_WEEK, () => Response.json({ shopping: { ok: true, items: [] } }));

    void edits.applyReplacement();

    expect((await answerAlert())[0]).toBe('Замена применена');
    expect(list.get().list?.family_id).toBe('fam_1');
  });

  test('a member replaces their own stand-in in every meal', async () => {
    const shopping = await openShopping('family2');
    await choose(shopping, STAND_IN, 'pork_fillet_raw');

    void shopping.edits.applyReplacement();

    expect((await answerAlert())[0]).toBe('Замена применена');
    expect(daysOf(shopping, 'pork_fillet_raw')).toEqual([2, 4, 6]);
  });
});

describe('a back end that takes no queued changes', () => {
  test('replaces meal by meal however the food is cooked, and shows the new row even if it is bought', async () => {
    const shopping = await withoutQueuedWrites('family');
    // Marks the veal as bought first, so the chicken is replaced by a product whose row is already
    // ticked off.
    void shopping.togglePurchase(shopping.row('veal_raw'));
    await pass(5000);
    await choose(shopping, CHICKEN, 'veal_raw');

    void shopping.edits.applyReplacement();

    expect(await answerAlert()).toEqual(['Замена применена', expect.stringContaining('открыт список «Все»')]);
    // Bought products may be missing under another filter, so the edit itself has switched it.
    expect(shopping.view.get().filter).toBe('all');
    expect(keysOf(shopping.rows())).not.toContain(CHICKEN);
  });

  test('a replacement that the new list does not show is not called a success', async () => {
    const shopping = await withoutQueuedWrites('family');
    await choose(shopping, CHICKEN, 'veal_raw');
    // Changes the id in the answer only. The list then has no replacement with that id, and the
    // edit must report this although the write was accepted.
    shopping.service.tamper(REPLACE_SHARED, ({ replacement }) => ({
      replacement: { ...readRecord(replacement), replacement_id: 'fbr_other' },
    }));

    void shopping.edits.applyReplacement();

    expect(await answerAlert()).toEqual([
      'Ошибка замены',
      'Замена сохранилась, но не вошла в итоговый семейный рацион.',
    ]);
  });

  test.each([
    ['family', CHICKEN],
    ['family2', STAND_IN],
  ])('%s removes meal by meal', async (who, itemKey) => {
    const shopping = await withoutQueuedWrites(who);
    await openSheet(shopping, itemKey, 'remove');

    void shopping.edits.removeProduct();

    expect(await answerAlert()).toEqual(REMOVED);
    // One request for each of the three meals, where the queued way sends a single batch.
    expect(shopping.service.requests(`${REMOVE_FAMILY}/apply`)).toHaveLength(3);
    expect(keysOf(shopping.rows())).not.toContain(itemKey);
  });
});
