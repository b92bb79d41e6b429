/*
 * Tables of sample foods pin how one food row of a day is worded and what may be done with it. The
 * first table compares the exact text of the amount; the second puts three questions to the same
 * item, so replacing, editing the grams and the supply link are checked together. The last two
 * tests cover which row an open replacement belongs to and the two shapes in which a weighing note
 * may arrive.
 */
import type { FoodReplacementTarget } from '../planTab';
import { formatSmartFoodAmount } from './itemAmount';
import {
  canEditDayFoodItemGrams,
  canReplaceDayFoodItem,
  foodWeighingNoteText,
  getFoodSupplyLink,
  isSameDayFoodReplacementTarget,
} from './itemFacts';

// Neighbouring rows differ in the one thing that decides the text. An egg of 120 g counts as 2
// pieces, an explicit count of 3 wins over that, and an eggplant, whose id also begins with "egg",
// stays in grams. For the banana `display_grams` wins over `grams`: 180 g, not 10 g, gives 1,5
// pieces.
test.each([
  [{ id: 'rice_dry', name: 'Рис' }, '0 г'],
  [{ id: 'rice_dry', name: 'Рис', grams: 80 }, '80 г (≈ 240 г в готовом виде)'],
  [{ id: 'rice_dry', grams: 80, raw_equivalent: { raw_grams: 27.4 } }, '80 г (≈ 27 г сырого)'],
  [{ name: 'Сок яблочный из яблок', grams: 200 }, '200 мл'],
  [{ id: 'chocolate_dark', name: 'Шоколад', grams: 20 }, '20 г'],
  [{ name: 'Йогурт высокобелковый', grams: 150 }, '150 г'],
  [{ id: 'egg', name: 'Яйцо', grams: 120 }, '2 шт · ≈ 120 г'],
  [{ id: 'egg', name: 'Яйцо', grams: 120, pieces: 3 }, '3 шт · ≈ 120 г'],
  [{ id: 'eggplant', name: 'Баклажан', grams: 120 }, '120 г'],
  [{ id: 'banana', name: 'Банан', grams: 60 }, '60 г (≈ 1 шт)'],
  [{ id: 'banana', name: 'Банан', grams: 10, display_grams: 180 }, '180 г (≈ 1,5 шт)'],
  [{ name: 'Банановый йогурт', grams: 150 }, '150 г'],
])('%j is shown as %s', (item, text) => {
  expect(formatSmartFoodAmount(item)).toBe(text);
});

// The three answers don't follow from one another: food without an id can be weighed anew but not
// replaced, while a gainer can be replaced but not weighed anew.
test.each([
  ['ordinary food', { food_id: 'rice', grams: 80 }, { replace: true, grams: true, programId: undefined }],
  ['food without a weight', { id: 'rice' }, { replace: true, grams: false, programId: undefined }],
  ['food without an id', { name: 'Рис', grams: 80 }, { replace: false, grams: true, programId: undefined }],
  ['whey', { id: 'whey_90', grams: 30 }, { replace: false, grams: false, programId: 'protein_module' }],
  ['a gainer', { id: 'mass_gainer', grams: 90 }, { replace: true, grams: false, programId: 'mass_module' }],
  [
    'food with a programme of its own',
    { id: 'x', name: 'Креатин', grams: 5, supply_link: { program_id: 'honey', item_id: ' ' } },
    { replace: false, grams: false, programId: 'honey' },
  ],
  [
    'a supplement',
    { id: 'omega', role: 'Supplement', grams: 2 },
    { replace: false, grams: false, programId: undefined },
  ],
])('what the row of %s offers', (_, item, offers) => {
  expect({
    replace: canReplaceDayFoodItem(item),
    grams: canEditDayFoodItemGrams(item),
    programId: getFoodSupplyLink(item)?.programId,
  }).toEqual(offers);
});

test('a replacement is open for one row of one day', () => {
  const target: FoodReplacementTarget = {
    day: { day_index: 2 },
    mealIndex: 1,
    itemIndex: 0,
    meal: {},
    item: {},
    oldVisibleFoodId: 'rice',
    oldFoodId: 'buckwheat',
    oldFoodName: 'Рис',
    oldGrams: 80,
  };
  // The two days name their number differently, `day` here and `day_index` in the target, and must
  // still match. The food id matches `oldVisibleFoodId`, not `oldFoodId`, which is buckwheat.
  const row = { target, day: { day: 2 }, mealIndex: 1, itemIndex: 0, oldFoodId: 'rice' };
  expect(isSameDayFoodReplacementTarget(row)).toBe(true);
  // Each entry overrides one field of the matching row, so a wrong answer points to that field.
  for (const other of [
    { day: { day_index: 3 } },
    { mealIndex: 0 },
    { itemIndex: 1 },
    { oldFoodId: 'oats' },
    { target: null },
    { target: { ...target, mode: 'week' as const } },
  ])
    expect(isSameDayFoodReplacementTarget({ ...row, ...other })).toBe(false);
});

test('a weighing note is a text or a record', () => {
  const notes = [
    { weighing_note: ' Взвесь сухим ' },
    { raw: { weighing_note: { title: 'Взвесь сухим' } } },
    {},
  ];
  expect(notes.map(foodWeighingNoteText)).toEqual(['Взвесь сухим', 'Взвесь сухим', '']);
});
