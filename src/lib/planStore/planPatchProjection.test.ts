/*
 * Checks what prepared patches do to a small plan, and which patches are passed over. The
 * fixture's patch is aimed at the first meal of the second day, which `targetMeal` reads back, so
 * the rest of the plan serves to show what stays untouched. Most tests go through `project`, which
 * starts from a new plan on each call. Where nothing may apply, the test asks for the identical
 * object, because callers detect that case by identity.
 */
import { readList, readRecords } from '../read';
import {
  projectPlanWithMutationOperations,
  projectPlanWithServerPreparedPatches,
} from './planPatchProjection';
import { cottageCheesePatch, smallPlan, targetMeal } from './planStore.fixture';

const project = (...patches: unknown[]) => projectPlanWithServerPreparedPatches(smallPlan(), patches);
const days = (plan: Record<string, unknown>) => readRecords(plan.week_plan);

test('a patch replaces the items of its meal and sums the meal and the day anew', () => {
  const plan = project(cottageCheesePatch());

  expect(targetMeal(plan)).toMatchObject({
    title: 'Овсянка',
    items: [{ name: 'Творог' }],
    items_full: [{ name: 'Творог' }],
    totals: { kcal: 181.5, p: 25.88, f: 7.5, c: 2.7 },
  });
  // The rest of the day adds 400 kcal, 10 p, 5 f and 20 c to the patched meal: 181.5 + 400 = 581.5
  // kcal.
  expect(days(plan)[1]?.totals).toEqual({ kcal: 581.5, p: 35.88, f: 12.5, c: 22.7 });
});

test('amounts written as text count, and unreadable ones count as nothing', () => {
  // Only the first item counts: 200 kcal per 100 g times 150 g gives 300. The second has no
  // readable weight and the third no `per100`, so each adds 0.
  const materialized_items = [
    { grams: '150', per100: { kcal: 200 } },
    { grams: 'много', per100: { kcal: 500 } },
    { grams: 50 },
  ];
  expect(targetMeal(project(cottageCheesePatch({ materialized_items }))).totals).toEqual({
    kcal: 300,
    p: 0,
    f: 0,
    c: 0,
  });
});

test("the service's own totals are taken as they are, the patch's before the operation's", () => {
  // Meal totals stand in both places, and the patch's 3 wins over the operation's 1. Day totals
  // stand only in the operation, so its 2 is taken.
  const operations = [{ op: 'replace_meal_items', meal_totals: { kcal: 1 }, day_totals: { kcal: 2 } }];
  const plan = project(cottageCheesePatch({ operations, meal_totals: { kcal: 3 } }));

  expect(targetMeal(plan).totals).toEqual({ kcal: 3 });
  expect(days(plan)[1]?.totals).toEqual({ kcal: 2 });
});

test('only the path to the meal is copied, and the two item lists share nothing', () => {
  const plan = smallPlan();
  const patch = cottageCheesePatch();
  const projected = projectPlanWithServerPreparedPatches(plan, [patch]);

  // Both arguments must still equal newly built fixtures, so neither was changed in place.
  expect([plan, patch]).toEqual([smallPlan(), cottageCheesePatch()]);
  // `toBe` compares identity here: an equal copy of the untouched day or meal would fail.
  expect(days(projected)[0]).toBe(days(plan)[0]);
  expect(readList(days(projected)[1]?.meals)[1]).toBe(readList(days(plan)[1]?.meals)[1]);

  const { items, items_full } = targetMeal(projected);
  const per100s = [items, items_full, patch.materialized_items].map((list) => readRecords(list)[0]?.per100);
  // Three different objects in the set mean that a later change to one list cannot show up in the
  // other or in the patch.
  expect(new Set(per100s).size).toBe(3);
});

// Each row gives the patch's fields, the marks expected on its item and those expected on the
// meal. The rebalance row has a null recipe id, so no recipe marks appear, and its `created_at` is
// not copied, as only the inventory kind does that.
test.each([
  [
    { patch_kind: 'recipe', recipe_id: 'r1', recipe_title: 'Сырники' },
    { recipe_patch_id: 'patch-1', recipe_id: 'r1', recipe_title: 'Сырники' },
    {
      recipe_patch_applied: true,
      recipe_patch_id: 'patch-1',
      recipe_patch_kind: 'recipe',
      recipe_id: 'r1',
      recipe_title: 'Сырники',
    },
  ],
  [
    { patch_kind: 'rebalance_remaining_meal_portions', recipe_id: null, created_at: 'noon' },
    { portion_rebalance_patch_id: 'patch-1', portion_rebalance_adjusted: true },
    { portion_rebalance_patch_applied: true, portion_rebalance_patch_id: 'patch-1' },
  ],
  [
    { patch_kind: 'inventory_today_rebuild_meal', created_at: 'noon' },
    { inventory_rebuild_patch_created_at: 'noon' },
    { inventory_rebuild_patch_applied: true, inventory_rebuild_patch_id: 'patch-1' },
  ],
])('the patch %j leaves its own marks on items and meal', (fields, itemMarks, mealMarks) => {
  const patch = cottageCheesePatch({ ...fields, materialized_items: [{}] });
  // With the item empty and the ordinary meal fields split off, nothing but marks is left, so the
  // exact comparison also catches a mark too many.
  const { title, totals, items, items_full, ...marks } = targetMeal(project(patch));
  const common = { nutrition_plan_patch_id: 'patch-1', nutrition_plan_patch_kind: fields.patch_kind };

  expect(items).toEqual([{ ...common, ...itemMarks }]);
  expect(marks).toEqual({ ...common, nutrition_plan_patch_applied: true, ...mealMarks });
});

test("a second patch of a meal replaces the items and keeps the first one's recipe", () => {
  const second = cottageCheesePatch({ patch_id: 'patch-2', materialized_items: [{ name: 'Йогурт' }] });
  // The second patch names no recipe, so nothing overwrites the `recipe_id` that the first one
  // left on the meal.
  const meal = targetMeal(project(cottageCheesePatch({ recipe_id: 'r1' }), second));

  expect(meal).toMatchObject({
    items: [{ name: 'Йогурт' }],
    nutrition_plan_patch_id: 'patch-2',
    recipe_id: 'r1',
  });
});

const replace = { op: 'replace_meal_items' };

// The row with the day written as text also replaces `target`. Otherwise the valid day in there
// would be used and the patch would apply.
test.each([
  ['no id', { patch_id: ' ' }],
  ['two operations', { operations: [replace, replace] }],
  ['an unknown operation', { operations: [{ op: 'add_items' }] }],
  ['no items', { materialized_items: [] }],
  ['an item that is no record', { materialized_items: [{}, null] }],
  ['a day written as text', { day_index: '1', target: { meal_index: 0 } }],
  ['a day after the last', { day_index: 2 }],
  ['a meal after the last', { meal_index: 2 }],
  ['another week', { week_key: '2026-03-16' }],
])('a patch with %s gives back the very same plan', (_fault, fields) => {
  const plan = smallPlan();
  expect(projectPlanWithServerPreparedPatches(plan, [cottageCheesePatch(fields)])).toBe(plan);
});

// Week keys are compared by their first ten characters. In the last row, '0' is passed over in
// favour of the target's number; read as a number, it would have sent the patch to the first day.
test.each([
  ['a week key that goes on with a time', {}, { week_key: '2026-03-09T00:00:00' }],
  ['any week key when the plan has none', { week_key: '' }, { week_key: '2030-01-07' }],
  ["the target's day when its own is text", {}, { day_index: '0' }],
])('a patch applies with %s', (_case, planFields, patchFields) => {
  const plan = projectPlanWithServerPreparedPatches(smallPlan(planFields), [cottageCheesePatch(patchFields)]);
  expect(targetMeal(plan).nutrition_plan_patch_applied).toBe(true);
});

test('of a list of operations only those that carry a prepared patch are applied', () => {
  // The second operation has the right name but no patch, and the third a good patch under another
  // name. Had the third been applied too, the id would be 'patch-2'.
  const plan = projectPlanWithMutationOperations(smallPlan(), [
    { op: 'apply_server_prepared_plan_patch', patch: cottageCheesePatch() },
    { op: 'apply_server_prepared_plan_patch' },
    { op: 'other', patch: cottageCheesePatch({ patch_id: 'patch-2' }) },
  ]);
  expect(targetMeal(plan).nutrition_plan_patch_id).toBe('patch-1');
});
