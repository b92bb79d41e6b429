/*
 * Drives the replacement panel against a test service, from the press on a row to the alert and
 * the plan on screen. Most tests open a panel for a signed-in member, press a row, let the
 * candidates load, submit, and then compare the requests sent with the rows shown. Requests can be
 * held back or made to fail, which shows what the screen does before an answer and after a
 * refusal. Later tests work with several places of one food in the week, where calls go out one by
 * one and may break off midway.
 */
import { changeMeals } from '@service/world/plan/planWeeks';
import { readRecord, readRecords } from '@/lib/read';
import {
  mealsOf,
  openPlanTab,
  pass,
  restart,
  SETTLED_MS,
  signedIn,
  TODAY,
} from '@/plan/state/planTab.fixture';
import type { FoodReplacementPress } from '../planTab';

const CANDIDATES = 'GET /nutrition/replacement-candidates';
const REPLACE = 'POST /nutrition/replace-food';
const REPLACE_WEEK = 'POST /nutrition/replace-food-week';
const REPLACE_SHARED = 'POST /family/nutrition/replace-base-food';
const REPLACE_STAND_IN = 'POST /family/nutrition/replace-my-restriction-food';
const REMOVE = 'POST /plan/meal-item/remove/apply';

type Panel = Awaited<ReturnType<typeof openPanel>>;

/**
 * Joins a plan tab, a shopping list and a replacement in the way the tests need them, and can be
 * called again after restart() for a second panel.
 */
async function openPanel() {
  const tab = await openPlanTab();
  const { connectPlanTab } = await import('../connectPlanTab');
  const { createPlanShoppingList } = await import('../list/createPlanShoppingList');
  const { createFoodReplacement, shownCandidatesOf } = await import('./createFoodReplacement');
  const { alerts } = await import('@/platform/alerts');
  const panels = connectPlanTab(tab);
  const shopping = createPlanShoppingList(panels);
  const replacement = createFoodReplacement(panels, shopping);
  // Reads the row of today at each call, so the same helper gives the item before a change and
  // after it.
  const lunchItem = (itemIndex = 0): FoodReplacementPress => {
    const day = tab.row(TODAY);
    const mealIndex = mealsOf(day).findIndex(({ title }) => title === 'Обед');
    const meal = mealsOf(day)[mealIndex]!;
    return { day, meal, mealIndex, item: readRecords(meal.items)[itemIndex]!, itemIndex };
  };
  const shown = () => shownCandidatesOf(replacement.get());
  return { tab, shopping, alerts, replacement, shown, lunchItem, ...replacement.actions };
}

/** By another food, not by the same one in another form. */
async function replaceBest(panel: Panel, more: Partial<FoodReplacementPress> = {}) {
  panel.onReplaceFood({ ...panel.lunchItem(), ...more });
  await pass();
  // Candidates with a replacementKind are passed over; the first of the others is the best ranked.
  const best = panel.shown().find(({ replacementKind }) => !replacementKind);
  panel.onSelectReplacement(best!);
  panel.onSubmitReplacement(best!);
  // Submitted twice on purpose: the second call comes while the first is still running and must
  // send nothing. Tests that count requests rely on this.
  panel.onSubmitReplacement(best!);
  await pass(SETTLED_MS);
  return best!;
}

const shownAlert = ({ alerts }: Panel) => {
  const alert = alerts.current();
  return alert && [alert.title, alert.message];
};

// The last two columns are the week and day set for the member before the panel opens. The third
// row gives a member another week than the second row does.
test.each([
  ['solo', 'in their own plan', 2, 2],
  ['family2', 'in their portion', 2, 2],
  ['family2', 'in their portion, though their own week began on another day,', 1, 5],
])(
  'the food that %s chooses %s stands on the row at once, and after a restart',
  async (who, _, week_index, day_index) => {
    const service = await signedIn(who);
    await service.control('POST /__control/plan/day', { email: who, week_index, day_index });
    const panel = await openPanel();
    const old = panel.lunchItem().item;
    // Taken before the change, to prove at the end that only this member's portion was altered.
    const othersBefore = portionsOfOthers(panel);
    // Holding the plan request keeps the reloaded plan away, so the expectations before the
    // release can be met only by the change made on the spot.
    const answer = service.hold('GET /plan', 'request');
    const food = await replaceBest(panel);
    expect(panel.lunchItem().item).toMatchObject({ food_id: food.id, replaced_from_food_id: old.food_id });
    expect(panel.replacement.get()).toMatchObject({ target: null, errorText: '' });

    // Now the plan from the service arrives and must agree with what was shown in advance.
    answer.release();
    await pass(SETTLED_MS);
    // One request for two submits.
    expect(service.requests(REPLACE)).toHaveLength(1);
    expect(shownAlert(panel)?.[0]).toBe('Продукт заменён');
    expect(panel.lunchItem().item.food_id).toBe(food.id);

    restart();
    // The new panel has nothing left from the first, so the food it shows must have been stored by
    // the service.
    const reopened = await openPanel();
    expect(reopened.lunchItem().item.food_id).toBe(food.id);
    expect(portionsOfOthers(reopened)).toEqual(othersBefore);
  },
);

/**
 * Pairs of food id and grams for each portion of the meal that does not belong to the item's own
 * user, so a change in either shows up.
 */
function portionsOfOthers({ lunchItem }: Panel) {
  const { meal, item } = lunchItem();
  return readRecords(meal.member_portions)
    .filter(({ user_id }) => user_id !== item.user_id)
    .map(({ items }) => readRecords(items).map(({ food_id, grams }) => [food_id, grams]));
}

test('pressing another food drops the late answer for the first; pressing it again closes it', async () => {
  const service = await signedIn();
  const panel = await openPanel();
  // The answer for the first item is held until the second has been opened.
  const first = service.hold(CANDIDATES, 'answer');
  panel.onReplaceFood(panel.lunchItem(0));
  await pass();
  panel.onReplaceFood(panel.lunchItem(1));
  await pass();
  // Remembered before the first answer is let go; equality afterwards shows that it replaced
  // nothing.
  const shown = panel.shown();
  first.release();
  await pass();
  expect(panel.shown()).toEqual(shown);
  expect(panel.replacement.get().target?.itemIndex).toBe(1);

  // The row is open already and the press has no mode, so it closes at once, without waiting.
  panel.onReplaceFood(panel.lunchItem(1));
  expect(panel.replacement.get()).toMatchObject({ target: null, candidates: [] });
});

test('a refused replacement leaves the choice open, with the reason', async () => {
  const service = await signedIn();
  const panel = await openPanel();
  // One refusal with a message in its body; the selected food must survive it, so the member can
  // try again.
  service.fault(REPLACE, { status: 409, body: { detail: { code: 'x', message: 'План изменился.' } } });
  const food = await replaceBest(panel);
  expect(panel.replacement.get()).toMatchObject({ selected: food, work: null });
  // The alert is compared with the state instead of a fixed text: both must give the same reason.
  expect(shownAlert(panel)).toEqual(['Ошибка замены', panel.replacement.get().errorText]);
});

test('a replacement in the week changes every day that has the food', async () => {
  const service = await signedIn();
  const panel = await openPanel();
  const oldId = panel.lunchItem().item.food_id;
  const food = await replaceBest(panel, { mode: 'week' });
  expect(readRecord(service.requests(REPLACE_WEEK)[0]?.body)).toMatchObject({
    old_food_id: oldId,
    auto_week: 1,
  });
  // The count must begin with 1 to 9, so a message that reports zero changes does not pass.
  expect(shownAlert(panel)).toEqual(['Замена применена', expect.stringMatching(/за неделю: [1-9]/)]);
  expect(panel.lunchItem().item.food_id).toBe(food.id);
});

describe('from the list of the week', () => {
  /** A food that no generated menu has. */
  const DAIKON = 'daikon';

  /** The days and meals where it stands. */
  const placesOf = ({ tab }: Panel, foodId: unknown) =>
    tab
      .get()
      .weekRows.flatMap(({ day_index, ymd, meals }) =>
        readRecords(meals).flatMap((meal, meal_index) =>
          readRecords(meal.items).flatMap(({ food_id, grams }, item_index) =>
            food_id === foodId ? [{ day_index, ymd, meal_index, item_index, food_id, grams }] : [],
          ),
        ),
      );
  // Gives "day:meal" texts in the order of the week, one for each item found, so a food that
  // stands twice in a meal appears twice.
  const mealsWith = (panel: Panel, foodId: unknown) =>
    placesOf(panel, foodId).map(({ day_index, meal_index }) => `${day_index}:${meal_index}`);

  // Writes the same three foods into three meals, opens the panel and presses with all places of
  // the first food as sources, so each test starts with a loaded target.
  async function openDaikon() {
    const service = await signedIn();
    const items = [
      { foodId: DAIKON, grams: 100 },
      { foodId: 'lamb_stewed', grams: 120 },
      { foodId: 'spelt_boiled', grams: 200 },
    ];
    // Pairs of day index and meal index, all in the week with index 2.
    const places = [
      [2, 1],
      [2, 2],
      [4, 1],
    ];
    changeMeals(
      service.member('solo'),
      places.map(([dayIndex = 0, mealIndex = 0]) => ({
        place: { weekIndex: 2, dayIndex, mealIndex },
        items,
      })),
    );
    const panel = await openPanel();
    // Checks the preparation itself: without these three places on screen the removals below would
    // prove nothing.
    expect(mealsWith(panel, DAIKON)).toEqual(['2:1', '2:2', '4:1']);
    panel.onReplaceFood({
      ...panel.lunchItem(),
      mode: 'week',
      familySourcesToReplace: placesOf(panel, DAIKON),
    });
    await pass();
    return { service, panel };
  }

  test('a product leaves all its places, the last first', async () => {
    const { service, panel } = await openDaikon();
    panel.onRemoveProduct();
    await pass(SETTLED_MS);
    const sent = service.requests(REMOVE).map(({ body }) => readRecord(body));
    // The reverse of the order in which the places were listed.
    expect(sent.map(({ day_index, meal_index }) => `${day_index}:${meal_index}`)).toEqual([
      '4:1',
      '2:2',
      '2:1',
    ]);
    expect(shownAlert(panel)).toEqual(['Продукт удалён', expect.stringContaining('в неделе: 3.')]);
    expect(mealsWith(panel, DAIKON)).toEqual([]);
  });

  test('when the last of the places has been eaten meanwhile, the others are gone from the screen', async () => {
    const { service, panel } = await openDaikon();
    // Confirms today's lunch, which is the place 2:1 and so the last one to be sent.
    await service.call('solo', 'POST /nutrition/log/meal/confirm', {
      user_id: 'usr_solo',
      ymd: TODAY,
      list_scope: 'plan_day',
      meal_slot: 'lunch',
    });
    panel.onRemoveProduct();
    await pass(SETTLED_MS);
    expect(shownAlert(panel)?.[0]).toBe('Приём уже подтверждён');
    // The calls for 4:1 and 2:2 were accepted before the refusal at 2:1, so just that one still
    // shows the food.
    expect(mealsWith(panel, DAIKON)).toEqual(['2:1']);
    // A `work` left set would make the panel ignore further presses.
    expect(panel.replacement.get().work).toBeNull();
  });

  /** With `failsAt`, the service fails to answer that one of the calls. */
  async function replaceShared(who: string, failsAt?: number) {
    const service = await signedIn(who);
    // `skip` lets that many calls through first: with 1 the first succeeds and the second gets the
    // 500. Zero is a valid number here, hence the comparison with undefined.
    if (failsAt !== undefined) service.fault(REPLACE_SHARED, { status: 500, skip: failsAt, times: 1 });
    const panel = await openPanel();
    // The family's list can be edited only in this view; in another one even the head would be
    // turned away.
    panel.shopping.setViewMode('family');
    // Tomatoes, which the family's lunch shares with other meals of the week.
    const food = panel.lunchItem(4);
    const foodId = food.item.food_id;
    // Days before today are left out, here and in the expectation after the replacement. Plain
    // text comparison relies on ymd sorting by date.
    const places = placesOf(panel, foodId).filter(({ ymd }) => String(ymd) >= TODAY);
    // With a single place, neither the count of calls nor the break midway would be tested.
    expect(places.length).toBeGreaterThan(1);
    await replaceBest(panel, { ...food, mode: 'family_base', familySourcesToReplace: places });
    return { service, panel, places, foodId };
  }

  test('the head replaces shared food at every place', async () => {
    const { service, panel, places, foodId } = await replaceShared('family');
    expect(service.requests(REPLACE_SHARED)).toHaveLength(places.length);
    expect(shownAlert(panel)).toEqual([
      'Семейная замена применена',
      expect.stringContaining(`Заменено частей: ${places.length}`),
    ]);
    // Only places from today on are looked at, as the earlier ones were never sent.
    expect(placesOf(panel, foodId).filter(({ ymd }) => String(ymd) >= TODAY)).toEqual([]);
  });

  test('another member cannot', async () => {
    const { service, panel } = await replaceShared('family2');
    // The refusal comes before the first call, so the service hears nothing of it.
    expect(service.requests(REPLACE_SHARED)).toEqual([]);
    expect(shownAlert(panel)).toEqual([
      'Замена недоступна',
      'Семейный список может редактировать только глава группы.',
    ]);
  });

  test('when a call for one place fails, the places before it have the new food on screen', async () => {
    // The first call is accepted and the second fails, so places[0] must show the new food and
    // places[1] still the old one.
    const { panel, places, foodId } = await replaceShared('family', 1);
    expect(shownAlert(panel)?.[0]).toBe('Ошибка замены');
    expect(panel.replacement.get()).toMatchObject({ work: null, errorText: shownAlert(panel)?.[1] });
    expect(mealsWith(panel, foodId)).not.toContain(`${places[0]?.day_index}:${places[0]?.meal_index}`);
    expect(mealsWith(panel, foodId)).toContain(`${places[1]?.day_index}:${places[1]?.meal_index}`);
  });

  test('a member takes another food for what they must avoid, though their own week began on another day', async () => {
    const service = await signedIn('family2');
    await service.control('POST /__control/plan/day', { email: 'family2', week_index: 1, day_index: 5 });
    const panel = await openPanel();
    // The sources marked as editable by the viewer come from the shopping list, so it has to be
    // loaded before one can be picked.
    await panel.shopping.loadPlanShoppingList();
    const standIn = readRecords(panel.shopping.get().list?.items)
      .flatMap(({ sources }) => readRecords(sources))
      .find(({ ymd, ...source }) => source.member_restriction_editable_by_viewer && String(ymd) >= TODAY)!;
    const food = await replaceBest(panel, {
      item: standIn,
      mode: 'my_family_restriction',
      myFamilyRestrictionSources: [standIn],
    });
    expect(service.requests(REPLACE_STAND_IN)).toHaveLength(1);
    expect(shownAlert(panel)).toEqual(['Замена применена', 'Обновлено позиций: 1.']);
    // The old food must be gone from that very meal; it may still stand elsewhere in the week.
    expect(mealsWith(panel, standIn.plan_food_id)).not.toContain(
      `${standIn.day_index}:${standIn.meal_index}`,
    );
    expect(food.id).not.toBe(standIn.plan_food_id);
  });
});
