/*
 * Pins the header figures computed from plain records: the table traces the rounding and fallbacks
 * of the meal structure, and a three-item log traces which food counts and how grams are divided
 * by body weight.
 */
import { daySummaryOf, mealStructureOf } from './dayFigures';

/**
 * Today is index 1, which stands first with three meals; a lookup by position would find the other
 * row and give 1.
 */
const WEEK = [
  { day_index: 1, meals: [{}, {}, {}] },
  { day_index: 0, meals: [{}] },
];

test.each([
  [{ meals_per_day: 4.6, window_hours: 8, eating_window: '16_8_candidate' }, [5, 8, '16/8 кандидат']],
  [{ meals_per_day: 0, eating_window: 'normal' }, [3, null, '']],
  [{ eating_window: '14/10' }, [3, null, '14/10']],
])(
  'the meal structure %j reads %j, counting today’s meals when it names no number',
  (meal_structure, read) => {
    expect(Object.values(mealStructureOf({ meal_structure, plan_today_day_index: 1 }, WEEK))).toEqual(read);
  },
);

test('only confirmed food counts towards the day', () => {
  const items = [
    { meal_slot: 'lunch', confirmed: true, kcal: 300 },
    { meal_slot: 'lunch', consumption_status: ' Confirmed', kcal: 50 },
    { meal_slot: 'dinner', kcal: 700 },
  ];
  const targets = { kcal: 2000, calories: 2000, protein: 160, fat: 80, carbs: 200 };
  expect(daySummaryOf({ items }, targets, 80, 4)).toMatchObject({
    actual: { kcal: 350 },
    confirmedMeals: 1,
    perKg: { protein: 2, fat: 1, carbs: 2.5 },
  });
});
