/*
 * Checks the amount line of a draft item, from which raw weight source wins to when food is
 * counted in pieces, by overriding single fields of the fixture's 100 g item.
 */
import { draftItemAmountText } from './amountText';
import type { AutoPlanDraftItem } from './draftItem';
import { draft } from './draftItem.fixture';

// The rows sit on the edges of the rules: 102 g raw against 100 g is too close to mention while
// 103 g is shown, 20 g of egg still makes one piece, and "eggplant" must not pass for an egg.
test.each<[string, Partial<AutoPlanDraftItem>]>([
  ['150 г готового · ≈ 172,5 г сырого', { name: 'Куриная грудка', food_method: 'baked', grams: 150 }],
  ['150 г', { name: 'Куриная грудка', grams: 150 }],
  ['150 г', { name: 'Гречка варёная', grams: 150 }],
  [
    '200 г готового · ≈ 70 г сырого',
    { name: 'Рис варёный', grams: 200, raw_equivalent: { raw_per_ready_factor: 0.35, raw_grams: 1 } },
  ],
  [
    '200 г готового · ≈ 80 г сырого',
    { grams: 200, raw_equivalent: { raw_grams: 40, ready_grams: 100, state: 'cooked' } },
  ],
  ['120 г продукта · ≈ 80 г сырого', { grams: 120, raw_equivalent: { raw_grams: 80 } }],
  ['100 г', { planned_raw_grams: 102 }],
  ['100 г продукта · ≈ 103 г сырого', { planned_raw_grams: 103, raw_equivalent: { raw_grams: 50 } }],
  ['2 шт (≈ 110 г)', { food_id: 'egg_boiled', grams: 110 }],
  ['1 шт (≈ 20 г)', { name: 'Яйцо', grams: 20 }],
  ['3 шт (≈ 100 г)', { raw_equivalent: { raw_food_id: 'hen-eggs' }, display_pieces: 3 }],
  ['0 шт', { name: 'Яйцо', grams: 0 }],
  ['60 г', { name: 'Яйцо перепелиное', food_id: 'quail_egg_boiled', grams: 60 }],
  ['100 г', { food_id: 'eggplant' }],
  ['100 г', { name: 'Творог 5%', food_id: 'lunch_egg_boiled_0_0_candidate_2' }],
])('"%s" for %j', (text, fields) => {
  expect(draftItemAmountText(draft(fields))).toBe(text);
});
