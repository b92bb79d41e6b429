/*
 * These tests cover both halves of the result. The first passes the test service's own answer
 * through the client for 190 g of one food, and the second passes a handwritten answer straight to
 * the reader.
 */
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { getFoodReplacementCandidates } from '@/lib/nutrition/foodReplacementClient';
import { readReplacementCandidates } from './readReplacementCandidates';

test('other foods, and other ways to prepare the same one with the amount that takes its place', async () => {
  await signIn(startService());
  const answer = await getFoodReplacementCandidates('buckwheat_boiled', 190);
  const { foods, variants } = readReplacementCandidates(answer);
  expect(foods).toContainEqual(expect.objectContaining({ food_id: 'spelt_boiled', name: 'Полба отварная' }));
  expect(variants[0]).toMatchObject({
    name: 'Гречневая крупа сухой вес',
    replacementVariantId: 'buckwheat_dry',
    suggestedGrams: expect.any(Number),
  });
});

test('a variant without a food is left out, and one without an amount of its own takes the calculated one', () => {
  // The first entry has neither food_id nor foodId, so it yields nothing. The second has no title,
  // so its id serves as its name, and without suggested_grams it takes 60 from
  // calculation.new_grams.
  const variants = [
    { title: 'Рис' },
    { foodId: 'rice_dry', calculation: { new_grams: 60 }, suggested_macros: { p: 4 } },
  ];
  expect(readReplacementCandidates({ old_food: { variant_group: { variants } } })).toMatchObject({
    foods: [],
    variants: [
      { id: 'rice_dry', name: 'rice_dry', suggestedGrams: 60, suggestedMacros: { protein: 4, fat: 0 } },
    ],
  });
});
