import type { TestService } from '@testing/startService';
import { loggedItems } from '@service/world/foodLog';
import { ownFoodsOf } from '@service/world/ownFoods';
import type { LocalDay } from '@/lib/localDay';
import { mealsOf, openPlanTab, pass, signedIn, TODAY } from '@/plan/state/planTab.fixture';
import type { AddFoodForm } from './addFoodForm';
import { foodAmountPresetForName, foodAmountToGrams } from './foodAmount';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const ADD = 'POST /nutrition/log/item';
const LIBRARY = 'POST /nutrition/food-library/mine';

test.each([
  ['Яйцо', '', '2', 110, 'шт'],
  ['Баклажан', 'eggplant_raw', '150', 150, 'г'],
  ['Перловка отварная', 'pearl_barley_boiled', '180', 180, 'г'],
  ['Шоколад горький', 'dark_chocolate', '20', 20, 'г'],
  ['Сок яблочный', 'apple_juice', '200', 200, 'мл'],
  ['Груши', 'pears', '1,5', 255, 'шт'],
  ['Гречка', 'buckwheat', 'много', 0, 'г'],
  ['Гречка', 'buckwheat', '-5', 0, 'г'],
])('of %s (%s), "%s" is %i g', (name, id, typed, grams, label) => {
  const preset = foodAmountPresetForName(name, id);
  expect([foodAmountToGrams(typed, preset), preset.label]).toEqual([grams, label]);
});

describe('at a meal', () => {
  let service: TestService;
  beforeEach(async () => void (service = await signedIn()));

  async function openLunch() {
    const tab = await openPlanTab();
    const { connectPlanTab } = await import('../connectPlanTab');
    const { createAddFood } = await import('./createAddFood');
    const { createMealConfirmation } = await import('../confirmation/createMealConfirmation');
    const panels = connectPlanTab(tab);
    const addFood = createAddFood(panels);
    const day = tab.row(TODAY);
    const mealIndex = mealsOf(day).findIndex(({ title }) => title === 'Обед');
    const meal = mealsOf(day)[mealIndex]!;
    const lunch = { day, meal, mealIndex, mealSlot: 'lunch', mealTitle: 'Обед' };
    addFood.optionsFor(day).onOpenAddNutrition?.(lunch);
    return {
      ...addFood.actions,
      panels,
      form: addFood.form,
      lunch: { ...lunch, items: (meal.items as []) ?? [] },
      isOpen: () => addFood.optionsFor(day).openAddNutrition,
      error: () => panels.foodLogWork.get().nutritionLogErr,
      confirmation: createMealConfirmation(panels),
      fill: (fields: Partial<AddFoodForm>) => addFood.form.patch({ foodKcal100: '157', ...fields }),
      async submit() {
        void addFood.actions.onSubmitNutritionItem();
        await pass(2000);
      },
    };
  }

  const lunchRows = () =>
    loggedItems(service.member('solo'), TODAY as LocalDay)
      .filter(({ meal_slot }) => meal_slot === 'lunch')
      .map(({ name, grams, confirmed }) => `${name} ${grams}${confirmed ? ' съедено' : ''}`);

  test('what is added by hand is eaten with the meal, and at once when that has been eaten', async () => {
    const app = await openLunch();
    app.fill({ foodName: 'Яйцо', foodGrams: '2' });
    await app.submit();
    expect(app.isOpen()).toBe(false);
    expect(lunchRows()).toEqual(['Яйцо 110']);
    expect(service.requests(ADD)[0]?.body).toMatchObject({
      list_scope: 'plan_day',
      source: 'manual_custom',
      note: '2 шт; 1 яйцо ≈ 55 г',
    });

    app.confirmation.onConfirmMeal(app.lunch);
    await pass(2000);
    expect(lunchRows()).toHaveLength(app.lunch.items.length + 1);
    const { openDay, dayLog } = app.panels.get();
    expect(openDay).toMatchObject({ ymd: TODAY, mode: 'food' });
    expect(openDay?.focusMealSlot).not.toBe('lunch');
    expect(dayLog?.log.items).toHaveLength(app.lunch.items.length + 1);

    const again = await openLunch();
    again.fill({ foodName: 'Яблоко', foodGrams: '1' });
    await again.submit();
    expect(lunchRows()).toContain('Яблоко 140 съедено');
    expect(lunchRows().filter((row) => !row.endsWith('съедено'))).toEqual([]);
  });

  test('a food is kept and logged once, however often the answer is lost', async () => {
    const app = await openLunch();
    app.fill({ foodName: 'Морс', foodGrams: '250', saveFoodToLibrary: true });
    service.fault(ADD, { status: 500 });
    await app.submit();
    expect(app.isOpen()).toBe(true);
    expect(app.error()).toMatch(/500/);

    service.fault(ADD, { lose: 'answer' });
    service.fault('GET /nutrition/log/day', { status: 503, times: 5 });
    await app.submit();
    expect(app.form.get().foodGrams).toBe('250');
    service.clearFaults();
    await app.submit();
    expect(app.isOpen()).toBe(false);
    expect(lunchRows()).toEqual(['Морс 250']);
    expect(ownFoodsOf(service.member('solo'))).toHaveLength(1);
    expect(service.requests(LIBRARY)).toHaveLength(1);
  });

  test('the search waits for the member to stop typing, and a picked food fills the form', async () => {
    const app = await openLunch();
    app.fill({ foodGrams: '100' });
    app.onFoodSearchChange('г');
    app.onFoodSearchChange('гр');
    await pass(200);
    app.onFoodSearchChange('греч');
    await pass(1000);
    expect(service.requests('GET /nutrition/foods/search').map(({ query }) => query.q)).toEqual(['греч']);
    const { foodSearchResults, foodSearchGroups } = app.form.get();
    const food = [...foodSearchResults, ...foodSearchGroups.flatMap(({ variants }) => variants as [])][0]!;
    app.onPickFoodForLog(food);
    expect(app.form.get()).toMatchObject({ foodGrams: '100', foodSearchQ: '', foodSearchGroups: [] });
    await app.submit();
    expect(service.requests(ADD)[0]?.body).toMatchObject({ grams: 100, source: 'manual_database' });
  });

  test('the food goes to the day that the form was opened for', async () => {
    const app = await openLunch();
    app.fill({ foodName: 'Сыр', foodGrams: '30' });
    app.panels.set({ selectedYmd: '2026-03-12' });
    await app.submit();
    expect(lunchRows()).toEqual(['Сыр 30']);
  });
});
