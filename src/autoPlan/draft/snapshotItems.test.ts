/*
 * Checks how handed items become draft items and go back into a snapshot, and how foods from the
 * catalogue or typed by hand become draft items. The cases call pure functions and share no state.
 * Where a whole result matters it is compared in full; elsewhere a partial match leaves the
 * unlisted fields free.
 */
import { draft } from './draftItem.fixture';
import { normalizeDraftPer100, per100ForDraftItem } from './draftMacros';
import { draftFromNutritionFood, manualDraftItem, searchResultDraft } from './newItems';
import { draftItemsSnapshot, parseSnapshotItems, readSnapshotItems } from './snapshotItems';

describe('a handed item', () => {
  // A row holds a title, one handed item and the fields expected of its draft. With 150.5 g at 200
  // kcal and 10 g of protein per 100 g, the missing macros come to 301 and 15.05. The negative
  // portion of the family adds nothing to 100 + 140 = 240, yet still counts as a member, which
  // makes 3.
  test.each([
    ['keeps a stated 0', { grams: 100, per100: { kcal: 200 }, macros: { kcal: 0 } }, { kcal: 0 }],
    [
      'gets unstated macros from its weight',
      { amount_g: '150,5', per_100: { calories: 200, p: 10 } },
      { grams: 150.5, kcal: 301, protein: 15.05 },
    ],
    [
      'stays without a weight if it has energy',
      { grams: -5, macros: { kcal: 50 } },
      { grams: 0, name: 'Продукт 1', id: 'planned_0_0' },
    ],
    [
      'is named by its food id at a pinch',
      { grams: 1, name: ' ', food_id: 'rice' },
      { name: 'rice', id: 'rice_0' },
    ],
    [
      'takes what it lacks from its raw equivalent',
      {
        grams: 200,
        planned_raw_grams: 0,
        piece_unit: 'шт',
        raw_equivalent: { raw_grams: 70, raw_name: 'Рис', method: 'boiled' },
      },
      {
        planned_raw_grams: 70,
        planned_raw_name: 'Рис',
        food_method: 'boiled',
        display_piece_unit: 'шт',
        display_grams: null,
      },
    ],
    [
      'adds up the portions of a family',
      { grams: 100, member_portions: [{ grams: 100 }, { amount_g: 140 }, { grams: -9 }] },
      { groupTotalGrams: 240, groupMembersCount: 3 },
    ],
    [
      'prefers a stated family total',
      { grams: 100, total_grams: 900, member_portions: [{ grams: 100 }] },
      { groupTotalGrams: 900 },
    ],
  ])('%s', (_, item, expected) => {
    expect(parseSnapshotItems(JSON.stringify([item]))).toMatchObject([expected]);
  });

  test('with neither weight nor energy is dropped, and the others keep their positions', () => {
    // Positions are counted before unusable entries are dropped, so the third entry keeps 2. It
    // stands twice in the id, first in the fallback name and then in the suffix.
    const items = readSnapshotItems([{ name: 'Вода', grams: 0 }, null, { grams: 10 }]);
    expect(items.map(({ id }) => id)).toEqual(['planned_2_2']);
    // The key itself has to be absent, because a key that holds undefined would still count as a
    // property here.
    expect(items[0]).not.toHaveProperty('groupTotalGrams');
  });
});

// The stated kcal of 0 wins over the calories of 90. The negative fibre and the wordy sugar are
// left out of the result, whereas micronutrients that were not mentioned at all become 0.
test('unknown micronutrients become 0, while unreadable ones stay unknown', () => {
  expect(
    normalizeDraftPer100({ kcal: 0, calories: 90, fiber_g: -1, sugar_g: 'много', iron_mg: '2,5' }),
  ).toEqual({
    ...{ kcal: 0, protein: 0, fat: 0, carbs: 0 },
    ...{ calcium_mg: 0, iron_mg: 2.5, omega3_g: 0, sodium_mg: 0 },
  });
});

test('values per 100 g that an item lacks are worked out from its macros', () => {
  // The 9 g of protein in 200 g give 4.5 per 100 g, while the stated fat of 2.5 stands although
  // the item's own 9 g would give 4.5. An item of 0 g must yield 0 and not a division by zero.
  const item = draft({ grams: 200, protein: 9, fat: 9, per100: { kcal: 0, protein: 0, fat: 2.5, carbs: 0 } });
  expect(per100ForDraftItem(item)).toEqual({ kcal: 0, protein: 4.5, fat: 2.5, carbs: 0 });
  expect(per100ForDraftItem(draft({ grams: 0, kcal: 50 })).kcal).toBe(0);
});

test('a snapshot leaves removed items out and gives a typed food an id and values per 100 g', () => {
  // 300 kcal in 150 g make 200 per 100 g. The null state in the snapshot is that of the food, so
  // the draft's 'added' does not leak into it.
  const typed = draft({ id: 'manual_food_1', grams: 150, kcal: 300, state: 'added' });
  expect(draftItemsSnapshot([draft({ state: 'removed' }), typed])).toMatchObject([
    { food_id: 'manual_food_1', state: null, per100: { kcal: 200, fiber_g: 0 }, macros: { kcal: 300 } },
  ]);
});

test('an item comes back from a snapshot as it went in', () => {
  const [item] = readSnapshotItems([
    {
      ...{ food_id: 'rice', name: 'Рис', grams: 200, per100: { kcal: 116, fiber_g: 1 }, display_pieces: 2 },
      ...{
        state: 'cooked',
        raw_equivalent: { raw_grams: 70, purchase_form: 'dry' },
        member_portions: [{ grams: 300 }],
      },
    },
  ]);
  // Reading appends the position to the id, so a second reading turns rice_0 into rice_0_0. That
  // is the one difference allowed.
  expect(readSnapshotItems(draftItemsSnapshot(item ? [item] : []))).toEqual([{ ...item, id: 'rice_0_0' }]);
});

describe('a food of the catalogue', () => {
  const rice = {
    ...{ id: 'abc', name: 'Рис', per100: { kcal: 116, p: 2.25 }, default_amount: 180 },
    raw_equivalent: { ready_grams: 100, raw_grams: 35, purchase_grams: 35 },
  };

  test('has whole calories and tenths of the other macros', () => {
    // 116 × 1.254 is 145.46, rounded to 145, and 2.25 × 1.254 is 2.82, rounded to 2.8.
    expect(draftFromNutritionFood(rice, 125.4)).toMatchObject({
      id: 'food_abc_1254',
      kcal: 145,
      protein: 2.8,
      state: 'added',
    });
  });

  // The equivalent is stated for 100 g ready and has to be scaled: 35 × 250 / 100 = 87.5.
  test('has the raw weight of its own amount, not that of the catalogue’s 100 g', () => {
    expect(draftFromNutritionFood(rice, 250)).toMatchObject({
      planned_raw_grams: 87.5,
      planned_purchase_grams: 87.5,
    });
  });

  // Text that is no number falls back on the default amount, but a typed 0 is respected and a
  // negative weight is raised to 0.
  test.each([
    ['', 180],
    ['много', 180],
    ['0', 0],
    ['-20', 0],
    ['72,5', 72.5],
  ])('with "%s" typed weighs %d g', (typed, grams) => {
    expect(searchResultDraft(rice, typed).grams).toBe(grams);
  });
});

test('a typed food needs a name and a weight, and its macros are typed per 100 g', () => {
  const fields = { name: ' Сырник ', grams: '150', kcal: '120,5', protein: '', fat: '3', carbs: 'x' };
  // 150 g at 120.5 kcal per 100 g are 180.75, rounded to 181, and the fat is 3 × 1.5 = 4.5.
  // Unreadable macros count as 0 and do not block the item.
  expect(manualDraftItem(fields)).toMatchObject({
    name: 'Сырник',
    kcal: 181,
    protein: 0,
    fat: 4.5,
    carbs: 0,
  });
  expect(manualDraftItem({ ...fields, name: ' ' })).toBeNull();
  expect(manualDraftItem({ ...fields, grams: '0' })).toBeNull();
});
