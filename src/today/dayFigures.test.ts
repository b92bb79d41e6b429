import { hasCompleteDayReviewAnswers } from '@/lib/dayReview/dayReviewAnswers';
import type { LocalDay } from '@/lib/localDay';
import { todayActualNutritionTotals } from '@/lib/nutrition/foodTotals';
import { displayPlanDayNumber, todayDayOf, todayYmdOf } from '@/lib/plan/todayDay';
import { roadmapCompletionPercent } from './roadmapCompletion';
import { todayMealTotals, todayNutritionSummary } from './todayNutrition';
import { todayHasPlannedTraining } from './todayTraining';

const days = [
  { ymd: '2025-03-10' },
  { ymd: '2025-03-11', day_index: 1 },
  { ymd: '2025-03-12', day_index: 2 },
];

test.each([
  [
    { week_plan: days, server_today_ymd: '2025-03-12', plan_today_day_index: 1, week_index: 1 },
    '2025-03-12',
    9,
  ],
  [{ week_plan: { days }, plan_today_day_index: 1 }, '2025-03-11', 1],
  [{ week: days }, '2025-03-10', null],
])('today is found by date, else by index, else it is the first day (%#)', (plan, ymd, number) => {
  const day = todayDayOf(plan);
  expect([day?.ymd, displayPlanDayNumber(plan, day)]).toEqual([ymd, number]);
});

test.each([
  [{ week: [{ ymd: '2025-03-11T00:00' }], server_today_ymd: '2025-03-12' }, '2025-03-11'],
  [{ week: [{ ymd: 'нечто' }], server_today_ymd: '2025-03-12' }, '2025-03-12'],
  [{ week: [{ ymd: '2025-02-30' }], server_today_ymd: true }, '2025-03-13'],
])('the date on screen is one that the calendar has (%#)', (plan, ymd) => {
  expect(todayYmdOf(plan, '2025-03-13' as LocalDay)).toBe(ymd);
});

test.each([
  [['Ужин', 'Завтрак', 'Обед'], { 11: 'Завтрак', 12: 'Обед', 17: 'Обед', 18: 'Ужин' }],
  [['Первый приём', 'Второй приём'], { 15: 'Первый приём', 16: 'Второй приём' }],
  [
    ['Завтрак', 'Обед', 'Полдник', 'Обед 2', 'Ужин'],
    { 9: 'Завтрак', 14: 'Обед 2', 17: 'Полдник', 20: 'Ужин' },
  ],
  [['Завтрак', 'Обед', 'Полдник', 'Ужин', 'Кефир', 'Чай'], { 23: 'Ужин' }],
  [['Обед'], { 23: 'Обед' }],
  [[], { 12: 'Питание' }],
])('the meal of the moment among %j', (titles, titleByHour) => {
  const day = { meals: titles.map((title) => ({ title })) };
  for (const [hour, title] of Object.entries(titleByHour))
    expect(todayNutritionSummary(day, Number(hour)).focusTitle).toBe(title);
});

test("a meal's totals are its own figures, else the exact sum of its items", () => {
  const item = { grams: 50, per100: { kcal: 101, p: 3, fat: 1, c: 20 } };
  expect(todayMealTotals({ items: [], items_full: [item, item] })).toEqual({
    kcal: 101,
    protein: 3,
    fat: 1,
    carbs: 20,
  });
  expect(todayMealTotals({ p: 30, items: [item] })).toEqual({ kcal: 0, protein: 30, fat: 0, carbs: 0 });
});

test("eaten food takes each of an item's own figures first, and a mere status confirms nothing", () => {
  const food = { grams: 150, per100: { kcal: 200, protein: 9 }, macros: { kcal: 250.5, protein: 0 }, fat: 3 };
  const items = [
    { ...food, consumption_status: ' Confirmed' },
    { ...food, status: 'confirmed' },
  ];
  expect(todayActualNutritionTotals({ items })).toEqual({ kcal: 250.5, protein: 14, fat: 3, carbs: 0 });
});

test.each([
  [{ kind: 'strength' }, true],
  [{ blocks: [{ items: [{ name: 'Присед', sets: 3 }] }] }, true],
  [{ kind: 'cardio', title: 'Быстрая ХОДЬБА' }, false],
  [{ type: 'recovery', items: [{ name: 'Растяжка' }] }, false],
  [{}, false],
  [null, false],
])('whether %j is a training', (workout, isPlanned) => {
  expect(todayHasPlannedTraining({ workout })).toBe(isPlanned);
});

test('the dial weighs meals, water, the evening card and the training alike', () => {
  const day = {
    plannedMealSlots: ['breakfast', 'lunch', 'snack', 'dinner'],
    completedMealSlots: ['first_main_meal', 'lunch', 'Обед', ''],
    waterMl: 1000,
    waterTargetMl: 2000,
    dayReviewIncluded: true,
  };
  expect(roadmapCompletionPercent(day)).toBe(42);
  expect(
    roadmapCompletionPercent({ ...day, waterMl: 5000, dayReviewCompleted: true, trainingPlanned: true }),
  ).toBe(57);
  expect(roadmapCompletionPercent({ trainingCompleted: true })).toBeNull();
});

test('the evening card is complete with six marks from 1 to 5', () => {
  const five = { sleep_1_5: 1, mood_1_5: '5', energy_1_5: 3, hunger_1_5: 3, nutrition_logged_1_5: 3 };
  const marks = [4, 0, 6, null].map((day_control_1_5) =>
    hasCompleteDayReviewAnswers({ ...five, day_control_1_5 }),
  );
  expect(marks).toEqual([true, false, false, false]);
});
