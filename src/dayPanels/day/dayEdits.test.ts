/*
 * Drives the grams editor and the removal of a logged food through a connected plan tab, with the
 * fixture's service answering. `openDay` signs in, opens the tab and builds both features on the
 * same panels; `saveGrams` goes through one edit from opening to submitting. The submits are not
 * awaited, so `pass(SETTLED_MS)` has to run before the requests, alerts and state are checked.
 */
import { mealSlotForMeal } from '@/plan/mealOrder';
import { mealsOf, openPlanTab, pass, SETTLED_MS, signedIn, TODAY } from '@/plan/state/planTab.fixture';
import { readRecords } from '@/lib/read';

const APPLY = 'POST /plan/meal-item/grams/apply';
const REMOVE = 'DELETE /nutrition/log/item';

async function openDay(who = 'solo') {
  const service = await signedIn(who);
  const tab = await openPlanTab();
  const { connectPlanTab } = await import('../connectPlanTab');
  const { createMealItemGramsEdit } = await import('./createMealItemGramsEdit');
  const { createFoodRemoval } = await import('./createFoodRemoval');
  const { alerts } = await import('@/platform/alerts');
  const panels = connectPlanTab(tab);
  // Reads the row anew at each call, so after a save it returns the new grams. It takes the last
  // meal of the day and its first food.
  const dinner = () => {
    const meals = mealsOf(tab.row(TODAY));
    const mealIndex = meals.length - 1;
    const meal = meals[mealIndex]!;
    const item = readRecords(meal.items)[0]!;
    const mealSlot = mealSlotForMeal(meal, mealIndex);
    return { day: tab.row(TODAY), meal, mealIndex, mealSlot, mealTitle: '', item, itemIndex: 0 };
  };
  const edit = createMealItemGramsEdit(panels);
  return { service, tab, panels, alerts, dinner, edit, removeNutritionItem: createFoodRemoval(panels) };
}

async function saveGrams({ edit, dinner }: Awaited<ReturnType<typeof openDay>>, grams: string) {
  edit.openMealItemGramsEdit(dinner());
  edit.onGramsChange(grams);
  void edit.submitMealItemGramsEdit();
  // The repeated press must be ignored while the first is saving, which is why one request is
  // expected later.
  void edit.submitMealItemGramsEdit();
  await pass(SETTLED_MS);
}

test.each(['solo', 'family'])(
  'the portion of %s changes on the row, though the day cannot be read afterwards',
  async (who) => {
    const day = await openDay(who);
    // The log is read again after the write. Its failure must neither bring an error into the
    // sheet nor keep it open.
    day.service.fault('GET /nutrition/log/day', { status: 503, times: 9 });
    expect(day.tab.get().isFamilyView).toBe(who === 'family');
    await saveGrams(day, '123,5');
    expect(day.service.requests(APPLY)).toHaveLength(1);
    expect(day.edit.get()).toMatchObject({ isOpen: false, isSaving: false, errorText: '' });
    expect(day.dinner().item.grams).toBe(123.5);
    expect(day.tab.get().openDay).toMatchObject({ ymd: TODAY, focusMealIndex: day.dinner().mealIndex });
  },
);

// The last column is the alert's title. Where it is undefined, the error is expected in the sheet
// and the plan is not loaded again; where it is given, the reverse holds.
test.each([
  ['the meal has been eaten', 409, 'meal_already_confirmed', 'Приём уже подтверждён'],
  ['the plan has changed', 409, 'grams_edit_item_changed', 'План уже изменился'],
  ['the service is broken', 500, 'oops', undefined],
])('when %s, the typed grams stay in the open editor', async (_, status, code, title) => {
  const day = await openDay();
  day.service.fault(APPLY, { status, body: { detail: { code } } });
  const loads = day.service.requests('GET /plan').length;
  await saveGrams(day, '99');
  expect(day.alerts.current()?.title).toBe(title);
  expect(day.edit.get()).toMatchObject({ isOpen: true, isSaving: false, gramsText: '99' });
  expect(day.edit.get().errorText === '').toBe(Boolean(title));
  expect(day.service.requests('GET /plan').length > loads).toBe(Boolean(title));
});

test('a portion that was changed meanwhile, on another phone, can be changed again at once', async () => {
  const day = await openDay();
  day.edit.openMealItemGramsEdit(day.dinner());
  const { createMealItemGramsEdit } = await import('./createMealItemGramsEdit');
  // A second editor on the same panels plays the other phone. The first one keeps the old grams in
  // its target.
  await saveGrams({ ...day, edit: createMealItemGramsEdit(day.panels) }, '80');

  // The first press is refused but renews the target, so the second, with the same 90, goes
  // through without an alert.
  for (const title of ['План уже изменился', undefined]) {
    day.alerts.clear();
    day.edit.onGramsChange('90');
    void day.edit.submitMealItemGramsEdit();
    await pass(SETTLED_MS);
    expect(day.alerts.current()?.title).toBe(title);
  }
  expect(day.dinner().item.grams).toBe(90);
});

test('no amount is not sent', async () => {
  const day = await openDay();
  await saveGrams(day, '0');
  expect(day.edit.get().errorText).toBe('Введите граммы больше нуля.');
  expect(day.service.requests(APPLY)).toEqual([]);
});

test.each([
  ['goes', {}, 0, ''],
  ['stays when the service refuses', { status: 500 }, 1, expect.stringMatching(/./)],
])('a food added by hand %s', async (_, fault, left, error) => {
  const day = await openDay();
  const place = { user_id: 'usr_solo', ymd: TODAY, list_scope: 'plan_day' };
  await day.service.call('solo', 'POST /nutrition/log/item', {
    ...place,
    food_id: null,
    name: 'Яйцо',
    grams: 55,
    source: 'manual',
    meal_slot: 'dinner',
    note: null,
    per100_override: { kcal: 157, protein: 12.7, fat: 11.5, carbs: 0.7 },
  });
  // The food went straight to the service, so the tab has to load the log before it can show the
  // row.
  await day.panels.reloadPlanDayLog();
  const added = () => readRecords(day.tab.get().dayLog?.log.items).filter(({ name }) => name === 'Яйцо');
  expect(added()).toHaveLength(1);

  if ('status' in fault) day.service.fault(REMOVE, fault);
  void day.removeNutritionItem(String(added()[0]!.id));
  await pass(SETTLED_MS);
  expect(added()).toHaveLength(left);
  expect(day.panels.foodLogWork.get()).toMatchObject({ nutritionPosting: false, nutritionLogErr: error });
});
