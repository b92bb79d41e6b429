import { groupConfirmedNutritionItems } from './loggedItems';

test('eaten items are grouped into meals in the order of the day', () => {
  const items = [
    { id: 1, meal_slot: 'ночной' },
    { id: 2, confirmation_meal_slot: 'Обед' },
    { id: 3, meal_slot: 'Завтрак ' },
    { id: 4, meal_slot: 'breakfast' },
  ];
  expect(groupConfirmedNutritionItems(items)).toMatchObject([
    { slot: 'breakfast', title: 'Завтрак', items: [{ id: 3 }, { id: 4 }] },
    { slot: 'lunch', title: 'Обед', items: [{ id: 2 }] },
    { slot: 'ночной', title: 'Другой приём', items: [{ id: 1 }] },
  ]);
});
