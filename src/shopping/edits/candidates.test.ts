/*
 * Checks which candidates become offers, using plain objects in place of a service answer. The
 * table passes a single candidate per row, so that each row tries one rule alone; the tests after
 * it cover merged duplicates and the limit on what is shown.
 */
import { replacementFoodsOf, shownCandidates } from './candidates';

const withVariants = (...variants: object[]) => ({ variant_group: { variants } });
/**
 * The old food has two ids here, one dry and one boiled, and neither may be offered.
 */
const offered = (...items: object[]) => replacementFoodsOf({ items }, ['rice_dry', 'rice_boiled']);

test.each<[string, object, boolean]>([
  ['a food without variants', { id: 'carrot' }, true],
  ['a cooked food, whatever its spelling', { id: 'beet', name: 'Свёкла Варёная' }, false],
  ['a dish', { id: 'plov', tags: ['recipe'] }, false],
  ['a baked fruit', { id: 'apple_baked', cats: ['fruit'] }, false],
  [
    'dairy in any state',
    { id: 'kefir', cats: ['Dairy'], ...withVariants({ food_id: 'kefir', state: 'x' }) },
    true,
  ],
  ['bread', { id: 'lavash', ...withVariants({ food_id: 'lavash', state: 'x' }) }, true],
  [
    'another known state',
    { id: 'peas_dry', ...withVariants({ food_id: 'peas_dry', state: 'canned' }) },
    false,
  ],
  ['a raw method', { id: 'cod', tags: ['ready'], ...withVariants({ food_id: 'cod', method: 'RAW' }) }, true],
  ['dry by its name', { id: 'peas', name: 'Горох сухой', ...withVariants({ food_id: 'other' }) }, true],
  ['variants that say nothing', { id: 'peas', ...withVariants({ food_id: 'other' }) }, false],
  ['the old food itself', { id: 'rice', ...withVariants({ food_id: 'rice_dry', state: 'dry' }) }, false],
  ['no id', { name: 'Морковь' }, false],
])('%s: %j is offered: %s', (_, candidate, isOffered) => {
  // One candidate goes in, so the flag turned into 1 or 0 is the expected length.
  expect(offered(candidate)).toHaveLength(Number(isOffered));
});

test('a cooked food is offered once, as what is bought for it', () => {
  const dry = { food_id: 'bulgur_dry', food_name: 'Булгур', state: 'Dry', per100: { p: 12 } };
  // The cooked variant is passed over and the dry one supplies id, name and macros, hence 12 and
  // not 3. The plain `bulgur_dry` after it is dropped as a duplicate.
  const boiled = { id: 'bulgur_boiled', per100: { p: 3 }, ...withVariants({ state: 'cooked' }, dry) };

  expect(offered(boiled, { id: 'bulgur_dry' })).toEqual([
    { id: 'bulgur_dry', name: 'Булгур', per100: { p: 12 } },
  ]);
});

test('the search looks through all candidates, though only forty are shown', () => {
  const foods = offered(
    ...Array.from({ length: 45 }, (_, at) => ({ id: `food_${at}`, name: `Крупа ${at}` })),
  );

  expect(shownCandidates(foods, '')).toHaveLength(40);
  // Entry 44 lies beyond the first forty, so it is found only if the filter runs before the cut.
  expect(shownCandidates(foods, ' КРУПА 44 ')).toEqual([foods[44]]);
});
