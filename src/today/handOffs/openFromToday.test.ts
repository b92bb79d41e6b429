import { router } from 'expo-router';
import { FAMILY_PENDING, withFamilyNutritionPendingPlan } from '@/lib/family/familyPendingPlan';
import { getNutritionDaySnapshot } from '@/lib/nutrition/nutritionDaySnapshot';
import { todayDayOf } from '@/lib/plan/todayDay';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import type { ShownDay } from '../shownDay';
import { todayNutritionSummary } from '../todayNutrition';
import { autoPlanParams } from './autoPlanParams';
import { openDayNutrition, openRationBuilder, openTodayAutoPlan, openTodayPlan } from './openFromToday';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const YMD = '2025-03-12';
const RICE = { food_id: 'rice', name: 'Рис', grams: 150, per100: { kcal: 130, p: 3, f: 0, c: 28 } };
const MEALS = [
  { title: 'Обед', items: [RICE, { amount_g: 20 }, { name: 'Соль' }] },
  { title: 'Завтрак', target_kcal: 420.4, items: [RICE] },
  { title: 'Ужин', items: [] },
];
const PLAN = { server_today_ymd: YMD, week_plan: [{ ymd: YMD, day_index: 2, meals: MEALS }] };

function atNoon(plan: PlanPayload): ShownDay {
  const todayDay = todayDayOf(plan);
  return {
    userId: 'anna',
    ymd: YMD,
    plan,
    todayDay,
    planDayNumber: 0,
    nutritionSummary: todayNutritionSummary(todayDay, 12),
    macroTargets: { kcal: 1834.5, protein: 95.46, fat: 0, carbs: 210 },
    log: { items: [] },
  };
}

function familyDay(shadow: unknown) {
  return atNoon({
    ...PLAN,
    week_plan: PLAN.week_plan.map((day) => ({ ...day, family_effective_today: true })),
    week_index: 3,
    week_start_ymd: '2025-03-10',
    family_effective_context: { family_id: 'f', viewer_user_id: 'anna' },
    remaining_day_plan_shadow: shadow,
  });
}

const push = jest.mocked(router.push);
const opened = () => push.mock.calls.map(([href]) => href);
const tabs = { navigate: jest.fn() };
const openedInPlan = () => tabs.navigate.mock.calls.map(([, { screen, params }]) => ({ screen, params }));
const json = (text = '') => JSON.parse(text);

beforeEach(() => jest.clearAllMocks());

test('the workout opens the plan on today in training mode', () => {
  openTodayPlan(tabs, atNoon(PLAN));
  expect(openedInPlan()).toEqual([
    { screen: 'index', params: { openYmd: YMD, openMode: 'training', openTraining: '1' } },
  ]);
});

test("the builder opens on the meal of the moment, and on today's breakfast while the family's menu is not ready", () => {
  openRationBuilder(tabs, atNoon(PLAN));
  openRationBuilder(tabs, atNoon(withFamilyNutritionPendingPlan(PLAN, FAMILY_PENDING.mismatch)));
  expect(openedInPlan()).toEqual(
    ['lunch', 'breakfast'].map((open_slot) => ({
      screen: 'ration-builder',
      params: { ymd: YMD, open_slot },
    })),
  );
});

test('the breakdown finds the day waiting and gets the targets unrounded; a foreign log or a guest hands over nothing', () => {
  const day = atNoon(PLAN);
  openDayNutrition({ ...day, userId: '' });
  openDayNutrition(day);
  openDayNutrition({ ...day, log: { user_id: 'boris' } });

  const params = {
    ymd: YMD,
    user_id: 'anna',
    day: '0',
    target_kcal: '1834.5',
    target_protein: '95.46',
    target_fat: '0',
    target_carbs: '210',
  };
  expect(opened()).toEqual(Array(2).fill({ pathname: '/nutrition-day', params }));
  expect(getNutritionDaySnapshot('anna', YMD)?.log).toBe(day.log);
});

test('a personal meal goes to the editor with the items that have a weight, and nothing else', () => {
  const { items_snapshot, ...meal } = autoPlanParams(atNoon(PLAN));
  expect(meal).toEqual({ ymd: YMD, meal_slot: 'lunch', meal_title: 'Обед', meal_target_kcal: '195' });
  expect(json(items_snapshot)).toMatchObject([
    {
      id: 'rice',
      item_id: 'rice',
      title: 'Рис',
      grams: 150,
      macros: { kcal: 195, protein: 4.5 },
      per100: RICE.per100,
    },
    { id: 'lunch_1', food_id: null, name: 'Продукт 2', grams: 20, per100: {} },
  ]);
});

test('a food keeps its raw weight and what the family eats of it', () => {
  const rice = { ...RICE, raw_equivalent: { raw_name: 'Рис сухой', raw_per_ready_factor: 0.35 } };
  const member_portions = [{ items: [rice] }, { items: [{ ...rice, grams: 100 }] }];
  const meals = [{ title: 'Обед', items: [rice], member_portions }];
  const { items_snapshot } = autoPlanParams(atNoon({ ...PLAN, week_plan: [{ ymd: YMD, meals }] }));
  expect(json(items_snapshot)).toMatchObject([
    { raw_equivalent: rice.raw_equivalent, group_total_grams: 250, group_members_count: 2 },
  ]);
});

test('a day without meals opens the editor on an empty breakfast', () => {
  openTodayAutoPlan(tabs, atNoon({}));
  const params = { ymd: YMD, meal_slot: 'breakfast', meal_title: 'Питание', meal_target_kcal: '1' };
  expect(openedInPlan()).toEqual([{ screen: 'auto-plan', params }]);
});

test('a family day goes whole, in the order it is eaten', () => {
  const params = autoPlanParams(familyDay(null));
  expect(params).toMatchObject({
    day: '2',
    require_snapshot: '1',
    day_target_kcal: '1835',
    day_target_protein: '95.5',
    day_target_fat: '0',
    remaining_rebalance_contract: 'null',
  });
  expect(json(params.day_meals_snapshot)).toMatchObject([
    { slot: 'breakfast', target_kcal: 420 },
    { slot: 'lunch', target_kcal: 195 },
  ]);
  expect(json(params.remaining_rebalance_context)).toEqual({
    family_id: 'f',
    viewer_user_id: 'anna',
    plan_id: null,
    week_index: 3,
    week_key: '2025-03-10',
    planner: 'v2',
  });
  expect(json(params.remaining_day_hint)).toMatchObject({
    inventory_rebuild_today: false,
    server_today_ymd: YMD,
  });
});

test("of today's offers only those that a family can take are passed on", () => {
  const FAMILY_ONLY = 'family_inventory_rebuild_apply_not_supported';
  const offer = (meal_title: string, status: string, blockers: string[] = []) => ({
    patch_kind: 'inventory_today_rebuild_meal',
    status: `patch_contract_${status}_shadow`,
    apply_gate: { blockers },
    target: { meal_title },
  });
  const today = {
    ymd: YMD,
    remaining_meal_portion_rebalance_preview: { patch_contract: { patch_id: 'portions' } },
    today_inventory_replan_hint: { hint: { title: 'Из остатков' } },
    today_inventory_rebuild_preview: {
      patch_contracts: [
        offer('Обед', 'ready'),
        offer('Ужин', 'blocked', [FAMILY_ONLY]),
        offer('Полдник', 'blocked', [FAMILY_ONLY, 'stale']),
        offer('Завтрак', 'applied'),
      ],
      meals: [
        { slot: 'lunch', replacement_candidates: [{ status: 'no_purchased_candidate', from_item: RICE }] },
      ],
    },
  };
  const params = autoPlanParams(familyDay({ days: [{ ymd: '2025-03-11' }, today], today: {} }));

  expect(json(params.remaining_rebalance_contract)).toEqual({ patch_id: 'portions' });
  expect(json(params.remaining_day_hint)).toMatchObject({
    hint: { title: 'Из остатков' },
    inventory_rebuild_today: true,
    meal_titles: ['Обед', 'Ужин'],
    inventory_rebuild_warnings: [{ food_name: 'Рис', reason_code: 'no_safe_purchased_candidate' }],
  });
});
