/*
 * Runs meal confirmation and the meal detail against a test service and a real plan tab, with the
 * router mocked. openDay connects the panels to an opened tab and builds the meals of one date in
 * the shape the two handlers take. The tests then set a fault or alter a meal, call a handler and
 * look at the alert, the tab's state, the service's world or the route.
 */
import type { TestService } from '@testing/startService';
import { isMealConfirmed } from '@service/world/foodLog';
import type { LocalDay } from '@/lib/localDay';
import { readRecords } from '@/lib/read';
import { mealsOf, openPlanTab, pass, signedIn, TODAY, TOMORROW } from '@/plan/state/planTab.fixture';
import { mealSlotForMeal } from '@/plan/mealOrder';

// The mock keeps navigation from happening and records the params for the last test.
jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const CONFIRM = 'POST /nutrition/log/meal/confirm';

let service: TestService;
// Each test gets a newly signed-in service, so faults and eaten meals do not carry over.
beforeEach(async () => void (service = await signedIn()));

async function openDay(ymd = TODAY) {
  const tab = await openPlanTab();
  const { connectPlanTab } = await import('../connectPlanTab');
  const { createMealConfirmation } = await import('./createMealConfirmation');
  const { alerts } = await import('@/platform/alerts');
  const panels = connectPlanTab(tab);
  const { onConfirmMeal, onOpenMealDetail } = createMealConfirmation(panels);
  const day = tab.row(ymd);
  const meals = mealsOf(day).map((meal, mealIndex) => ({
    day,
    meal,
    mealIndex,
    mealSlot: mealSlotForMeal(meal, mealIndex),
    mealTitle: String(meal.title),
    items: readRecords(meal.items),
  }));
  return {
    panels,
    meals,
    alertTitle: () => alerts.current()?.title,
    onOpenMealDetail,
    async confirm(meal: (typeof meals)[number]) {
      onConfirmMeal(meal);
      // onConfirmMeal returns nothing to await, so the test lets time pass until the requests have
      // settled.
      await pass(2000);
    },
  };
}

test('a meal is eaten though nothing can be read afterwards, and the next open one comes into focus', async () => {
  const { meals, confirm, panels, alertTitle } = await openDay();
  // The confirmation itself succeeds and just the reading of the day fails, which leaves the
  // answer's own log to choose the next meal from.
  service.fault('GET /nutrition/log/day', { status: 503, times: 9 });
  // Nothing is left after the last meal, so the search for an open one has to come round to index
  // 0.
  const last = meals.at(-1)!;
  await confirm(last);
  expect(isMealConfirmed(service.member('solo'), TODAY as LocalDay, last.mealSlot as 'dinner')).toBe(true);
  expect(alertTitle()).toBe('Разбор дня открыт');
  expect(panels.get().openDay).toMatchObject({ ymd: TODAY, focusMealIndex: 0 });
  expect(panels.foodLogWork.get().nutritionConfirmingMealKey).toBeNull();
});

// The case for tomorrow sets no fault, so its refusal does not depend on an injected status. The
// 500 has no refusal text of its own and falls through to the general title.
test.each([
  ['is of tomorrow', TOMORROW, undefined, 'Это будущий день'],
  ['was eaten from another list', TODAY, 409, 'Нужно выбрать один вариант'],
  ['meets a broken service', TODAY, 500, 'Не удалось подтвердить приём'],
])('a meal that %s is not confirmed', async (_, ymd, status, title) => {
  const { meals, confirm, panels, alertTitle } = await openDay(ymd);
  if (status) service.fault(CONFIRM, { status });
  await confirm(meals[0]!);
  expect(alertTitle()).toBe(title);
  // The key is free again after a refusal, so the member can try once more.
  expect(panels.foodLogWork.get().nutritionConfirmingMealKey).toBeNull();
});

test('a meal whose foods have no weight is not sent', async () => {
  const { meals, confirm, alertTitle } = await openDay();
  // The rice has no grams, so the snapshot is empty and the handler returns before any request.
  await confirm({ ...meals[0]!, items: [{ id: 'rice', name: 'Рис' }] });
  expect(alertTitle()).toBe('Пока нечего подтверждать');
  expect(service.requests(CONFIRM)).toEqual([]);
});

test("the detail opens with the meal's foods, and counts their energy where the plan sets no target", async () => {
  const { meals, onOpenMealDetail } = await openDay();
  const egg = { id: 'log_1', food_id: 'egg', name: 'Яйцо', grams: 100, per100: { kcal: 157 } };
  const meal = { title: 'Обед' };
  // Neither the day nor the meal states a target. The meal falls back to its foods, 100 g at 157
  // kcal per 100 g, hence '157'; the day has no such fallback and stays '0'. The empty day also
  // makes the date come from the tab.
  onOpenMealDetail({ ...meals[0]!, day: {}, meal, items: [egg], initialFoodKey: 'egg', initialItemIndex: 0 });
  const { router } = await import('expo-router');
  expect(jest.mocked(router.push).mock.lastCall?.[0]).toMatchObject({
    pathname: '/plan/meal-detail',
    params: {
      ymd: TODAY,
      meal_target_kcal: '157',
      day_target_kcal: '0',
      initial_food_key: 'egg',
      initial_item_index: '0',
      draft_id: '',
    },
  });
});
