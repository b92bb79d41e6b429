/*
 * Pins down which of an item's figures count, those by weight or those stated, and where a meal's
 * sum is rounded.
 */
import { getItemMacros, mealKcal } from './foodTotals';

// In the first case 150 g with 9 g of protein per 100 g make 13.5, which rounds to 14.
test.each([
  [
    'by weight before what is stated',
    { grams: 150, per100: { kcal: 100, p: 9 }, macros: { kcal: 300, protein: 1 } },
    150,
    14,
  ],
  [
    'as stated without a weight',
    { grams: 0, per100: { kcal: 100 }, macros: { calories: 300, p: 2.4 } },
    300,
    2,
  ],
  [
    'as stated when all per 100 g is 0',
    { amount_g: 50, per100: { kcal: 0, protein: 0 }, kcal: 80, protein: 3 },
    80,
    3,
  ],
  [
    'as stated where a value per 100 g is missing',
    { amount: '200', per_100: { calories: 50 }, macro: { protein: 7 } },
    100,
    7,
  ],
  ['as 0 when they are no numbers', { grams: 'много', macros: { kcal: 'x' } }, 0, 0],
])('macros count %s', (_name, item, kcal, protein) => {
  expect(getItemMacros(item)).toMatchObject({ kcal, protein });
});

test('a meal is rounded once, after its items were added up as they will be logged', () => {
  // The sum 20.8 rounds to 21, where rounding each item first would give 20.
  expect(mealKcal([{ kcal: 10.4 }, { kcal: 10.4 }])).toBe(21);
  // Each counts 16.16, so three make 48.48.
  const item = { grams: 101, per100: { kcal: 16 } };
  expect(mealKcal([item, item, item])).toBe(48);
});
