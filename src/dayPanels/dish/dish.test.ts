/*
 * Drives the dish panel's handlers against a test service, with the in-memory network standing
 * between them. A test signs in, in most cases lets offerPatch put a prepared change on the
 * service, and then has openDish build the plan tab, its panels, the shopping list and the dish on
 * top of one another. Handlers are taken from optionsFor of today's row, and their effects are
 * read back from the plan, the alerts and the requests the service received. Time has to be moved
 * on with pass after an action, or its result is not there yet to be read.
 */
import { planMealItems } from '@/lib/autoPlan/mealItems';
import { readPath, readRecords } from '@/lib/read';
import { mealsOf, openPlanTab, pass, SETTLED_MS, signedIn, TODAY } from '@/plan/state/planTab.fixture';
import { network } from '@/platform/http.memory';
import { offerPatch } from '@testing/planOffers';
import type { TestService } from '@testing/startService';
import type { MealDishAdvice } from '../planTab';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const SUGGEST = 'POST /nutrition/recipes/suggest-for-meal';
const MEMORY = 'POST /nutrition/recipes/cooked-batch-memory/preview';
const PORTION = 'POST /family/nutrition/training/member-portion/apply';
const APPLY = 'POST /plan/recipe-patch/apply';

/**
 * A question that has been answered is not among these: after a queued apply the list is empty,
 * although the member was asked first.
 */
const told = async () => (await import('@testing/alerts')).takeAlerts();

/**
 * Answers the open question, then lets enough time pass for the request or the queued change
 * behind it to settle.
 */
async function press(button: string) {
  (await import('@testing/alerts')).answerAlert(button);
  await pass(SETTLED_MS);
}

/**
 * Needs a signed-in member. Everything it returns that depends on the plan is a function, because
 * a value read once would go stale with the next change.
 */
async function openDish() {
  const tab = await openPlanTab();
  const { connectPlanTab } = await import('../connectPlanTab');
  const { createPlanShoppingList } = await import('../list/createPlanShoppingList');
  const { createDish } = await import('./createDish');
  const panels = connectPlanTab(tab);
  const shoppingList = createPlanShoppingList(panels);
  const dish = createDish(panels, shoppingList);
  panels.openMeal(TODAY, 'dinner', null);
  await pass(SETTLED_MS);

  // Looks the meal up again at each call, since a change of the plan alters its foods. Today's row
  // must have a meal titled "Ужин": the "!" only quiets the type checker, and findIndex would give
  // -1.
  function dinner() {
    const day = tab.row(TODAY);
    const mealIndex = mealsOf(day).findIndex(({ title }) => title === 'Ужин');
    const meal = mealsOf(day)[mealIndex]!;
    return { day, meal, mealIndex, mealSlot: 'dinner', mealTitle: 'Ужин', items: planMealItems(meal) };
  }
  const options = () => dish.optionsFor(tab.row(TODAY));
  const adviceKey = `${TODAY}:dinner`;
  return {
    tab,
    panels,
    options,
    dinner,
    shoppingList,
    // Reads under the same key that suggest hands to the handler; with another key the advice
    // would seem to be missing.
    advice: (): MealDishAdvice | undefined => options().mealDishAdviceByKey[adviceKey],
    // Food and grams in one string, as in "egg 110", so that a changed amount counts as a
    // different food in toContain.
    foods: () => dinner().items.map(({ food_id, grams }) => `${food_id} ${grams}`),
    async suggest() {
      options().onSuggestDishForMeal?.({ ...dinner(), adviceKey });
      await pass(SETTLED_MS);
    },
    /** Leaves a plan without a revision, as `GET /plan` gives it: nothing may wait in the outbox. */
    async forgetRevision() {
      // The stored snapshots go before the pull, so that what the tab holds afterwards comes from
      // the fresh answer.
      const { clearAllPlanStoreSnapshots } = await import('@/lib/planStore/planStore');
      await clearAllPlanStoreSnapshots();
      await tab.pull();
    },
    contract: () => options().recipePatchContractForMeal?.(dinner()) ?? null,
    press,
    // Takes the contract from the plan as it is at the moment of the call, and answers the
    // question that the handler raises. Without the answer nothing would be applied.
    async apply() {
      options().onApplyRecipePatch?.(options().recipePatchContractForMeal!(dinner())!);
      await press('Применить');
    },
  };
}

describe('advice on a dish', () => {
  let service: TestService;
  beforeEach(async () => void (service = await signedIn()));

  // The shopping list is loaded first because the availability context is null without list items.
  // One press gives one request for advice; the egg then changes the foods, which brings a second
  // without another press. The cooked-batch preview is not repeated with it.
  test('follows the foods of its meal, and is asked for once for each change', async () => {
    const app = await openDish();
    await app.shoppingList.loadPlanShoppingList();
    await app.suggest();
    expect(app.advice()).toMatchObject({ loading: false, error: null, advice: { compatibility: {} } });
    expect(service.requests(SUGGEST)).toMatchObject([
      { status: 200, body: { meal_type: 'dinner', availability_context: { shopping_phase: 'planning' } } },
    ]);

    const egg = { name: 'Яйцо', food_id: 'egg', grams: 110, meal_slot: 'dinner', source: 'manual_custom' };
    // Adds 110 g of egg to dinner through the day log, so the second question must end with that
    // food.
    app.panels.showPlanDayLog(TODAY, { items: [{ ...egg, list_scope: 'plan_day' }] });
    await pass(SETTLED_MS);
    const asked = service.requests(SUGGEST);
    expect(asked).toHaveLength(2);
    expect(readRecords(readPath(asked[1], 'body.items')).at(-1)).toMatchObject({ name: 'Яйцо', grams: 110 });
    expect(service.requests(MEMORY)).toHaveLength(1);
  });

  // The request made offline never reaches the service, so a count of zero after the network
  // returns proves that nothing was retried. Closing the tab then empties the advice.
  test('that fails says so, is not asked for again by itself, and goes with the member', async () => {
    const app = await openDish();
    network.online = false;
    await app.suggest();
    await pass(SETTLED_MS);
    expect(app.advice()).toMatchObject({ loading: false, error: expect.stringContaining('Нет связи') });
    network.online = true;
    await pass(SETTLED_MS);
    expect(service.requests(SUGGEST)).toHaveLength(0);
    app.tab.close();
    expect(app.options().mealDishAdviceByKey).toEqual({});
  });
});

describe('a dish ready for the plan', () => {
  // Puts the offer on the service before the tab opens, so that the first load of the plan already
  // carries it. The offered food is written in the form that foods() uses, which makes the two
  // comparable.
  async function withOffer() {
    const service = await signedIn();
    const { contract } = await offerPatch(service, { kind: 'dish', slots: ['dinner'], to_grams: 55 });
    const app = await openDish();
    const [first] = contract.materialized_items;
    return { service, app, offered: `${first?.food_id} ${first?.grams}` };
  }

  // With a known revision the change goes to the outbox and shows in the meal without waiting for
  // the service, so being offline neither delays it nor raises an alert. The advice goes because
  // it was about the foods that were replaced.
  test('is in its meal at once, also offline, and takes the advice away', async () => {
    const { app, offered } = await withOffer();
    await app.suggest();
    expect(app.foods()).not.toContain(offered);
    network.online = false;
    await app.apply();
    expect(app.foods()).toContain(offered);
    expect(app.advice()).toBeUndefined();
    expect(await told()).toEqual([]);

    // Only one change of the plan may wait.
    await app.apply();
    expect(await told()).toEqual([
      'Изменение сохраняется: Дождись подтверждения предыдущего изменения плана.',
    ]);
    // A refused second change must release the posting id too, or the dish would look as if it
    // were still being sent.
    expect(app.options().recipePatchPostingId).toBeNull();
  });

  // Without a revision the change cannot wait in the outbox, so it is sent directly and its
  // success is told. The reload afterwards meets status 500, yet the offered food must show, and
  // the count of one request for advice proves that the new foods did not set off another.
  test('is sent at once where the revision is unknown, and counts as done although the reload fails', async () => {
    const { app, service, offered } = await withOffer();
    await app.suggest();
    await app.forgetRevision();
    service.fault('GET /plan', { status: 500, times: 9 });
    await app.apply();
    expect(service.requests(APPLY)).toMatchObject([{ status: 200 }]);
    expect(await told()).toEqual([expect.stringMatching(/^Блюдо применено/)]);
    expect(service.requests(SUGGEST)).toHaveLength(1);
    expect(app.foods()).toContain(offered);

    // With the fault gone a real pull replaces what was shown. The food is still there, so the
    // service did store it, and the contract is no longer offered.
    service.clearFaults();
    await app.tab.pull();
    expect(app.foods()).toContain(offered);
    expect(app.contract()).toBeNull();
  });

  // The service carries the change out but its reply is dropped. The member is told of a failure,
  // while the meal has to show what the service really holds.
  test('is in its meal although the answer was lost', async () => {
    const { app, service, offered } = await withOffer();
    await app.forgetRevision();
    service.fault(APPLY, { lose: 'answer' });
    await app.apply();
    expect(await told()).toEqual([expect.stringMatching(/^Не удалось применить блюдо/)]);
    expect(app.foods()).toContain(offered);
  });

  test('that no longer fits the plan brings the plan as it is now', async () => {
    const { app, service } = await withOffer();
    await app.forgetRevision();
    // Changes the plan on the service behind the open tab: dinner now starts from 210 g, while the
    // tab still holds the earlier contract. Applying that one is refused as a conflict, and the
    // 210 g afterwards show that the plan was loaded again.
    await offerPatch(service, { kind: 'dish', slots: ['dinner'], from_grams: 210, to_grams: 120 });
    await app.apply();
    expect(await told()).toEqual([expect.stringMatching(/^План уже изменился/)]);
    expect(app.foods()[0]).toMatch(/ 210$/);
  });
});

describe('other portions for a meal still ahead', () => {
  // Covers both ways a change can travel. With a revision it is queued and nothing is told;
  // without one it is sent directly and a success message appears. In both, the first food ends at
  // 55 g and the day opens at dinner.
  test.each([true, false])('are shown in the opened meal (queued: %s)', async (isQueued) => {
    const service = await signedIn();
    const { contract } = await offerPatch(service, { slots: ['dinner'], from_grams: 80, to_grams: 55 });
    const app = await openDish();
    if (!isQueued) await app.forgetRevision();

    app.options().onApplyRemainingMealRebalance?.({ ...contract });
    await app.press('Подстроить');

    expect(app.foods()[0]).toMatch(/ 55$/);
    expect(app.tab.get().openDay).toMatchObject({ ymd: TODAY, mode: 'food', focusMealSlot: 'dinner' });
    expect(await told()).toEqual(isQueued ? [] : [expect.stringMatching(/^Приём подстроен/)]);
  });

  // A rebalance needs the right patch kind and no blockers, so spoiling either one makes a ready
  // contract unready. The eaten check turns the title "Ужин" into the slot "dinner" before it
  // looks in the set.
  test('are offered while they are ready and their meal is not eaten', async () => {
    const { contract } = await offerPatch(await signedIn(), { slots: ['dinner'] });
    const { isRemainingMealRebalanceContractReady: isReady, remainingMealRebalanceTargetConfirmed: isEaten } =
      await import('./patchContracts');
    expect(isReady(contract)).toBe(true);
    expect(isReady({ ...contract, patch_kind: 'recipe' })).toBe(false);
    expect(isReady({ ...contract, apply_gate: { blockers: ['purchased'] } })).toBe(false);
    expect(isEaten({ target: { title: 'Ужин' } }, new Set(['dinner']))).toBe(true);
    expect(isEaten({ target: { title: 'Ужин' } }, new Set(['lunch']))).toBe(false);
  });
});

describe("the viewer's portion of a family meal on a training day", () => {
  // Opens the tab for a member who has a portion on offer. For family2 the goal is copied from the
  // family account and the plan is set to another day of the week; both must happen before
  // openDish, which loads the plan.
  async function openOffer(who = 'family') {
    const service = await signedIn(who);
    if (who === 'family2') {
      Object.assign(service.member(who).profile!.goal, service.member('family').profile!.goal);
      await service.control('POST /__control/plan/day', { email: who, week_index: 1, day_index: 5 });
    }
    const app = await openDish();
    // Searches all shown rows, because the training day need not be today. It is a function so
    // that a test can see whether an offer is still there after a press.
    const offers = () =>
      app.tab.get().shownRows.flatMap((day) =>
        mealsOf(day).flatMap((meal, mealIndex) => {
          const preview = app.options().familyTrainingMemberPortionPreviewForMeal?.({ day, meal, mealIndex });
          return preview ? [preview] : [];
        }),
      );
    const [offer] = offers();
    // Stops here with a clear reason, since otherwise the tests would fail later on an undefined
    // offer.
    if (!offer) throw new Error('The service offers no portion');
    return { service, app, offers, offer };
  }

  // The second case guards against mixing up members: the request must name usr_family2 and the
  // opened day must be that of the offer, even though the two weeks do not run in step.
  test.each([
    ['the head of the family', 'family'],
    ['a member whose own week began on another day', 'family2'],
  ])('changes with one press of %s, after which the meal is open and the offer gone', async (_, who) => {
    const { service, app, offers, offer } = await openOffer(who);
    app.options().onApplyFamilyTrainingMemberPortion?.(offer);
    await app.press('Применить');
    expect(await told()).toEqual([expect.stringMatching(/^Порция обновлена/)]);
    expect(service.requests(PORTION)).toMatchObject([
      { status: 200, body: { target_user_id: `usr_${who}` } },
    ]);
    expect(app.tab.get().openDay).toMatchObject({ ymd: offer.ymd, focusMealIndex: offer.meal_index });
    expect(offers()).not.toContainEqual(offer);
  });

  // Each status has its own message, but the outcome is the same: the offer stays and the posting
  // key is cleared, so the member can press again.
  test.each([
    [403, 'Пока тестовый режим'],
    [409, 'Приём уже зафиксирован'],
    [500, 'Не удалось применить порцию'],
  ])('refused with %i, it stays on offer', async (status, title) => {
    const { service, app, offers, offer } = await openOffer();
    service.fault(PORTION, { status });
    app.options().onApplyFamilyTrainingMemberPortion?.(offer);
    await app.press('Применить');
    expect(await told()).toEqual([expect.stringContaining(title)]);
    expect(offers()).toContainEqual(offer);
    expect(app.options().familyTrainingMemberPortionPostingKey).toBeNull();
  });
});
