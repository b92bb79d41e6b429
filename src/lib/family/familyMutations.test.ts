/*
 * Checks what the family enqueue calls put into the outbox: ids, keys, scope, payload and the
 * effect shown before the service answers. The operations are read as returned or from the stored
 * list and are never sent by these tests. One set of week, row and position constants feeds both
 * the inputs and the expected values, so an expected key such as
 * `plan:family:fam_1:2026-03-09:remove:row_oats` can be read straight from them.
 */
import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { getMutationOutboxOperations } from '../mutationOutbox/runtime';
import {
  enqueueFamilyBaseFoodReplacementBatch,
  enqueueFamilyNutritionShoppingListItemPurchased,
  enqueueFamilyShoppingItemRemovalBatch,
  type QueuedRemoval,
} from './familyMutations';

const week = { family_id: 'fam_1', week_key: '2026-03-09', week_index: 2 };
const row = { ...week, base_revision: 12, target_item_key: 'row_oats' };
const position = { day_index: 1, meal_index: 0, item_index: 2, food_id: 'oats' };
/**
 * Two values are off on purpose: a member is named although the scope is the shared meals, and the
 * remainder is below zero. The tests show the first becoming null and the second 0.
 */
const removal: QueuedRemoval = {
  ...row,
  food_id: 'oats',
  target_scope: 'family_base',
  target_user_id: 'usr_family',
  removed_visible_grams: 120,
  remaining_total_grams: -5,
  targets: [position],
};
const replacement = {
  ...row,
  old_food_id: 'oats_boiled',
  old_visible_food_id: 'oats',
  new_food_id: 'buckwheat',
  targets: [{ day_index: 1, meal_index: 0, old_food_id: 'oats_boiled' }],
};
/**
 * What both batch payloads must contain. `plan_id` and `planner` are not in the inputs, so null
 * and `v2` are the defaults.
 */
const batchFields = {
  ...week,
  expected_family_id: 'fam_1',
  mutation_contract_version: 1,
  base_revision: 12,
  plan_id: null,
  planner: 'v2',
};

beforeEach(async () => {
  // With the clock faked, work waiting on a timer runs only when a test moves time on, and none
  // does after this setup.
  jest.useFakeTimers();
  await signIn(startService(), 'family');
  // The sign-in's own drain must be over, or it takes up what the test queues.
  await jest.advanceTimersByTimeAsync(0);
});
afterEach(signOut);

test('a row ticked and unticked before anything was sent is one change, the last', async () => {
  // The key's spaces have to go before it becomes part of the ids, and the empty food id and zero
  // grams are to be stored as null.
  const mark = { ...week, item_key: ' row_oats ', food_id: '', planned_grams: 0 };
  await enqueueFamilyNutritionShoppingListItemPurchased({ ...mark, is_purchased: true });
  const last = await enqueueFamilyNutritionShoppingListItemPurchased({ ...mark, is_purchased: false });

  // Both marks have the same semantic key, so the later one takes the earlier one's place instead
  // of queueing behind it.
  expect(await getMutationOutboxOperations()).toEqual([last]);
  expect(last).toMatchObject({
    actor: { user_id: 'usr_family', account_id: 'acc_family' },
    request_id: expect.stringMatching(/^family_shopping_item:\w+:fam_1:2026-03-09:row_oats$/),
    scope: { ...week, list_scope: 'family', item_id: 'row_oats' },
    payload: { expected_family_id: 'fam_1', food_id: null, planned_grams: null, request_id: last.request_id },
    optimistic_effect: { entity_key: 'shopping:family:fam_1:2026-03-09:row_oats', is_purchased: false },
  });
});

test('a removal from the shared meals names nobody, and empties the row when nothing remains', async () => {
  const { request_id, semantic_key, scope, payload } = await enqueueFamilyShoppingItemRemovalBatch(removal);
  expect(request_id).toMatch(/^family_item_remove:\w+:fam_1:2026-03-09:row_oats:oats$/);
  expect(semantic_key).toBe('plan:family:fam_1:2026-03-09:remove:row_oats');
  expect(scope.revision_kind).toBe('family_plan');
  // The remainder of -5 is raised to 0, and it is this 0 that makes `removal_all_visible` true.
  // Without a name, the food's id serves as one.
  expect(payload).toEqual({
    ...batchFields,
    request_id,
    target_scope: 'family_base',
    target_user_id: null,
    targets: [{ ...position, meal_slot: null, old_grams: null, rebalance_other_unconfirmed_meals: false }],
    reason: 'family_shopping_item_remove',
    target_item_key: 'row_oats',
    food_id: 'oats',
    food_name: 'oats',
    removed_visible_grams: 120,
    remaining_total_grams: 0,
    removal_all_visible: true,
  });
});

test("a removal of one's own restriction food goes on the member stream", async () => {
  // With 60 grams left the row is not emptied, and this time the member's id is kept.
  const own = { ...removal, target_scope: 'member_restriction', remaining_total_grams: 60 } as const;
  expect(await enqueueFamilyShoppingItemRemovalBatch(own)).toMatchObject({
    scope: { revision_kind: 'family_member_projection' },
    optimistic_effect: { target_user_id: 'usr_family', removal_all_visible: false },
  });
});

test('a replacement keeps what its row needs to be drawn', async () => {
  const operation = await enqueueFamilyBaseFoodReplacementBatch({
    ...replacement,
    new_food_name: ' Гречка ',
  });
  // `base_revision` is split off because it belongs in the scope and the payload, not among the
  // fields that draw the row.
  const { base_revision, ...shown } = { ...replacement, new_food_name: 'Гречка' };
  expect(operation).toMatchObject({
    request_id: expect.stringMatching(/^family_base_replace:\w+:fam_1:2026-03-09:row_oats:buckwheat$/),
    scope: { base_revision },
    payload: { ...batchFields, ...shown, reason: 'family_owner_selected_base_replacement' },
    optimistic_effect: { ...shown, entity_key: 'plan:family:fam_1:2026-03-09:base-food:row_oats' },
  });
});

test("a caller's overlong request id is bounded and still finds the change it has queued", async () => {
  const change = { ...replacement, request_id: 'r'.repeat(200) };
  const first = await enqueueFamilyBaseFoodReplacementBatch(change);
  // The prefix with its colon takes 20 characters, the middle part 14, one more colon 1 and the
  // cut id 93: 128 in all.
  expect(first.request_id).toMatch(/^family_base_replace:\w{14}:r{93}$/);
  // The same long id must be shortened to the same result each time, or a repeated call would
  // queue the change twice.
  expect(await enqueueFamilyBaseFoodReplacementBatch(change)).toEqual(first);
});

// Each case spoils one field of a good removal. A blank request id is refused, whereas one left
// out is replaced by a new one; -1 grams is raised to 0 first and so removes nothing.
test.each<[string, Partial<QueuedRemoval>]>([
  ['a blank request id', { request_id: '  ' }],
  ['no base revision', { base_revision: undefined }],
  ['no positions', { targets: [] }],
  ['nothing to remove', { removed_visible_grams: -1 }],
  ['no member for a restriction food', { target_scope: 'member_restriction', target_user_id: ' ' }],
])('a removal with %s is refused and nothing is stored', async (_, fields) => {
  await expect(enqueueFamilyShoppingItemRemovalBatch({ ...removal, ...fields })).rejects.toThrow(
    /^mutation_/,
  );
  // The refusal has to come before the write, so that no half-valid operation is left to be sent
  // later.
  expect(await getMutationOutboxOperations()).toEqual([]);
});

test('a guest queues nothing', async () => {
  await signOut();
  // An operation is stored under its user's id, so without one the call rejects instead of
  // queueing a change that belongs to nobody.
  await expect(enqueueFamilyBaseFoodReplacementBatch(replacement)).rejects.toThrow(
    'mutation_outbox_user_id_required',
  );
});
