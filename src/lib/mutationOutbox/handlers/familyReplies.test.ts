/*
 * Checks the three family reply validators against replies built from fixtures. For each kind of
 * change a sound reply is prepared once, and each test alters single values of it by path and
 * looks at the verdict. The cases fall into two groups: a reply that does not prove this write
 * gives null, while a replacement or removal with a proven receipt but a faulty delta is still
 * acknowledged with `delta_valid` false.
 */
import { readRecords, type JsonRecord } from '../../read';
import {
  altered,
  deltaFor,
  FAMILY_ID,
  familyRebuild,
  familyRemoval,
  familyReplacement,
  operationOf,
  receiptFor,
  WEEK,
} from '../mutations.fixture';
import type { EnqueueMutationInput } from '../operation';
import {
  validateFamilyBaseFoodReplacementResponse,
  validateFamilyInventoryTodayRebuildBatchResponse,
  validateFamilyShoppingItemRemovalResponse,
  type ReplyValidator,
} from './familyReplies';

/** Gives the validator's verdict on a sound reply with some of its values changed. */
function judge(
  validate: ReplyValidator,
  input: EnqueueMutationInput,
  own: (delta: JsonRecord) => JsonRecord,
) {
  // The operation, receipt and delta are made once per validator, and the returned function
  // applies the changes on each call. Values from `own` are spread last, so they can replace the
  // common delta.
  const operation = operationOf(input);
  const mutation_receipt = receiptFor(operation);
  const { base_revision, new_revision } = mutation_receipt;
  const delta = deltaFor(operation);
  const reply = {
    ok: true,
    family_id: FAMILY_ID,
    ...WEEK,
    base_revision,
    new_revision,
    mutation_receipt,
    delta,
  };
  return (changes: JsonRecord = {}) => validate(operation, altered({ ...reply, ...own(delta) }, changes));
}

/**
 * Listed as 2 then 1, so that the rebuild checks are also run on entries whose order differs from
 * their numbering.
 */
const patches = [{ patch_id: 'patch_2' }, { patch_id: 'patch_1' }];
const replacement = judge(validateFamilyBaseFoodReplacementResponse, familyReplacement(), (delta) => ({
  replacements_count: 2,
  replacements: delta.replacements,
}));
/**
 * Reversing the removals makes the sound reply itself prove that order does not matter.
 */
const removal = judge(validateFamilyShoppingItemRemovalResponse, familyRemoval(), (delta) => ({
  removals_count: 2,
  delta: { ...delta, removals: readRecords(delta.removals).reverse() },
}));
/**
 * The rebuild is for a member's own portions, which is why its sound mode is
 * `family_member_portion` and `family_base` is among the refused changes below.
 */
const rebuild = judge(
  validateFamilyInventoryTodayRebuildBatchResponse,
  familyRebuild({ own: true, base: 4 }),
  () => ({
    canonical: true,
    mode: 'family_member_portion',
    patches_count: 2,
    patches,
    delta: { kind: 'family_inventory_today_rebuild', patches },
  }),
);

// A sound rebuild still reports `delta_valid` false, since its validator sets that value in every
// reply it passes. The last case adds a third patch that repeats patch_2: ids are compared as
// sets, so the repeat changes nothing.
test('sound replies pass, whatever the order of their entries', () => {
  expect(replacement()).toMatchObject({ delta_valid: true, delta: { replacements: { length: 2 } } });
  expect(removal()).toMatchObject({ delta_valid: true });
  expect(rebuild()).toMatchObject({ delta_valid: false });
  expect(rebuild({ 'patches.2': patches[0] })).not.toBeNull();
});

// Two cases change a revision in the reply and in its receipt together. The two then agree with
// each other, so a refusal has to come from comparing the receipt with the operation.
test.each([
  { ok: 'true' },
  { family_id: 'fam_2' },
  { new_revision: 99 },
  { base_revision: 3, 'mutation_receipt.base_revision': 3 },
  { new_revision: 4, 'mutation_receipt.new_revision': 4 },
  { 'mutation_receipt.request_id': 'another_request' },
  { 'mutation_receipt.owner_scope': 'personal' },
  { 'mutation_receipt.revision_kind': 'personal_plan' },
  { mutation_receipt: null },
])('no kind of reply passes with %j', (changes) => {
  expect([replacement, removal, rebuild].map((verdict) => verdict(changes))).toEqual([null, null, null]);
});

// Setting the first patch id to patch_1 leaves both entries with the same id. The set then has one
// member against two targets, and the reply is refused although its count of 2 is right.
test.each([
  [{ week_index: 3 }, removal],
  [{ week_key: '2025-03-10' }, rebuild],
  [{ canonical: false }, rebuild],
  [{ mode: 'family_base' }, rebuild],
  [{ mutation_stream: 'family_plan' }, rebuild],
  [{ 'delta.revision_kind': 'family_plan' }, rebuild],
  [{ 'delta.kind': 'family_shopping_item_remove' }, rebuild],
  [{ patches_count: 1 }, rebuild],
  [{ 'patches.0.patch_id': 'patch_1' }, rebuild],
  [{ 'delta.patches.0.patch_id': 'patch_9' }, rebuild],
])('a reply with %j is about another write', (changes, verdict) => {
  expect(verdict(changes)).toBeNull();
});

// The receipt stays sound in these cases, so the write counts as done. Even a wrong count or an
// emptied list outside the delta is enough to have the delta swapped for the placeholder.
test.each([
  { replacements_count: 1 },
  { replacements: [] },
  { 'delta.week_index': 3 },
  { 'delta.replacements.0.old_grams': 0 },
  { 'delta.replacements.0.new_food_id': 'millet' },
  { 'delta.replacements.0.day_index': 1 },
])('a replacement with %j is acknowledged, with a placeholder for its delta', (changes) => {
  expect(replacement(changes)).toMatchObject({
    delta_valid: false,
    delta: { family_id: FAMILY_ID, ...WEEK, replacements: [], shopping: { refresh_required: true } },
  });
});

// Unlike a replacement, a removal gets no placeholder, so only the flag tells a reader not to use
// the delta.
test.each([{ removals_count: 3 }, { 'delta.family_id': 'fam_2' }, { 'delta.removals.0.day_index': 0 }])(
  'a removal with %j is acknowledged without a trusted delta',
  (changes) => expect(removal(changes)).toMatchObject({ ok: true, delta_valid: false }),
);
