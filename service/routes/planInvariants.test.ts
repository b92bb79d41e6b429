/*
 * Checks plans against themselves instead of against stored results: for five kinds of member, at
 * four moments, the dates, food and training in a payload must fit together and fit the saved
 * profile. Each case saves one profile, then moves the clock forward on the same service, reading
 * the current week as a snapshot and the next as a plain plan. Three helpers each check one side
 * of both plans.
 */
import { addDays, daysBetween } from '@/lib/localDay';
import { canonicalMealScheduleForCount } from '@/lib/nutrition/mealSchedule';
import { startService } from '@testing/startService';
import { findExercise } from '../world/exercises/exercises';
import type { Ingredient } from '../world/foods/food';
import { foodById } from '../world/foods/foods';
import type { PlanPayload } from '../world/plan/planPayload';
import { itemsOf, NOW, readPlan, readSnapshot, saveProfile, type ProfileChange } from './plan.fixture';

/**
 * Pairs the short names used in totals with the long ones used in targets and per100.
 */
const SUMS = [
  ['kcal', 'kcal'],
  ['p', 'protein'],
  ['f', 'fat'],
  ['c', 'carbs'],
] as const;

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);
/**
 * The share by which a value misses its target: 2100 against 2000 gives 0.05. A target of 0 gives
 * Infinity or NaN, which fails the limits below.
 */
const missOf = (value: number, target: number) => Math.abs(value / target - 1);

function expectDaysToAgree(plan: PlanPayload, today: string) {
  const start = plan.plan_start_ymd;
  if (!start) throw new Error('The plan has not been started');
  // Counted from 0: age 16 is week 2, day 2. What is said of today, is_last_day included, follows
  // this age even when next week is shown; the week's dates follow week_index.
  const age = daysBetween(start, plan.server_today_ymd);
  const weekStart = addDays(start, 7 * plan.week_index);
  expect(plan).toMatchObject({
    server_today_ymd: today,
    auto_week_index: Math.floor(age / 7),
    plan_today_day_index: age % 7,
    week_key: weekStart,
    week_start_ymd: weekStart,
    week_plan: [0, 1, 2, 3, 4, 5, 6].map((at) => ({ day_index: at, ymd: addDays(weekStart, at) })),
    week_transition: {
      is_last_day: age % 7 === 6,
      week_end_ymd: addDays(weekStart, 6),
      needs_weekly_checkin: plan.needs_weekly_checkin,
      next_week_plan: { week_index: plan.week_index + 1, week_start_ymd: addDays(weekStart, 7) },
    },
  });
}

function expectFoodToAgree(plan: PlanPayload, mealsPerDay: number, avoided: Ingredient[]) {
  const targets = plan.nutrition_targets.daily;
  // A gram of protein or carbs counts 4 kcal and a gram of fat 9; 1% is left for rounding.
  expect(missOf(4 * targets.protein + 9 * targets.fat + 4 * targets.carbs, targets.kcal)).toBeLessThan(0.01);
  const schedule = canonicalMealScheduleForCount(mealsPerDay);
  expect(plan.meal_structure.meal_slots).toEqual(schedule.map(({ slot }) => slot));

  for (const { meals, totals } of plan.week_plan) {
    expect(meals.map((meal) => ({ slot: meal.meal_slot, title: meal.title }))).toEqual(schedule);
    expect(missOf(sum(meals.map((meal) => meal.target_kcal)), targets.kcal)).toBeLessThan(0.01);
    for (const [short, long] of SUMS) {
      // Portions may miss the daily target by just under 10%, but the totals must be the sums of
      // their parts, within 0.005 for a day and 0.05 for a meal.
      expect(missOf(totals[short], targets[long])).toBeLessThan(0.1);
      expect(totals[short]).toBeCloseTo(sum(meals.map((meal) => meal.totals[short])), 2);
      for (const { items, totals: ofMeal } of meals) {
        expect(ofMeal[short]).toBeCloseTo(
          sum(items.map((item) => (item.per100[long] * item.grams) / 100)),
          1,
        );
      }
    }
    for (const { items } of meals) {
      expect(items.length).toBeGreaterThan(1);
      expect(new Set(items.map((item) => item.variant_group_id)).size).toBe(items.length);
    }
  }

  // Collects the offending items, so a failure shows them. The negated range also catches grams
  // that are NaN, and cooked food must name its raw weight.
  const offending = itemsOf(plan).filter(
    ({ food_id: id, grams, state, raw_equivalent: raw }) =>
      foodById(id).contains.some((ingredient) => avoided.includes(ingredient)) ||
      !(grams > 0 && grams <= 500) ||
      state === 'raw' ||
      (state === 'cooked' && !raw?.raw_grams),
  );
  expect(offending).toEqual([]);
}

function expectTrainingToAgree(plan: PlanPayload, trainingDays: number[]) {
  const workouts = plan.week_plan.map((day) => day.workout);
  expect(workouts.flatMap(({ items }, at) => (items.length > 0 ? [at] : []))).toEqual(trainingDays);
  for (const { kind, title, items, steps, strength_focus: focus } of workouts) {
    expect(steps).toBeGreaterThan(0);
    expect(focus).toBeUndefined();
    if (kind !== 'strength') continue;
    // An unknown exercise becomes undefined and is dropped by the filter, so the size check
    // demands known and different ones: of six items, four lie between warm-up and cool-down, and
    // one unknown or repeated leaves 3.
    const ids = items.slice(1, -1).map((item) => findExercise(item.exercise_id ?? '')?.id);
    expect([items[0]?.type, items.at(-1)?.type]).toEqual(['warmup', 'cooldown']);
    expect(new Set(ids.filter(Boolean)).size).toBe(items.length - 2);
    // The app takes a workout with one of these words for a rest day.
    expect(title).not.toMatch(/восстанов|растяж|прогул|отдых|ходьб|мобилити/i);
  }
}

/**
 * In the vegetarian case below, the diet rules out the first three, lactoseFree the dairy and the
 * allergy the eggs.
 */
const PLANTS_ONLY: Ingredient[] = ['meat', 'fish', 'seafood', 'dairy', 'eggs'];

/**
 * Name, profile changes, ingredients that must not appear, days with workout items. '5, 1,1,3,6'
 * must come out as 1, 3, 5 and 6, and a null preference as 0, 2 and 4.
 */
const MEMBERS: [string, ProfileChange, Ingredient[], number[]][] = [
  ['a man at the gym', {}, [], [0, 2, 4]],
  [
    'a small woman who loses weight on five meals',
    {
      basic: { gender: 'Ж', age: 58, height: 152, weight: 49 },
      goal: { goal: 'Похудение', equipment: 'none' },
      nutrition_preferences: { meals_per_day: 5 },
      dietary: { lactoseFree: true, halal: true },
    },
    ['dairy', 'pork'],
    [],
  ],
  [
    'a giant who gains on two meals',
    {
      basic: { age: 22, height: 200, weight: 130 },
      goal: { goal: 'Набор массы', training_days_pref: '0,1,2,3,4,5,6' },
      nutrition_preferences: { meals_per_day: 2 },
      dietary: { kosher: true, allergies: ['Орехи, рыба'] },
    },
    ['pork', 'seafood', 'nuts', 'fish'],
    [0, 1, 2, 3, 4, 5, 6],
  ],
  [
    'a vegetarian without milk, eggs or gluten',
    {
      goal: { equipment: 'home_basic', training_days_pref: '5, 1,1,3,6', returning: '3m_plus' },
      nutrition_preferences: { meals_per_day: 3 },
      dietary: { vegetarian: true, lactoseFree: true, glutenFree: true, allergies: ['яйца'] },
    },
    [...PLANTS_ONLY, 'gluten'],
    [1, 3, 5, 6],
  ],
  [
    'somebody who gave only a weight',
    {
      basic: { gender: null, age: null, height: null },
      goal: { goal: null, experience: null, equipment: null, training_days_pref: null },
    },
    [],
    [0, 2, 4],
  ],
];

// Mid-week; a week's last minute; the first minute of the next; after the change to summer time.
const MOMENTS = [NOW, '2025-03-23T23:59:00+01:00', '2025-03-24T00:00:30+01:00', '2025-05-02T00:10:00+02:00'];

test.each(MEMBERS)(
  'the plan of %s agrees with itself on any day',
  async (_, change, avoided, trainingDays) => {
    const service = startService({ now: NOW });
    await saveProfile(service, 'solo', change);
    for (const moment of MOMENTS) {
      service.world.clock.set(moment);
      const current: PlanPayload = (await readSnapshot(service)).body;
      const next = await readPlan(service, 'solo', `week_index=${current.week_index + 1}`);
      expect([current.week_index, next.week_index - 1]).toEqual([
        current.auto_week_index,
        current.week_index,
      ]);
      for (const plan of [current, next]) {
        // The local date is expected: 00:10 at +02:00 on 2 May is still 1 May in UTC.
        expectDaysToAgree(plan, moment.slice(0, 10));
        expectFoodToAgree(plan, change.nutrition_preferences?.meals_per_day ?? 4, avoided);
        expectTrainingToAgree(plan, trainingDays);
      }
      // Today's workout comes from the current week, and the plan of next week must carry the same
      // context.
      const { kind, title, steps } = current.week_plan[current.plan_today_day_index]?.workout ?? {};
      const context = { workout: { kind, title }, walking: { target_steps: steps } };
      expect([current.daily_checkin_context, next.daily_checkin_context]).toMatchObject([context, context]);
    }
  },
);
