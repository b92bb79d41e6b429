/*
 * Pins the words shown for a food response and for a diary's completeness, near their thresholds
 * and where the order of the checks matters.
 */
import { foodResponseChipLabels, foodResponseLabel } from './foodResponseLabels';
import { mapAccuracyText } from './mapAccuracyText';

// The rows set word against figure: 80 outweighs «low», and 69.6 and 44.9 stay just under 70 and
// 45.
test.each([
  ['резкий', 'low', 80],
  ['средний', 'moderate', 10],
  ['средний', '', 69.6],
  ['мягкий', '', 44.9],
  ['мягкий', 'Soft', null],
  ['скрытый', '', null],
])('the answer to the food is «%s» with the class "%s" and the index %s', (label, word, index) => {
  expect(foodResponseLabel({ response_class: word, response_index_avg: index })).toBe(label);
});

test('of six signals in the food, the least heavy one finds no room', () => {
  const chips = foodResponseChipLabels({
    late_fast_carb: true,
    liquid_carb_present: true,
    fat_refined_carb_combo_day: true,
    low_satiety_day: true,
    protein_protected: true,
    fiber_low: true,
  });
  expect(chips).toHaveLength(5);
  expect(chips).not.toContain('мало клетчатки');
});

// «partial_full» matches two patterns and must read as the first; an unknown word comes back as it
// is, and an empty one gets the fallback.
test.each([
  ['HIGH', 'данных достаточно'],
  ['partial_full', 'данных достаточно'],
  ['partial', 'видно главное'],
  ['sparse', 'данных мало'],
  ['Иначе', 'Иначе'],
  ['', 'точность скрыта'],
])('a diary of the completeness "%s" reads «%s»', (code, text) => expect(mapAccuracyText(code)).toBe(text));
