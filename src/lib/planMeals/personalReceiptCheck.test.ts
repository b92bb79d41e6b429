/*
 * Starts from one reply that fits the sent write, then spoils it to see which check refuses it. An
 * accepted reply must come back as the same object; a refused one must throw an error whose
 * message names the first check that failed.
 */
import { assertPersonalPlanMutationReceiptResponse as check } from './personalReceiptCheck';

const sent = {
  kind: 'plan.recipe_patch.apply.v1',
  user_id: 'usr_solo',
  request_id: 'request_1',
  patch_id: 'patch_1',
  base_revision: 10,
};
const receipt = {
  schema_version: 'mutation_receipt.v1',
  receipt_id: 'rcp_1',
  request_id: 'request_1',
  mutation_kind: 'plan.recipe_patch.apply.v1',
  owner_scope: 'personal',
  owner_id: 'usr_solo',
  revision_kind: 'personal_plan',
  status: 'applied',
  base_revision: 10,
  new_revision: 11,
  base_revisions: { personal_revision: 10 },
  new_revisions: { personal_revision: 11 },
};
const reply = {
  ok: true,
  base_revision: 10,
  new_revision: 11,
  delta: { patch: { patch_id: 'patch_1' } },
  mutation_receipt: receipt,
};
/**
 * Replaces single fields of the receipt and keeps the rest valid, so that the check under test is
 * the one to fail.
 */
const inReceipt = (fields: object) => ({ mutation_receipt: { ...receipt, ...fields } });

test('a reply that vouches for the write is handed back, also with its revisions as text', () => {
  expect(check(reply, sent)).toBe(reply);
  // Revisions are read as numbers, so ` 11` equals 11, and the status is compared without its
  // outer spaces.
  const inText = {
    ...reply,
    base_revision: '10',
    new_revision: ' 11',
    ...inReceipt({ status: ' applied ' }),
  };
  expect(check(inText, sent)).toBe(inText);
});

// The first row also has a wrong base, yet `ok` is the reason, since it is checked earlier. A new
// revision of 10 fails because it must be above the base of 10. Without a receipt its fields read
// as missing, and the schema version is the first of them to fail.
test.each([
  ['ok', { ok: 'true', base_revision: 9 }],
  ['base_revision', { base_revision: 9 }],
  ['new_revision', { new_revision: 10 }],
  ['new_revision', { new_revision: undefined }],
  ['delta', { delta: [] }],
  ['delta_patch', { delta: { patches: [] } }],
  ['delta_patch_id', { delta: { patch: { patch_id: 'patch_2' } } }],
  ['delta_patch_owner', { delta: { patch: { patch_id: 'patch_1', user_id: 'usr_ward' } } }],
  ['schema_version', { mutation_receipt: undefined }],
  ['receipt_id', inReceipt({ receipt_id: ' ' })],
  ['request_id', inReceipt({ request_id: 'request_2' })],
  ['mutation_kind', inReceipt({ mutation_kind: 'plan.remaining_meal.rebalance.apply.v1' })],
  ['owner_scope', inReceipt({ owner_scope: 'family' })],
  ['owner_id', inReceipt({ owner_id: 'usr_ward' })],
  ['revision_kind', inReceipt({ revision_kind: 'family_plan' })],
  ['status', inReceipt({ status: 'queued' })],
  ['receipt_revisions', inReceipt({ base_revision: 9 })],
  ['receipt_revisions', inReceipt({ new_revision: 12 })],
  ['base_revisions', inReceipt({ base_revisions: { personal_revision: 9 } })],
  ['new_revisions', inReceipt({ new_revisions: undefined })],
])('a wrong %s voids the reply for good', (reason, fields) => {
  expect(() => check({ ...reply, ...fields }, sent)).toThrow(
    expect.objectContaining({
      name: 'PersonalPlanMutationReceiptValidationError',
      message: `mutation_receipt_invalid:${reason}`,
      code: 'mutation_receipt_invalid',
      status: 422,
    }),
  );
});

test('no reply can vouch for a write without a base revision', () => {
  // Both bases read as null and would equal each other; the check of the expected base comes
  // before that comparison and gives the reason.
  const [answer, expected] = [
    { ...reply, base_revision: undefined },
    { ...sent, base_revision: undefined },
  ];
  expect(() => check(answer, expected)).toThrow('mutation_receipt_invalid:expected_base_revision');
});
