/*
 * Exercises the meal screen's logic against a test service and a fake clock, without rendering
 * anything. The first group opens a meal source from route parameters and checks how log, draft
 * and snapshot combine; the second checks when insights are asked for and how they are reused. The
 * last tests cover the metrics and the choice of a tapped row. Each test starts with a new service
 * and a fresh sign-in.
 */
import { addNutritionLogItem, confirmNutritionMeal } from '@/lib/nutrition/dayLogClient';
import { pieOn, TODAY } from '@/lib/nutrition/foodLog.fixture';
import { getPlanMealDraft, publishPlanMealDraft } from '@/lib/planMeals/drafts/planMealDraftStore';
import type { JsonRecord } from '@/lib/read';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createMealInsights } from './createMealInsights';
import { createMealSource } from './createMealSource';
import { readMealAddress } from './mealAddress';
import { productsOf, tappedProduct } from './mealItems';
import { mealMetrics, productMetrics } from './mealMetrics';

const LOG = 'GET /nutrition/log/day';
const INSIGHTS = 'POST /nutrition/food-insights/batch';
/**
 * The round 100 kcal makes the sums easy: 200 g of rice is 200 kcal, and 300 g of lemonade is 300.
 */
const PER100 = { kcal: 100, protein: 5, fat: 2, carbs: 15 };
const RICE = { food_id: 'rice_boiled', name: 'Рис', grams: 200, per100: PER100 };
const LEMONADE = { food_id: 'lemonade', name: 'Лимонад', grams: 300, per100: PER100 };
/**
 * Has to equal the query that the meal source builds for the signed-in member's planned lunch, or
 * the source would not see the published draft.
 */
const LUNCH = { userId: 'usr_solo', ymd: TODAY, listScope: 'plan_day', mealSlot: 'lunch' };

let service: TestService;

/**
 * The async variant also lets pending promises run between timers, so chained requests can finish
 * within this second.
 */
const settle = () => jest.advanceTimersByTimeAsync(1000);

beforeEach(async () => {
  jest.useFakeTimers({ now: new Date(`${TODAY}T12:00:00`) });
  service = startService();
  await signOut();
  await signIn(service);
});

describe('what a meal holds', () => {
  const stops: (() => void)[] = [];
  // `splice(0)` empties the list as it goes, so a source is not stopped again after a later test.
  afterEach(() => stops.splice(0).forEach((stop) => stop()));

  async function open(route: JsonRecord = {}) {
    const meal = createMealSource(readMealAddress({ ymd: TODAY, meal_slot: 'lunch', ...route }));
    stops.push(meal.stop);
    // Time moves while `load` is pending: awaiting `load` first would hang if a request waited on
    // the fake clock.
    await Promise.all([meal.load(), settle()]);
    return { ...meal, names: () => meal.get().products?.map(({ name }) => name) };
  }

  // The salt weighs 0 g, so the snapshot's reader drops it and no test should list it.
  const withRice = { items_snapshot: encodeURIComponent(JSON.stringify([RICE, { name: 'Соль', grams: 0 }])) };

  // An emptied draft still hides the rice. A draft without nutrition figures counts only when it
  // is marked dirty; otherwise the snapshot is used.
  test.each([
    ['no draft', null, ['Рис']],
    ['a draft', { items: [LEMONADE, { ...RICE, state: 'removed' }] }, ['Лимонад']],
    ['an emptied draft', { items: [] }, []],
    ['an untouched draft without figures', { items: [{ name: 'Щи', grams: 90 }], dirty: false }, ['Рис']],
    ['an edited draft without figures', { items: [{ name: 'Щи', grams: 90 }], dirty: true }, ['Щи']],
  ])('with %s, followed by what was added by hand', async (_, draft, names) => {
    await addNutritionLogItem({ ...pieOn(TODAY), list_scope: 'plan_day' });
    // Without the planned list's scope this entry belongs to another list, so it must not appear
    // among the names.
    await addNutritionLogItem({ ...pieOn(TODAY), name: 'Из другого списка' });
    const meal = await open(withRice);
    // Published after loading, so the names are right only if the source follows the draft store.
    if (draft) publishPlanMealDraft({ query: LUNCH, ...draft });
    expect(meal.names()).toEqual([...names, 'Бабушкин пирог']);
  });

  test('an eaten meal shows what was eaten, and its draft goes once the service has said so', async () => {
    const place = { user_id: 'usr_solo', ymd: TODAY, list_scope: 'plan_day', meal_slot: 'lunch' } as const;
    await addNutritionLogItem({ ...pieOn(TODAY), ...place });
    await confirmNutritionMeal(place);
    // This first opening leaves the confirmed log held on the device, and the failed load below
    // has to fall back on it.
    await open();
    publishPlanMealDraft({ query: LUNCH, items: [LEMONADE] });

    service.fault(LOG, { status: 404 });
    const meal = await open(withRice);
    expect(meal.names()).toEqual(['Бабушкин пирог']);
    expect(meal.get().load.kind).toBe('failed');
    // The held log already shows the meal as eaten, but the draft is cleared only after a
    // successful fetch.
    expect(getPlanMealDraft(LUNCH)).not.toBeNull();

    await meal.load();
    expect(getPlanMealDraft(LUNCH)).toBeNull();
  });

  // The snapshot is passed too, but it counts for the planned list alone, so the rice stays out.
  test('a breakfast is listed as the first meal of a day of two', async () => {
    await addNutritionLogItem({ ...pieOn(TODAY), meal_slot: 'breakfast' });
    const meal = await open({ list_scope: 'ration_builder', meal_slot: 'first_main_meal', ...withRice });
    expect(meal.names()).toEqual(['Бабушкин пирог']);
  });

  // With nothing held, `products` stays null after the failure. Once the day has been read and
  // holds nothing, it becomes an empty list.
  test('a meal whose log cannot be read is unknown, not empty', async () => {
    service.fault(LOG, { status: 404 });
    const meal = await open({ list_scope: 'ration_builder' });
    expect(meal.get()).toMatchObject({ products: null, load: { kind: 'failed' } });
    await meal.load();
    expect(meal.names()).toEqual([]);
  });

  test("a link does not open another member's draft", async () => {
    const draft = publishPlanMealDraft({ query: { ...LUNCH, userId: 'usr_ward' }, items: [LEMONADE] });
    // Once with the other member's id in the address and once with the draft id alone. The
    // signed-in member comes first in both cases, so the foreign draft is not shown and the log is
    // not requested for its owner.
    for (const user_id of ['usr_ward', '']) {
      expect((await open({ user_id, draft_id: draft?.draft_id })).names()).toEqual([]);
    }
    expect(JSON.stringify(service.requests(LOG))).not.toContain('usr_ward');
  });
});

describe('insights', () => {
  const meal = productsOf([RICE, LEMONADE]);

  function open() {
    const reading = createMealInsights({
      ymd: TODAY,
      meal_slot: 'lunch',
      meal_title: 'Обед',
      source: 'autoplan',
    });
    async function show(products = meal, openKey = '') {
      reading.show(products, openKey);
      await settle();
      return reading.get();
    }
    // `show` waits for the answer; `showAtOnce` leaves the request in flight so that a test can
    // overtake it.
    return { ...reading, show, showAtOnce: reading.show };
  }

  test('each composition is asked about once, and a late answer is not taken for the new one', async () => {
    const { show, showAtOnce } = open();
    const withLemonade = (await show()).mealResponse;
    expect(withLemonade?.reasons).toContain('жидкие углеводы');
    // The lemonade already has its insight, so opening it costs no request.
    await show(meal, 'lemonade');

    service.fault(INSIGHTS, { delayMs: 500 });
    showAtOnce(productsOf([RICE, { ...LEMONADE, grams: 50 }]), '');
    await jest.advanceTimersByTimeAsync(10);
    expect((await show(productsOf([RICE]))).mealResponse?.reasons).toEqual([]);
    expect((await show()).mealResponse).toBe(withLemonade);
    // The full meal, the 50 g variant that was overtaken, and the rice alone. Going back to the
    // full meal reuses the stored response, hence the same object.
    expect(service.attempts(INSIGHTS)).toHaveLength(3);
  });

  test('a food that gets no insight is asked for once more, however often it is opened', async () => {
    // The first position, the rice, is blanked in each reply, so repeating the request cannot
    // help.
    service.tamper<{ items: unknown[] }>(INSIGHTS, (reply) => ({ ...reply, items: [null, reply.items[1]] }), {
      times: 100,
    });
    const { show, get } = open();
    for (let time = 0; time < 5; time += 1) {
      await show(meal, 'rice_boiled');
      await show();
    }
    // One request for the meal and one more for the opened rice. After that the rice is remembered
    // as asked again, and neither reopening nor closing it sends anything.
    expect(service.requests(INSIGHTS)).toHaveLength(2);
    expect([...get().insights.keys()]).toEqual(['lemonade']);
  });

  test('after a failure only opening a food asks again', async () => {
    service.fault(INSIGHTS, { status: 500, body: { detail: { code: 'reader_down' } } });
    const { show } = open();
    expect((await show()).request).toEqual({ kind: 'failed', text: 'food insights 500: reader_down' });
    // A new array with the same foods and grams has the same signature, so it counts as the same
    // meal and is not asked about again.
    await show(productsOf([RICE, LEMONADE]));
    expect(service.requests(INSIGHTS)).toHaveLength(1);
    expect((await show(meal, 'lemonade')).mealResponse).not.toBeNull();
  });

  // Own sugar above zero wins: 1.2 g per 100 g gives 2.4 g in 200 g. An own 0 yields to the
  // insight's 2.5, which gives 5 g. An unreadable insight, or no figure on either side, leaves the
  // amount null instead of 0.
  test.each([
    [0, { per100: '2,5' }, 5],
    [1.2, { per100: 2.5 }, 2.4],
    [0, null, 0],
    [undefined, {}, 0],
    [undefined, { per100: 'много' }, null],
    [null, null, null],
  ])('own sugar %p and an insight of %j give %p g in 200 g', async (sugar_g, told, amount) => {
    const micronutrients = told ? [{ nutrient_id: 'sugar_g', ...told }] : [];
    service.tamper(INSIGHTS, () => ({ items: [{ micronutrients }] }));
    const products = productsOf([{ ...RICE, per100: { ...PER100, sugar_g } }]);
    const { insights } = await open().show(products);
    expect(mealMetrics(products, insights, 650).sugar_g.value).toBe(amount);
  });
});

test('a meal is set against its references, and a product against the meal', () => {
  const products = productsOf([RICE, LEMONADE]);
  const targets = (kcal: number) =>
    Object.values(mealMetrics(products, new Map(), kcal)).map(({ target }) => target);
  expect(targets(650).slice(0, 4)).toEqual([650, 39, 22, 75]);
  // References do not shrink in proportion: 39 at 650 kcal would be 6 at 100, yet 10 is expected.
  expect(targets(100).slice(0, 4)).toEqual([100, 10, 8, 15]);
  // The rice's 200 kcal is set against the 500 kcal that the meal holds, not against the 650 it
  // aims at.
  expect(productMetrics(products[0]!, mealMetrics(products, new Map(), 650))[0]).toMatchObject({
    value: 200,
    target: 500,
  });
});

// Rice stands in rows 0 and 2. The position counts only if that row matches the key, so rice at 1
// falls back to the first rice. A key that matches nothing leaves the choice to the position, and
// without one there is no product.
test.each([
  ['Лимонад', null, 1],
  ['rice_boiled', 2, 2],
  ['rice_boiled', 1, 0],
  ['gone', 1, 1],
  ['gone', null, undefined],
])('a tap on "%s" at %p opens the row %p', (key, position, row) => {
  const products = productsOf([RICE, LEMONADE, RICE]);
  expect(tappedProduct(products, key, position)).toBe(row === undefined ? undefined : products[row]);
});
