/*
 * Pins the exact text of the ids that name a plan change, as the same change must give the same id
 * again. Patch ids are made of plan, week, patch and fingerprint and are shortened with a digest;
 * item edits list the item's place and grams and are cut at a fixed length.
 */
import {
  makeInventoryTodayRebuildApplyRequestId,
  makeMealItemGramsEditApplyRequestId,
  makeMealItemRemoveApplyRequestId,
  makeRecipePatchApplyRequestId,
  makeRemainingMealRebalanceApplyRequestId,
} from './patchRequestIds';

const week = { week_key: '2025-01-06', week_index: 0 };
const item = {
  ...week,
  ymd: '2025-01-08',
  day_index: 2,
  meal_index: 1,
  item_index: 0,
  food_id: 'oats_raw',
  old_grams: 150,
};

// Each run of characters other than letters, digits, dots and hyphens becomes one underscore, and
// those at the ends go: `__a__:b.` gives `a_b.`. A plan id without a usable letter leaves an empty
// part, which is dropped without the fallback word `plan`.
test.each([
  [
    { ...week, plan_id: 'P 1', patch_id: 'Patch-7', expected_before_fingerprint: 'AbCdEf12' },
    'p_1:2025-01-06:0:patch-7:abcdef12',
  ],
  [{}, 'plan:week:week_index:patch:before'],
  [{ plan_id: ' Plan A/B ', patch_id: '__a__:b.' }, 'plan_a_b:week:week_index:a_b.:before'],
  [{ plan_id: 'План' }, 'week:week_index:patch:before'],
])('the patch %j is named %s', (patch, name) => {
  expect(makeRecipePatchApplyRequestId(patch)).toBe(`recipe_patch_apply:${name}`);
  expect(makeRemainingMealRebalanceApplyRequestId(patch)).toBe(`remaining_meal_rebalance_apply:${name}`);
  expect(makeInventoryTodayRebuildApplyRequestId(patch)).toBe(`inventory_today_rebuild_apply:${name}`);
});

test("a patch's overlong id is bounded with a digest and keeps the fingerprint", () => {
  const id = makeRecipePatchApplyRequestId({
    plan_id: 'p'.repeat(120),
    expected_before_fingerprint: 'abcdef12',
  });
  // Unbounded it would have 170 characters; the cut falls in the run of p, so the end survives.
  expect(id).toMatch(/^recipe_patch_apply:[0-9a-z]{14}:p+:week:week_index:patch:abcdef12$/);
  expect(id).toHaveLength(128);
});

test('an item edit is named by its place and grams, and a 0 is a place', () => {
  const place = 'plan:2025-01-06:0:2025-01-08:2:1:0:oats_raw:150';
  expect(makeMealItemGramsEditApplyRequestId({ ...item, new_grams: 120.5 })).toBe(
    `meal_item_grams_edit:${place}:120.5`,
  );
  expect(makeMealItemRemoveApplyRequestId(item)).toBe(`meal_item_remove:${place}`);
  expect(makeMealItemGramsEditApplyRequestId({})).toBe(
    'meal_item_grams_edit:plan:week:week_index:ymd:day:meal:item:food:old:new',
  );
});

test("an item edit's overlong id is simply cut", () => {
  // The prefix and its colon take 17 characters, which leaves 103 for the plan id and none for the
  // rest.
  expect(makeMealItemRemoveApplyRequestId({ ...item, plan_id: 'p'.repeat(200) })).toBe(
    'meal_item_remove:'.padEnd(120, 'p'),
  );
});
