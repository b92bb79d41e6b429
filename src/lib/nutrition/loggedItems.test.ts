/*
 * Checks which figures a logged item counts with, and how confirmed items are filtered and then
 * grouped into meals.
 */
import { confirmedNutritionItems, groupConfirmedNutritionItems, nutritionMacroTotals } from './loggedItems';

// Weight wins where it gives anything: 150 g at 201 kcal is 301.5, not the stated 250. Zero values
// or zero grams fall back on the stated figure, and negatives count as 0.
test.each([
  [{ grams: 150, per100: { kcal: 201 }, macros: { kcal: 250 } }, 301.5],
  [{ total_grams: '50,5', per_100: { energy_kcal: 200 } }, 101],
  [{ grams: 150, per100: { kcal: 0 }, macros: { kcal: 250 } }, 250],
  [{ grams: 0, per100: { kcal: 200 }, macro: { calories: 250 } }, 250],
  [{ macros: { kcal: -20 } }, 0],
])('%j counts as %d kcal', (item, kcal) => {
  expect(nutritionMacroTotals([item]).kcal).toBe(kcal);
});

test('eaten items are grouped into meals in the order of the day', () => {
  // Item 5 is left out because `consumption_status` goes before `status`. An unknown slot keeps
  // its wording and comes last.
  const items = [
    { id: 1, meal_slot: 'ночной', confirmed: true },
    { id: 2, confirmation_meal_slot: 'Обед 2', status: 'Confirmed' },
    { id: 3, meal_slot: 'Завтрак ', consumption_status: 'confirmed' },
    { id: 4, meal_slot: 'breakfast', confirmed: true },
    { id: 5, meal_slot: 'dinner', consumption_status: 'planned', status: 'confirmed' },
  ];
  expect(groupConfirmedNutritionItems(confirmedNutritionItems({ items }))).toMatchObject([
    { slot: 'breakfast', title: 'Завтрак', items: [{ id: 3 }, { id: 4 }] },
    { slot: 'lunch', title: 'Обед', items: [{ id: 2 }] },
    { slot: 'ночной', title: 'Другой приём', items: [{ id: 1 }] },
  ]);
});
