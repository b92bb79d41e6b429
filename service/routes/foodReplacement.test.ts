/*
 * Tests swapping one food for another in the plan, in a single meal or over a week, together with
 * the candidates offered for it. Before each test the lunches of days 2 and 4 in week 2 are set to
 * the same known foods, so the expected grams and counts do not depend on the generated menu.
 * `replace` swaps in the lunch of day 2, `replaceWeek` in the whole week, and the results are
 * mostly read back from the plan rather than taken from the answer alone.
 */
import { startService, type TestService } from '@testing/startService';
import { dietAllows, dietAvoiding } from '../world/foods/diet';
import { foodById } from '../world/foods/foods';
import { substitutesFor } from '../world/foods/substitutes';
import { COURSES, STAND_INS } from '../world/plan/dishes';
import { changeMeals } from '../world/plan/planWeeks';
import { itemsOf, NOW, readPlan, saveProfile } from './plan.fixture';

let service: TestService;

/** Foods that no generated menu has, so that the tests know where they stand. */
const LUNCH = [
  { foodId: 'lamb_stewed', grams: 120 },
  { foodId: 'spelt_boiled', grams: 200 },
  { foodId: 'daikon', grams: 100 },
];

beforeEach(() => {
  service = startService({ now: NOW });
  // Week 2 starts on 2025-03-17, so day 2 is the 19th, the date that `confirmLunch` eats. Day 4
  // holds the same lunch and stays open for a change.
  const lunches = [2, 4].map((dayIndex) => ({
    place: { weekIndex: 2, dayIndex, mealIndex: 1 },
    items: LUNCH,
  }));
  changeMeals(service.member(), lunches);
});

/**
 * The request id is the same for every swap on purpose: the service must not take it as the sign
 * of a repeat.
 */
const swap = (from: string, to: string) => ({
  request_id: 'food_replace:plan:week',
  plan_id: 'mobile_week_plan',
  week_key: null,
  old_food_id: from,
  new_food_id: to,
});

const replace = (from: string, to: string, more?: object) =>
  service.call('solo', 'POST /nutrition/replace-food', {
    ...swap(from, to),
    day_index: 2,
    meal_id: 'Обед',
    old_grams: 120,
    selected_variant_id: null,
    reason: 'user_selected_replacement',
    ...more,
  });

const replaceWeek = (from: string, to: string) =>
  service.call('solo', 'POST /nutrition/replace-food-week', {
    ...swap(from, to),
    weight_kg: '82',
    week_index: 0,
    auto_week: 1,
    reason: 'user_selected_week_replacement',
  });

const confirmLunch = () =>
  service.call('solo', 'POST /nutrition/log/meal/confirm', {
    user_id: 'usr_solo',
    ymd: '2025-03-19',
    list_scope: 'plan_day',
    meal_slot: 'lunch',
  });

const lunchOf = async (dayIndex: number) => (await readPlan(service)).week_plan[dayIndex]?.meals[1];
const foodsAtLunch = async (dayIndex: number) => (await lunchOf(dayIndex))?.items.map((item) => item.food_id);

test('every food of the menus has three substitutes, whatever one diet flag excludes', () => {
  // `extras` goes in unspread, as one more list beside the dishes, and `flat` then brings all of
  // them down to plain food ids.
  const courses = Object.values(COURSES).flatMap(({ dishes, reserve, extras }) => [
    ...dishes,
    ...reserve,
    extras,
  ]);
  const foods = [...new Set([...courses.flat(2), ...STAND_INS])].map(foodById);
  for (const avoided of ['', 'gluten', 'dairy', 'vegetarian', 'nuts']) {
    const diet = dietAvoiding([avoided]);
    // A food that the diet itself excludes is skipped, since a menu for that diet would not
    // contain it.
    const lacking = foods.filter((food) => dietAllows(diet, food) && substitutesFor(food, diet).length < 3);
    expect(lacking.map((food) => food.id)).toEqual([]);
  }
});

test('candidates respect the profile, have a form to buy, and name the grams that a swap then gives', async () => {
  await saveProfile(service, 'solo', { dietary: { noPork: true } });
  const candidates = (id: string) =>
    service.call('solo', `GET /nutrition/replacement-candidates?old_food_id=${id}&old_grams=120`);
  const { items } = (await candidates('lamb_stewed')).body;
  for (const item of items) {
    expect(foodById(item.id).contains).not.toContain('pork');
    expect(item.variant_group.variants[0].state).toMatch(/raw|dry/);
  }
  const { calculation } = (await replace('lamb_stewed', items[0].id)).body;
  // Candidates were asked for with 120 g, the amount of lamb in the lunch, so the promised grams
  // must equal what the swap really gives.
  expect(calculation.new_grams).toBe(items[0].suggested_grams);
  // An id outside the catalogue gives an empty list, not an error.
  expect((await candidates('manual_food_1')).body.items).toEqual([]);
});

test('a swap keeps the protein, shows in the next plan, and is told from its repeat by the plan alone', async () => {
  const before = await lunchOf(2);
  const revision = service.member().personalRevision;
  const first = await replace('lamb_stewed', 'carp_baked');
  // By now the lamb is gone from the meal. The repeat still gets the first answer, and the
  // revision has risen by one, not two.
  const repeat = await replace('lamb_stewed', 'carp_baked');

  const after = await lunchOf(2);
  expect(after?.items[0]).toMatchObject({
    food_id: 'carp_baked',
    grams: 150,
    replaced_from_food_id: 'lamb_stewed',
  });
  // Protein is what the swap preserves: 120 g of lamb become 150 g of carp, and the meal's protein
  // stays about the same.
  expect(after?.totals.p).toBeCloseTo(before?.totals.p ?? 0, 0);
  expect([repeat.body, service.member().personalRevision]).toEqual([first.body, revision + 1]);

  // The meal is addressed by its position here and by its slot in the next call. That last swap
  // equals the very first one, yet it is carried out, because the lamb is back in the plan: three
  // changes in all.
  await replace('carp_baked', 'lamb_stewed', { meal_id: 'meal_1' });
  await replace('lamb_stewed', 'carp_baked', { meal_id: 'lunch', week_key: '2025-03-17' });
  expect([(await foodsAtLunch(2))?.[0], service.member().personalRevision]).toEqual([
    'carp_baked',
    revision + 3,
  ]);
});

test('a swap for a food that the meal has already leaves it there once', async () => {
  await replace('daikon', 'spelt_boiled');
  // The daikon becomes 100 g of spelt, which joins the 200 g already there as one item of 300 g.
  expect((await lunchOf(2))?.items).toMatchObject([{ grams: 120 }, { food_id: 'spelt_boiled', grams: 300 }]);
});

test('a swap for the week names bought foods, puts cooked ones on the plate and spares an eaten meal', async () => {
  // Eating the lunch of day 2 first leaves day 4 as the only one that may change. Hence one
  // replacement out of two sources.
  await confirmLunch();
  const first = await replaceWeek('spelt_dry', 'sweet_potato_raw');
  // The request names the dry and the raw form, but the meals hold cooked food: boiled spelt is
  // found and baked sweet potato put in its place.
  expect(first.body).toMatchObject({
    replacements_count: 1,
    sources_count: 2,
    replacements: [{ day_index: 4, meal_id: 'Обед', new_food_id: 'sweet_potato_baked' }],
  });
  expect([(await foodsAtLunch(2))?.[1], (await foodsAtLunch(4))?.[1]]).toEqual([
    'spelt_boiled',
    'sweet_potato_baked',
  ]);
  expect((await replaceWeek('spelt_dry', 'sweet_potato_raw')).body).toEqual(first.body);
});

test('a swap outlasts a rebuilt menu, unless the profile now excludes its food', async () => {
  await replace('lamb_stewed', 'carp_baked');
  // Another number of meals makes the menu be built anew, and the swap has to be applied to the
  // new one.
  await saveProfile(service, 'solo', { nutrition_preferences: { meals_per_day: 5 } });
  expect(await foodsAtLunch(2)).toContain('carp_baked');
  await saveProfile(service, 'solo', { dietary: { allergies: ['рыба'] } });
  expect(itemsOf(await readPlan(service)).map((item) => item.food_id)).not.toContain('carp_baked');
});

// Attempts are functions because the service they call exists only once `beforeEach` has run.
test.each([
  ['old_food_not_in_plan', () => replace('duck_baked', 'carp_baked')],
  ['food_not_found', () => replace('lamb_stewed', 'unicorn')],
  ['food_not_allowed', () => replace('lamb_stewed', 'pork_neck_baked')],
  ['meal_not_found', () => replace('lamb_stewed', 'carp_baked', { meal_id: 'Обед 2' })],
  ['plan_week_not_found', () => replace('lamb_stewed', 'carp_baked', { week_key: '2025-03-18' })],
  ['meal_already_confirmed', () => confirmLunch().then(() => replace('lamb_stewed', 'carp_baked'))],
])('a swap that is refused with %s changes nothing', async (code, attempt) => {
  // Needed for the pork case, which is refused only because of this profile. The plan is read
  // afterwards, so that the profile's own effect is not taken for a change made by the swap.
  await saveProfile(service, 'solo', { dietary: { noPork: true } });
  const before = await readPlan(service);
  expect((await attempt()).body.detail.code).toBe(code);
  expect(await readPlan(service)).toEqual(before);
});
