/*
 * Checks when a family delta is accepted and what its accepted form looks like. The cases start
 * from a delta and receipt made for one operation and change single fields with `altered`, so that
 * a null can be traced to the changed field.
 */
import type { JsonRecord } from '../read';
import { normalizeAcceptedFamilyMutationDelta as normalize } from './familyDelta';
import {
  altered,
  deltaFor,
  familyRebuild,
  familyRemoval,
  familyReplacement,
  operationOf,
  receiptFor,
} from './mutations.fixture';

const replacement = operationOf(familyReplacement());
const removal = operationOf(familyRemoval('milk', { own: true, base: 4, requestId: 'removal_1' }));

test("a delta keeps the service's order and only the known fields, and normalises to itself", () => {
  // Day 1 is sent as text and ahead of day 0; the result must hold numbers in that same order.
  // Without the flat `shopping_projection`, the delta has to pass by its nested `shopping` object
  // alone.
  const sent = altered(deltaFor(removal), {
    'removals.0.day_index': '1',
    'removals.1.day_index': 0,
    shopping_projection: undefined,
    shopping: {
      contract: 'family_shopping_projection_v1',
      canonical: false,
      status: 'pending_canonical_snapshot',
      refresh_required: true,
    },
  });
  const delta = normalize(removal, sent, receiptFor(removal));

  expect(delta).toEqual({
    contract: 'family_mutation_delta.v1',
    request_id: 'removal_1',
    family_id: 'fam_1',
    week_key: '2025-03-03',
    week_index: 2,
    base_revision: 4,
    new_revision: 5,
    shopping_projection: 'noncanonical_pending',
    mutation_kind: 'plan.family.shopping_item.remove.v1',
    kind: 'family_shopping_item_remove',
    removals: [1, 0].map((day_index) => ({
      day_index,
      meal_index: 0,
      item_index: 1,
      food_id: 'milk',
      old_grams: 200,
    })),
  });
  // The second pass gets no receipt argument, so the one kept on the operation is used, and the
  // delta now passes by its flat field.
  expect(normalize({ ...removal, accepted_receipt: receiptFor(removal) }, delta)).toEqual(delta);
});

test.each<JsonRecord>([
  { 'delta.replacements.0.new_food_id': 'rice' },
  { 'delta.replacements.0.new_grams': 0 },
  { 'delta.replacements.0.day_index': 1 },
  { 'delta.replacements.0.day_index': 5 },
  { 'delta.replacements.length': 1 },
  { 'delta.kind': 'family_shopping_item_remove' },
  { 'delta.week_index': 3 },
  { 'delta.family_id': 'fam_2' },
  { 'delta.shopping_projection': 'canonical' },
  { 'receipt.new_revision': 12 },
  { 'receipt.request_id': 'another_request' },
  { 'receipt.revision_kind': 'family_member_projection' },
])('a delta is not trusted with %j', (changes) => {
  const sound = { delta: deltaFor(replacement), receipt: receiptFor(replacement) };
  const { delta, receipt } = altered(sound, changes);
  // The unchanged pair must pass first; otherwise a broken fixture would let every row succeed for
  // the wrong reason.
  expect(normalize(replacement, sound.delta, sound.receipt)).not.toBeNull();
  expect(normalize(replacement, delta, receipt)).toBeNull();
});

// `readChange` has no branch for a rebuild, so the result is null whatever the delta holds.
test('a rebuild has no delta', () => {
  const rebuild = operationOf(familyRebuild());
  expect(normalize(rebuild, deltaFor(rebuild), receiptFor(rebuild))).toBeNull();
});
