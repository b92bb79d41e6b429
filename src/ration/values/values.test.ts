import { displayAmount, editedAmount, steppedGrams } from './amounts';
import { inferManualSugarPer100, macroForItem, rawEquivalentText } from './foodValues';
import { getMealSlot } from './mealSlots';

test.each([
  [{ name: 'Рис', grams: 5 }, '5 г', 10, 15, '5'],
  [{ name: 'Сахар', grams: 1 }, '1 г', 1, 2, '1'],
  [{ name: 'Яйцо', grams: 82 }, '1.5 шт', 55, 137, '1'],
  [{ name: 'Яйцо перепелиное', grams: 30 }, '30 г', 20, 40, '30'],
  [{ name: 'Сок апельсиновый', grams: 200 }, '200 г', 190, 210, '200'],
  [{ name: 'Сухофрукты', grams: 30 }, '30 г', 20, 40, '30'],
  [{ name: 'Салат с яйцом', grams: 60 }, '60 г', 50, 70, '60'],
  [{ name: 'Банан в шоколаде', grams: 60, id: 'log_1', food_id: 'supply:bar' }, '60 г', 50, 70, '60'],
])('%j is shown as %s, steps to %d and %d, and is edited as %s', (item, ...expected) => {
  expect([displayAmount(item), steppedGrams(item, -1), steppedGrams(item, 1), editedAmount(item)]).toEqual(
    expected,
  );
});

test.each([
  [{ grams: '150,0', per100: { calories: 120 }, macros: { kcal: 1 } }, 180],
  [{ grams: 29, per100: { kcal: 150 } }, 44],
  [{ grams: 150, per100: { kcal: 0, calories: 120 }, macros: { kcal: 300.5 } }, 300.5],
  [{ grams: 0, per100: { kcal: 120 }, macro: { kcal: 40 } }, 40],
])('%j has %d kcal', (item, kcal) => expect(macroForItem(item).kcal).toBe(kcal));

test.each([
  ['Мёд', 82],
  ['maple syrup', 82],
  ['Сироп без сахара', undefined],
  ['Сахарная вата', undefined],
])('the sugar of "%s" is taken to be %s', (title, sugar) => {
  expect(inferManualSugarPer100(title, { kcal: 330, protein: 0, fat: 0, carbs: 82 })).toBe(sugar);
});

test('a stray row is breakfast, except in a coached diary', () => {
  const slots = (raw: boolean) =>
    ['Поздний обед', 'other', ''].map((meal_slot) => getMealSlot({ meal_slot }, raw));
  expect(slots(false)).toEqual(['lunch', 'breakfast', 'breakfast']);
  expect(slots(true)).toEqual(['поздний обед', 'other', 'other']);
});

test('a ready food tells how much to cook', () => {
  const food = { raw_equivalent: { raw_per_ready_factor: 0.4, raw_name: 'Гречка сырая' } };
  expect(rawEquivalentText(food, 150)).toBe('150 г готового ≈ 60 г сырого для готовки (Гречка)');
});
