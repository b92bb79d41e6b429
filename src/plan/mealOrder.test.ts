/*
 * Checks the order and titles that normalizeDayMealOrder gives a day's meals, and which meal opens
 * next once some are eaten.
 */
import { mealFocusForNextOpenSlot } from './confirmedMeals';
import { normalizeDayMealOrder } from './mealOrder';

const dayOf = (...slots: string[]) => ({ meals: slots.map((slot) => ({ slot })) });

test('meals stand in the order of the day under the app’s titles; unknown ones keep theirs, last', () => {
  const { meals } = dayOf('dinner', 'breakfast', 'snack', 'lunch');
  const day = normalizeDayMealOrder({ meals: [...meals, { slot: 'z', name: 'Кефир' }, { slot: 'a' }] });
  const titles = ['Завтрак', 'Обед', 'Полдник', 'Ужин', 'Кефир', 'Приём пищи'];
  expect(day.meals).toMatchObject(titles.map((title) => ({ title })));
});

// The unnamed meal came second, which sorts it before dinner; it then stands first and so becomes
// breakfast.
test('a meal without a slot is sorted by the place it came in, and titled by the place it gets', () => {
  const day = normalizeDayMealOrder({ meals: [{ slot: 'dinner' }, { kcal: 1 }] });
  expect(day.meals).toMatchObject([{ kcal: 1, title: 'Завтрак' }, { title: 'Ужин' }]);
});

test.each([
  [['breakfast'], -1, 1],
  [['lunch', 'dinner'], 1, 0],
  [['breakfast', 'lunch', 'dinner'], 1, 1],
  [['breakfast', 'lunch', 'dinner'], -1, 0],
])('with %j eaten, the meal to open after position %i is at %i', (eaten, afterIndex, mealIndex) => {
  // The added lunch is not confirmed and must not count as eaten. With only breakfast eaten, lunch
  // at position 1 is still the one to open.
  const items = [...eaten.map((meal_slot) => ({ meal_slot, confirmed: true })), { meal_slot: 'lunch' }];
  expect(
    mealFocusForNextOpenSlot(dayOf('breakfast', 'lunch', 'dinner'), { items }, afterIndex),
  ).toMatchObject({ mealIndex });
});
