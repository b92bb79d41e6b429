/*
 * Pins down how nutrition fields are read from differently shaped records, from a plain per-100 g
 * table up to whole items, meals and drafts. The cases share no state and need no order. They fix
 * which name or container wins when several are filled, and how zero, blank, negative and
 * unreadable values differ: macros fall back to 0, while a micronutrient can stay unknown.
 */
import {
  hasAnyNutritionMacroValue,
  hasAnyNutritionPer100Value,
  normalizeNutritionPer100,
  nutrientPer100ForItem,
  nutrientTotalForItems,
  nutritionItemsForMeal,
  shouldIgnoreNutritionlessServerProjection,
} from './per100';

// An empty kcal still counts as present and hides the 250 under calories, while a null protein
// lets p speak. Negative macros stay, but a negative sodium becomes 0.
test.each([
  [undefined, {}],
  [
    { energy_kcal: 250, protein_g: '12,5', f: 3, carbohydrate: -1 },
    { kcal: 250, protein: 12.5, fat: 3, carbs: -1 },
  ],
  [{ kcal: '', calories: 250, protein: null, p: 7 }, { protein: 7 }],
  [
    { sodium: -4, fiber_g: 'много', fibre: 2, sugar_g: '', calcium: ' ' },
    { sodium_mg: 0, fiber_g: 2, calcium_mg: 0 },
  ],
])('%j reads per 100 g as %j, with unknown micronutrients left out', (source, values) => {
  expect(normalizeNutritionPer100(source)).toStrictEqual({
    kcal: 0,
    protein: 0,
    fat: 0,
    carbs: 0,
    ...values,
  });
});

test('a micronutrient of 0 is knowledge, energy of 0 is not', () => {
  expect(hasAnyNutritionPer100Value({ iron_mg: 0 })).toBe(true);
  expect(hasAnyNutritionPer100Value({ calories: 1 })).toBe(true);
  expect(hasAnyNutritionPer100Value({ kcal: 0 })).toBe(false);
});

// In the fourth row p is a short name outside a macros container, so it is not read.
test.each([
  [{ fat: '0,5' }, true],
  [{ macro: { kcal: 0, c: 4 } }, true],
  [{ nutrition_per_100g: { protein_g: 3 } }, true],
  [{ p: 5, per100: { fiber_g: 2 } }, false],
  [null, false],
])('the item %j carries macros: %p', (item, carries) => {
  expect(hasAnyNutritionMacroValue(item)).toBe(carries);
});

// The per-100 g values are tried before the item's own fields, so 2.5 beats 9; a blank text is
// unknown here, not 0.
test.each([
  [{ per100: { fiber_g: '2,5' }, nutrients_per100: { fibre: 3 } }, 3],
  [{ per_100: { fiber_g: 1, micros: { cellulose_g: 4 } } }, 4],
  [{ fiber_g: 9, per100: { fiber: '2,5' } }, 2.5],
  [{ fiber: -1, nutrients_per100: [5] }, 0],
  [{ per100: { fiber: ' ' } }, null],
])('the fibre of %j is %p', (item, fibre) => {
  expect(nutrientPer100ForItem(item, 'fiber_g')).toBe(fibre);
});

// Oats give 3 × 200 / 100 = 6. The grams of 0 hide the 50 in amount_g.
test('a total counts the items that have both a weight and a value', () => {
  const weightless = { grams: 0, amount_g: 50, per100: { fiber: 10 } };
  const unknown = { grams: 100, per100: { kcal: 50 } };
  const oats = { amount_g: 200, per100: { fiber: 3 } };
  expect(nutrientTotalForItems([oats, weightless, unknown], 'fiber_g')).toEqual({ total: 6, known: true });
  expect(nutrientTotalForItems([weightless, unknown], 'fiber_g')).toEqual({ total: 0, known: false });
});

// An empty items list still keeps the old foods out.
test.each([
  [{ items_full: ['full'], items: ['short'] }, ['full']],
  [{ items_full: [], items: [], foods: ['old'] }, []],
  [{ foods: ['old'] }, ['old']],
  [null, []],
])('the items of the meal %j are %j', (meal, items) => {
  expect(nutritionItemsForMeal(meal)).toEqual(items);
});

test('only an unedited draft that has lost the nutrition the plan still has is ignored', () => {
  const full = [{ name: 'Рис', kcal: 130 }];
  const bare = [{ name: 'Рис' }];
  expect(shouldIgnoreNutritionlessServerProjection(false, full, bare)).toBe(true);
  expect(shouldIgnoreNutritionlessServerProjection(true, full, bare)).toBe(false);
  expect(shouldIgnoreNutritionlessServerProjection(false, full, full)).toBe(false);
  expect(shouldIgnoreNutritionlessServerProjection(false, bare, bare)).toBe(false);
});
