/*
 * Exercises the validators for new and stored changes against fixtures that are sound as built.
 * Sound inputs of every kind must pass first; the tables then alter a sound input in one respect
 * per case and expect the exact refusal code. Because the first broken rule decides the code, the
 * cases also pin the order of the checks. Stored operations are tested differently: their
 * validator answers true or false instead of throwing.
 */
import type { JsonRecord } from '../../read';
import { listSafeMutationKinds } from '../mutationKinds';
import {
  acceptedOperationOf,
  altered,
  familyPurchase,
  familyRebuild,
  familyRemoval,
  familyReplacement,
  mealPatch,
  mealRebalance,
  operationOf,
  personalPurchase,
  personalRebuild,
  recipePatch,
} from '../mutations.fixture';
import type { EnqueueMutationInput } from '../operation';
import { validateEnqueueMutationInput, validatePersistedMutationOperation } from './validateMutation';

const PURCHASE = 'shopping.personal.item.set-purchased.v1';

/**
 * Registers one test per case, each on an altered form of the same input. The index in the title
 * keeps cases with the same code apart, and an Error given to toThrow compares the whole message,
 * where a plain text would also match a part of it.
 */
function refusals(input: EnqueueMutationInput, cases: [code: string, changes: JsonRecord][]) {
  test.each(cases)('%s (%#)', (code, changes) => {
    expect(() => validateEnqueueMutationInput(altered(input, changes))).toThrow(
      new Error(`mutation_outbox_${code}`),
    );
  });
}

/** The same change to a target of the payload and of the effect, so that the two still agree. */
const inTarget = (path: string, value: unknown) => ({
  [`payload.targets.${path}`]: value,
  [`optimistic_effect.targets.${path}`]: value,
});

test('a sound change of every kind passes, also after a trip through the disk', () => {
  const inputs = [
    personalPurchase(),
    familyPurchase(),
    familyReplacement(),
    familyRemoval(),
    familyRebuild(),
    recipePatch(),
    mealRebalance(),
    personalRebuild(),
  ];
  // The comparison is ordered, so the inputs must stand in the order of the listed kinds. A newly
  // listed kind fails here until it has a fixture.
  expect(inputs.map((input) => validateEnqueueMutationInput(input).kind)).toEqual(listSafeMutationKinds());

  // Changes on the member's own stream take their revision from elsewhere than the family ones, so
  // they are stored as accepted operations in addition to the eight kinds.
  const onMemberStream = [familyRemoval('milk', { own: true }), familyRebuild({ own: true, base: 3 })];
  const stored = [
    ...inputs.map((input) => operationOf(input)),
    ...onMemberStream.map((input) => acceptedOperationOf(input)),
  ];
  // Filtering for the refused operations makes a failure print the culprits instead of a bare
  // false.
  expect(altered(stored, {}).filter((operation) => !validatePersistedMutationOperation(operation))).toEqual(
    [],
  );
});

// Index 0 must not be mistaken for a missing scope field. The shared object is met twice but never
// inside itself, so it is not a loop.
test('week 0 is a week, and an object may occur twice side by side', () => {
  const shared = { grams: 1 };
  const input = altered(personalPurchase(), { 'scope.week_index': 0, 'payload.pair': [shared, shared] });
  expect(() => validateEnqueueMutationInput(input)).not.toThrow();
});

describe('any change is refused with', () => {
  // The walk enters the object at payload.loop and meets it again one step deeper, which is why
  // the expected path ends in loop.again.
  const loop: JsonRecord = {};
  loop.again = loop;

  // Several cases sit on a border. A kind with a leading space is not trimmed into a valid one,
  // and toString must not be found as a property that plain objects inherit. The word bearer alone
  // passes, so the refusal names index 1, where text follows it. The Authorization field is
  // refused although its value is empty. The 201 empty effects would each fail by name too, but
  // the limit comes first.
  refusals(personalPurchase(), [
    ['kind_not_allowlisted', { kind: ` ${PURCHASE}` }],
    ['kind_not_allowlisted', { kind: 'toString' }],
    ['user_id_required', { 'actor.user_id': ' ', semantic_key: '' }],
    ['actor_id_too_long', { 'actor.account_id': 'a'.repeat(181) }],
    ['semantic_key_invalid', { semantic_key: 'k'.repeat(241) }],
    ['idempotency_identifier_too_long', { request_id: 'r'.repeat(129) }],
    [`request_id_required:${PURCHASE}`, { request_id: ' ' }],
    [`request_id_too_short:${PURCHASE}`, { request_id: '1234567' }],
    [`scope_required:${PURCHASE}:week_key`, { scope: undefined }],
    [`scope_required:${PURCHASE}:week_index`, { 'scope.week_index': NaN }],
    [`scope_required:${PURCHASE}:item_id`, { 'scope.item_id': ' ' }],
    ['payload_user_mismatch', { 'payload.user_id': 'usr_ward' }],
    [
      'secret_field_forbidden:payload.headers. Authorization',
      { 'payload.headers': { ' Authorization': '' } },
    ],
    ['secret_value_forbidden:payload.notes[1]', { 'payload.notes': ['bearer', ' BEARER abc'] }],
    [
      'secret_value_forbidden:optimistic_effect.label',
      { 'optimistic_effect.label': 'eyJhbGciOiJ9.e30.c2ln' },
    ],
    ['non_finite_number:payload.grams', { 'payload.grams': Infinity }],
    ['non_json_value:payload', { payload: undefined }],
    ['circular_value:payload.loop.again', { 'payload.loop': loop }],
    [
      `effect_not_allowed:${PURCHASE}:plan_meal_patch`,
      { optimistic_effects: [{ effect: 'plan_meal_patch' }] },
    ],
    ['effect_entity_key_required', { 'optimistic_effect.entity_key': ' ' }],
    ['effects_must_be_array', { optimistic_effects: {} }],
    ['effects_limit_exceeded', { optimistic_effects: Array(201).fill({}) }],
  ]);
});

describe('a family replacement is refused with', () => {
  // The version is compared strictly, so the text '1' fails. The reordered target holds its keys
  // in another order, which is enough for a mismatch. Out-of-range and duplicate targets are
  // changed in the payload and the effect together; otherwise the mismatch would be reported
  // instead. Meal 21 is just above the limit of 20, and day '0' repeats the place of the first
  // target.
  refusals(familyReplacement(), [
    ['family_contract_version_required', { 'payload.mutation_contract_version': '1' }],
    ['family_contract_version_required', { payload: null }],
    ['family_base_revision_invalid', { 'payload.base_revision': 1.5 }],
    ['family_base_revision_scope_mismatch', { 'scope.base_revision': 11 }],
    ['family_revision_kind_scope_mismatch', { 'scope.revision_kind': 'family_member_projection' }],
    ['family_plan_scope_invalid', { 'scope.plan_scope': 'personal' }],
    ['family_transport_scope_mismatch', { 'payload.expected_family_id': 'fam_2' }],
    ['family_transport_scope_mismatch', { 'payload.request_id': 'another_request' }],
    ['family_replacement_contract_invalid', { optimistic_effects: [familyRemoval().optimistic_effect] }],
    ['family_replacement_effect_mismatch', { 'optimistic_effect.new_food_id': 'rice' }],
    [
      'family_replacement_effect_mismatch',
      { 'optimistic_effect.targets.0': { meal_index: 0, day_index: 0, old_food_id: 'oats' } },
    ],
    ['family_replacement_effect_invalid', { 'optimistic_effect.new_food_name': '' }],
    ['family_replacement_effect_week_index_invalid', { 'optimistic_effect.week_index': '2' }],
    ['family_replacement_effect_target_invalid', inTarget('0.meal_index', 21)],
    ['family_replacement_effect_target_duplicate', inTarget('1.day_index', '0')],
  ]);
});

describe('a family removal is refused with', () => {
  // Clearing the flag on both sides keeps payload and effect in agreement, so what fails is the
  // effect's own rule that nothing remaining means the flag is true. Without a member id, a
  // removal for one member has no one to apply to. Zero old grams are refused though absent ones
  // would pass, and item index 201 is one above the limit.
  refusals(familyRemoval('milk', { own: true }), [
    ['family_removal_contract_invalid', { 'payload.target_user_id': null }],
    ['family_removal_contract_invalid', { 'payload.targets': [] }],
    ['family_removal_effect_mismatch', { 'optimistic_effect.removed_visible_grams': 1 }],
    ['family_removal_effect_mismatch', { 'payload.target_item_key': 'kefir' }],
    [
      'family_removal_effect_invalid',
      { 'payload.removal_all_visible': false, 'optimistic_effect.removal_all_visible': false },
    ],
    ['family_removal_effect_target_invalid', inTarget('0.old_grams', 0)],
    ['family_removal_effect_target_invalid', inTarget('0.item_index', 201)],
    ['family_removal_effect_target_duplicate', inTarget('1.day_index', 0)],
  ]);
});

describe("a rebuild of a member's own portions is refused with", () => {
  // The two changes to this field fail at different steps. Null leaves one patch without a member,
  // which breaks the contract of the stream; another user's id satisfies that rule but not the
  // later comparison with the acting user.
  const secondMember = 'optimistic_effects.1.patch_contract.target.target_user_id';
  // A negative projection revision invalidates the base although the payload's base_revision is
  // untouched. Repeating patch_1 is caught as a duplicate before any patch is looked up, whereas a
  // changed meal index still finds its patch and fails on the meal.
  refusals(familyRebuild({ own: true, base: 3 }), [
    ['family_base_revision_invalid', { 'payload.expected_member_projection_revision': -1 }],
    ['family_base_revision_scope_mismatch', { 'scope.base_revision': 12 }],
    ['family_inventory_rebuild_contract_invalid', { [secondMember]: null }],
    ['family_inventory_rebuild_contract_invalid', { optimistic_effect: null }],
    ['family_inventory_rebuild_target_invalid', { 'payload.targets.1.patch_id': 'patch_1' }],
    ['family_inventory_rebuild_effect_mismatch', { [secondMember]: 'usr_ward' }],
    ['family_inventory_rebuild_effect_mismatch', { 'payload.targets.1.meal_index': 3 }],
  ]);
});

describe('a personal patch is refused with', () => {
  const patch = 'optimistic_effect.patch_contract';
  // The first cases break the agreement between scope, payload and effect; the later ones leave it
  // intact and break a rule of the effect itself. Day 7 is one past the last day, and 101 items
  // are one over the limit. Without its effect the change passes the week comparison, which has
  // nothing to compare, and fails on the count.
  refusals(mealRebalance(), [
    ['plan_contract_version_required', { 'payload.mutation_contract_version': 2 }],
    ['plan_base_revision_invalid', { 'payload.base_revision': '' }],
    ['plan_base_revision_scope_mismatch', { 'scope.base_revision': 9 }],
    ['plan_scope_must_be_personal', { 'scope.plan_scope': 'family' }],
    ['plan_effect_scope_mismatch', { 'scope.week_index': 3 }],
    ['plan_effect_required', { optimistic_effect: null }],
    ['plan_transport_scope_mismatch', { [`${patch}.patch_id`]: 'patch_9' }],
    ['plan_effect_day_index_invalid', { 'optimistic_effect.day_index': 7 }],
    ['plan_effect_contract_invalid', { [`${patch}.patch_kind`]: '' }],
    ['plan_effect_target_mismatch', { [`${patch}.target.meal_index`]: 2 }],
    ['plan_effect_operations_invalid', { [`${patch}.operations`]: [] }],
    ['plan_effect_items_invalid', { [`${patch}.materialized_items`]: Array(101).fill({}) }],
    ['plan_effect_operation_not_supported', { [`${patch}.operations.0.op`]: 'add_item' }],
  ]);
  // The fault is handed to the fixture builder, so the case needs no further change. The
  // fingerprint has 5 characters where at least 8 are required.
  refusals(recipePatch({ ...mealPatch(), expected_before: { fingerprint: 'short' } }), [
    ['plan_effect_fingerprint_invalid', {}],
  ]);
});

describe('a personal batch is refused with', () => {
  // Thirteen children exceed the limit of 12, and that is reported before their number is compared
  // with the effects. Setting the length to 1 cuts the effects short while the children stay. The
  // repeated child id is long enough, so it fails only as a duplicate, and the first child's new
  // patch id no longer matches the effect at its position.
  refusals(personalRebuild(undefined, { requestId: 'batch_request' }), [
    ['inventory_batch_request_id_mismatch', { 'payload.batch_request_id': '' }],
    ['inventory_batch_size_invalid', { 'payload.mutations': Array(13).fill({}) }],
    ['inventory_effect_count_mismatch', { 'optimistic_effects.length': 1 }],
    ['inventory_batch_item_invalid', { 'payload.mutations.1': [] }],
    ['inventory_child_request_id_invalid', { 'payload.mutations.1.request_id': 'batch_request:patch_1' }],
    ['inventory_child_contract_invalid', { 'payload.mutations.1.base_revision': 11 }],
    ['inventory_child_effect_mismatch', { 'payload.mutations.0.patch_id': 'patch_2' }],
  ]);
});

// Each change must turn the answer to false without an exception escaping. The last case is the
// hardest: its toString is not a function, so converting that op_id to text would throw. The token
// case shows that a stored payload is held to the credential rule as well.
test.each<JsonRecord>([
  { schema_version: 2 },
  { op_id: ' ' },
  { 'actor.generation': '0' },
  { status: 'sent', accepted_delta: null },
  { expires_at_ms: null },
  { attempt_count: -1 },
  { reconciliation_attempt_count: 0.5 },
  { status: 'pending' },
  { accepted_receipt: null, accepted_revision: null },
  { accepted_revision: 14 },
  { accepted_at_ms: 0 },
  { 'accepted_receipt.owner_scope': 'personal' },
  { 'accepted_receipt.base_revision': 11 },
  { 'payload.token': 'abc' },
  { op_id: { toString: 1 } },
])('a stored operation does not survive with %j', (changes) => {
  const operation = acceptedOperationOf(familyReplacement());
  // The unaltered operation has to pass first; otherwise the false below could have a cause other
  // than the change.
  expect(validatePersistedMutationOperation(operation)).toBe(true);
  expect(validatePersistedMutationOperation(altered(operation, changes))).toBe(false);
});
