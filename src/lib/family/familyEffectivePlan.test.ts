/*
 * Checks the path of a family's week to the member's screen: the guard that decides whether the
 * week may be shown, the pending plan that stands in until then, the laying of family meals over
 * the personal plan, and the choice of what stays visible during a refresh. The tests share one
 * family week and one plan, and change only what a case is about.
 */
import {
  buildFamilyEffectivePlan,
  todayBuildEffectiveFamilyMeals,
  todayPlanWhileFamilyRefresh,
} from './familyEffectivePlan';
import { withFamilyNutritionPendingPlan } from './familyPendingPlan';
import { familyPlanMatchesResolvedPersonalWeek } from './familyWeekGuards';

/**
 * Seven dates in a row with their indexes: the 10th is 0, and the 12th, which `PLAN` calls today,
 * is 2.
 */
const days = [10, 11, 12, 13, 14, 15, 16].map((date, day_index) => ({ ymd: `2025-03-${date}`, day_index }));
const WEEK = {
  family_id: 'f',
  viewer_user_id: 'anna',
  active_member_user_ids: ['boris', 'anna'],
  week_plan: days,
};
const PLAN = { server_today_ymd: '2025-03-12' };
/**
 * The members are in another order than in `WEEK`, so the unchanged week already shows that order
 * doesn't count.
 */
const EXPECTED = {
  expectedFamilyId: 'f',
  expectedViewerUserId: 'anna',
  expectedActiveMemberUserIds: ['anna', 'boris'],
};
/**
 * One record has `user_id` and the other `id`; both must be understood as a member's id.
 */
const members = [{ user_id: 'anna' }, { id: 'boris' }];

// Each change is spread over `WEEK`, so an `undefined` takes a field away. An empty list of ids
// still counts as given, and the records after it aren't asked. In "no today" the 12th gives way
// to the 17th: there are still seven different dates, but not the plan's today.
test.each<[string, object, boolean]>([
  ['its members in another order', {}, true],
  ['its days under "days"', { week_plan: { days } }, true],
  ['members as records', { active_member_user_ids: undefined, members }, true],
  ['an empty list of ids before those records', { active_member_user_ids: [], members }, false],
  ['no member ids', { active_member_user_ids: undefined }, false],
  ['one more member', { active_member_user_ids: ['anna', 'boris', 'vera'] }, false],
  ['another member', { active_member_user_ids: ['anna', 'vera'] }, false],
  ['another family', { family_id: 'g' }, false],
  ['another viewer', { viewer_user_id: 'boris' }, false],
  ['six days', { week_plan: days.slice(1) }, false],
  ['eight rows of seven dates', { week_plan: [...days, days[0]] }, false],
  ['a date twice', { week_plan: [...days.slice(1), days[1]] }, false],
  ['a row without a date', { week_plan: [...days.slice(1), {}] }, false],
  ['no today', { week_plan: days.with(2, { ymd: '2025-03-17', day_index: 2 }) }, false],
  ["an empty viewer's week before a good one", { viewer_week_plan: [] }, false],
])('whether a week with %s may be shown', (_name, change, matches) => {
  expect(familyPlanMatchesResolvedPersonalWeek({ ...WEEK, ...change }, PLAN, EXPECTED)).toBe(matches);
});

// Without a today in the plan there is nothing to look for in the family's days, and even a sound
// week is refused.
test('no week matches a plan that names no day', () => {
  expect(familyPlanMatchesResolvedPersonalWeek(WEEK, {}, EXPECTED)).toBe(false);
});

// The word for rice stands under every field that can hold food, so a search of the whole JSON
// text finds whichever one was missed.
test('no personal food survives in a pending plan of any shape', () => {
  const day = {
    ymd: '2025-03-12',
    workout: { kind: 'walk' },
    meals: ['рис'],
    foods: 'рис',
    food: 'рис',
    menu: 'рис',
    nutrition_plan: 'рис',
  };
  // The second plan holds the day twice, in a record of days and under `week`, and both copies
  // must lose their food.
  for (const plan of [{ week_plan: [day] }, { week_plan: { days: [day] }, week: [day] }]) {
    const text = JSON.stringify(withFamilyNutritionPendingPlan(plan));
    expect(text).not.toContain('рис');
    // The training stays, and the day is marked as pending, with an empty list of meals.
    expect(text).toContain('"workout":{"kind":"walk"},"meals":[],"family_nutrition_pending":true');
  }
});

// Figures of 900 kcal describe the personal food and would be wrong beside the family's.
test("a family meal takes the personal meal's title, but none of its figures", () => {
  const personal = {
    title: 'Обед',
    kcal: 900,
    p: 60,
    fat: 30,
    carbs: 90,
    totals: {},
    target_kcal: 900,
    items_full: ['рис'],
  };
  // The viewer's portion is second, so it has to be found by the user's id and not by its place.
  const member_portions = [
    { user_id: 'boris', items: ['щи 400'] },
    { user_id: 'anna', items: ['щи 250'] },
  ];
  const meals = todayBuildEffectiveFamilyMeals({
    familyDay: {
      meals: [
        { items: ['щи 650'], member_portions },
        { items: ['каша 500'], kcal: 410 },
      ],
    },
    personalDay: { meals: [personal, personal] },
    viewerUserId: 'anna',
  });
  // Anna gets her 250 of the 650. The second meal has no portions, so the whole 500 stays, and so
  // does its own figure of 410 kcal. `items_full` follows the family's items in both, never the
  // personal rice.
  expect(meals).toEqual([
    { title: 'Обед', items: ['щи 250'], items_full: ['щи 250'], member_portions },
    { title: 'Обед', items: ['каша 500'], items_full: ['каша 500'], kcal: 410 },
  ]);
});

// Here the personal week starts on the 12th, so its index 0 is the family's index 2.
test("days pair by date when the member's week begins on another day, and a family row's workout wins", () => {
  // Each workout carries its date, so a wrong pairing shows in the result: by index alone, family
  // day 2 would get the workout of the 14th.
  const own = days.slice(2).map(({ ymd }, day_index) => ({ ymd, day_index, workout: `own ${ymd}` }));
  const week = {
    ...WEEK,
    week_key: '2025-03-10',
    week_plan: days.map((day) => (day.day_index === 3 ? { ...day, workout: 'shared' } : day)),
  };
  const plan = buildFamilyEffectivePlan({ ...PLAN, plan_today_day_index: 0, week_plan: own }, week, 'anna');
  // Today is counted anew in the family's week: it goes in as 0 and comes out as 2, both the 12th.
  // The start of the week is taken from `week_key`, as this week has no start of its own.
  expect(plan).toMatchObject({ plan_today_day_index: 2, week_start_ymd: '2025-03-10' });
  expect(plan).toHaveProperty('week_plan.2.workout', 'own 2025-03-12');
  // The 13th has a workout in both plans, and the family's row is spread last.
  expect(plan).toHaveProperty('week_plan.3.workout', 'shared');
});

// The menu stays only for the viewer it was built for and only on its own day: one minute before
// midnight it does, at midnight it doesn't, and Boris never gets Anna's.
test.each([
  ['anna', '2025-03-12T23:59:00', true],
  ['anna', '2025-03-13T00:00:00', false],
  ['boris', '2025-03-12T12:00:00', false],
])("whether anna's menu of the 12th stays for %s at %s", (userId, now, stays) => {
  // The times name no zone and so are local, like the day they are compared with; the cases hold
  // wherever the tests run.
  jest.useFakeTimers({ now: new Date(now) });
  const resolved = buildFamilyEffectivePlan(PLAN, WEEK, 'anna');
  expect(todayPlanWhileFamilyRefresh(resolved, PLAN, userId)).toMatchObject(
    stays ? { family_effective_context: {} } : { family_nutrition_pending_reason: 'family_state_pending' },
  );
});
