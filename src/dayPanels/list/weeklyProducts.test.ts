/*
 * Checks the three functions that prepare the week's products and the strength preview, using
 * small hand-made weeks. The first test feeds meal items to the adder and compares the rows as
 * text. The second builds rows from both a service list and a menu, and lets the chooser pick
 * between them. The last one looks at which day's strength work is previewed for a given today.
 */
import { buildWeeklyProductList, roundWeekAmount } from './buildWeeklyProductList';
import { strengthFocusPreview } from './strengthFocusPreview';
import { shoppingListProductRows, weeklyProductsForView } from './weeklyProductsForView';

/**
 * Each argument becomes one day with a single meal, so the first test's two arrays are two days.
 */
const weekOf = (...meals: object[][]) => meals.map((items) => ({ meals: [{ items }] }));
const textsOf = (rows: { name: string; amountText: string }[]) =>
  rows.map(({ name, amountText }) => `${name}: ${amountText}`);

test("a week's products are added up by food and unit, in alphabetical order", () => {
  const week = weekOf(
    [
      { id: 'egg', name: 'Яйцо', grams: 100.3, pieces: 2.25 },
      { id: 'oil', name: 'Масло', display_grams: 12.34, grams: 900 },
      { id: 'egg', name: 'Яйцо', grams: 3, display_unit: 'шт' },
    ],
    [
      { id: 'egg', name: 'Яйцо С1', grams: 50.3 },
      { id: 'rice', name: 'Рис', grams: '100,5' },
      { id: 'tea', name: 'Чай', grams: 0 },
      { name: 'Ёрш', grams: 200, pieces: 12.4, piece_unit: 'тушки' },
      { grams: 10 },
    ],
  );
  // The two gram entries for the egg give 100.3 + 50.3 = 150.6, shown as 151, under the name that
  // came first. Its entry in pieces stays a row of its own. Oil takes `display_grams` over
  // `grams`. Rice with a comma in its amount, tea with zero grams and the item without a name give
  // no row.
  expect(textsOf(buildWeeklyProductList(week))).toEqual([
    'Ёрш: 200 г (≈ 12 тушки)',
    'Масло: 12.3 г',
    'Яйцо: 151 г (≈ 2.3 шт)',
    'Яйцо: 3 шт',
  ]);
  expect([roundWeekAmount(NaN), roundWeekAmount(99.96), roundWeekAmount(150.6)]).toEqual([0, 100, 151]);
});

test.each([
  ['the family list', true, 'family', 'family_week', true, 'list'],
  ["an empty family list gives way to the week's menu", true, 'family', 'family_week', false, 'week'],
  [
    'own portions that came as a family list',
    true,
    'family',
    'my_family_week_plan_member_portions',
    true,
    'week',
  ],
  ['own products in a family', true, 'mine', 'family_week', true, 'week'],
  ['a member without a family', false, 'mine', 'personal', true, 'week'],
] as const)('%s', (_name, hasActiveFamily, viewMode, source, isFilled, expected) => {
  // The item has no name, so its row is called by its `food_id`, and 349.6 g is shown as 350.
  const list = { source, items: isFilled ? [{ food_id: 'oats', total_grams: 349.6 }] : [] };
  const rows = weeklyProductsForView({
    hasActiveFamily,
    viewMode,
    list,
    listRows: shoppingListProductRows(list),
    weekRows: buildWeeklyProductList(weekOf([{ id: 'menu', grams: 5 }])),
  });
  expect(textsOf(rows)).toEqual([expected === 'list' ? 'oats: 350 г' : 'menu: 5 г']);
});

test.each([
  ["today's work", ['heavy', 'recovery', 'light'], 0, 'heavy today'],
  ['the next work after a rest', ['heavy', 'recovery', 'light'], 1, 'light next'],
  ['work that lies behind', ['heavy', 'recovery', 'none'], 1, 'heavy next'],
  ["today's rest in a week without work", ['none', 'recovery'], 1, 'recovery today'],
  ['nothing', [], 0, ' '],
])('the strength preview shows %s', (_name, types, today, expected) => {
  const week = types.map((day_type) => ({ workout: { strength_focus: { enabled: true, day_type } } }));
  const preview = strengthFocusPreview(week, today);
  // Without a preview both halves are empty and only the space between them is left, hence the
  // expected `' '`.
  expect(`${preview?.day_type ?? ''} ${preview?._preview_mode ?? ''}`).toBe(expected);
});
