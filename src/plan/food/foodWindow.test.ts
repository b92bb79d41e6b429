/*
 * Pins down the food window's texts, energy and actions, and the rule for calling a day fully
 * eaten. Days and logs come from the fixture builders and go straight into the two functions, with
 * no store or rendering involved.
 */
import { foodWindowOf, isPlanDayFoodFullyConfirmed } from './foodWindow';
import { dayOf, eaten, food, meal, optionsWith } from './foodWindow.fixture';

test('an eaten meal shows what was eaten, an open one the plan and what was added to it', () => {
  // Each item tests one rule: the confirmation slot outranks the planned slot, an unconfirmed item
  // of an eaten meal is ignored, a snapshot item is not an addition, and an item without a slot
  // belongs to no row.
  const items = [
    {
      ...food('Каша', 350),
      meal_slot: 'lunch',
      confirmation_meal_slot: 'breakfast',
      consumption_status: 'Confirmed',
    },
    { ...food('Не съедено', 999), meal_slot: 'breakfast' },
    { ...food('Яблоко', 50), meal_slot: 'lunch', source: 'manual' },
    { ...food('Рис', 200), meal_slot: 'lunch', source: 'plan_day_snapshot' },
    { ...food('Без приёма', 70), confirmed: true },
  ];
  const day = dayOf([
    meal('breakfast', { title: 'Завтрак' }),
    meal('lunch', { name: 'Обед' }),
    meal('snack', { items: [] }),
  ]);

  // Breakfast counts the confirmed 350 and not the 999. Lunch is 200 planned plus 50 added; the
  // logged copy of the planned rice would otherwise make it 450. The snack has no title, so its
  // position 2 becomes number 3, and its zero energy becomes a dash.
  expect(foodWindowOf(day, optionsWith({ actualNutritionLog: { items } })).rows).toEqual([
    { slot: 'breakfast', title: 'Завтрак', isDone: true, kcalText: '350 ккал' },
    { slot: 'lunch', title: 'Обед', isDone: false, kcalText: '250 ккал' },
    { slot: 'snack', title: 'Приём 3', isDone: false, kcalText: '—' },
  ]);
});

test.each([
  [
    'an ordinary day',
    dayOf([meal('lunch')]),
    {},
    {
      subtitle: 'приёмы и факт по дню',
      emptyText: '',
      actions: { autoPlanLabel: 'AI план', isAutoPlanEnabled: true },
    },
  ],
  [
    'a day without meals',
    dayOf([]),
    { familyNutritionError: 'Нет сети' },
    { emptyText: 'Питание пока не собрано.', errorText: '', actions: null },
  ],
  [
    "a day that waits for the family's meals",
    dayOf([]),
    { familyNutritionPending: true, familyNutritionError: 'Нет сети' },
    {
      subtitle: 'семейный рацион временно недоступен',
      emptyText: 'Семейная еда ещё не загрузилась. Личный план вместо неё не показывается.',
      errorText: 'Нет сети',
      actions: { autoPlanLabel: 'AI ждёт рацион', isAutoPlanEnabled: false },
    },
  ],
  [
    'a day of next week',
    dayOf([meal('lunch')]),
    { readOnly: true },
    { subtitle: 'план следующей недели', actions: null },
  ],
  [
    'a preview',
    dayOf([meal('lunch')], { conservative_strategy_preview: true }),
    { readOnly: true },
    { subtitle: 'предпросмотр дня', actions: null },
  ],
])('the window of %s', (_name, day, options, window) => {
  // Each row lists just the fields its case is about; the others are not compared.
  expect(foodWindowOf(day, optionsWith(options))).toMatchObject(window);
});

// The order of eating does not matter, but a lunch in the log cannot stand in for an uneaten
// dinner, and a day without meals is not done.
test('a day is done when it has meals and every one of them is eaten', () => {
  const day = dayOf([meal('breakfast'), meal('dinner')]);
  expect(isPlanDayFoodFullyConfirmed(day, eaten('dinner', 'breakfast'))).toBe(true);
  expect(isPlanDayFoodFullyConfirmed(day, eaten('breakfast', 'lunch'))).toBe(false);
  expect(isPlanDayFoodFullyConfirmed(dayOf([]), eaten('breakfast'))).toBe(false);
});

test('a meal stays eaten when the day gets another number of meals', () => {
  // The plan and the log name the same meal differently here; both functions must still match
  // them.
  const day = dayOf([meal('breakfast_or_first_meal')]);
  const log = eaten('breakfast');
  expect(foodWindowOf(day, optionsWith({ actualNutritionLog: log })).rows).toMatchObject([{ isDone: true }]);
  expect(isPlanDayFoodFullyConfirmed(day, log)).toBe(true);
});
