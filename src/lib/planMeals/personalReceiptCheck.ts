import { sameText } from '../mutationOutbox/validation/comparisons';
import { isRecord, type JsonRecord, readPath, readRecord, readText } from '../read';
import { MUTATION_RECEIPT_SCHEMA_VERSION } from './mutationReceipt';
import { readPatchInteger } from './patchValues';

/** Its status makes the outbox end the write: asking again would only bring the same answer. */
export class PersonalPlanMutationReceiptValidationError extends Error {
  override readonly name = 'PersonalPlanMutationReceiptValidationError';
  readonly code = 'mutation_receipt_invalid';
  readonly status = 422;

  constructor(reason: string) {
    super(`mutation_receipt_invalid:${reason}`);
  }
}

/** What was sent. The values may come straight from a stored payload. */
type ExpectedPersonalReceipt = Record<
  'kind' | 'user_id' | 'request_id' | 'patch_id' | 'base_revision',
  unknown
>;

/** Passes only a reply that vouches for this very request, patch, member and step of the plan's revision. */
export function assertPersonalPlanMutationReceiptResponse(
  reply: unknown,
  expected: ExpectedPersonalReceipt,
): JsonRecord {
  const answer = readRecord(reply);
  const receipt = readRecord(answer.mutation_receipt);
  const patch = readPath(answer, 'delta.patch');
  const { patch_id, user_id: patchOwner } = readRecord(patch);
  const base = readPatchInteger(expected.base_revision);
  const next = readPatchInteger(answer.new_revision);
  const receiptRevision = (path: string) => readPatchInteger(readPath(receipt, path));

  // The first that does not hold is the reason.
  const checks = {
    ok: answer.ok === true,
    expected_base_revision: base !== null,
    base_revision: readPatchInteger(answer.base_revision) === base,
    new_revision: base !== null && next !== null && next > base,
    delta: isRecord(answer.delta),
    delta_patch: isRecord(patch),
    delta_patch_id: sameText(patch_id, expected.patch_id),
    delta_patch_owner: !readText(patchOwner) || sameText(patchOwner, expected.user_id),
    schema_version: sameText(receipt.schema_version, MUTATION_RECEIPT_SCHEMA_VERSION),
    receipt_id: readText(receipt.receipt_id) !== '',
    request_id: sameText(receipt.request_id, expected.request_id),
    mutation_kind: sameText(receipt.mutation_kind, expected.kind),
    owner_scope: sameText(receipt.owner_scope, 'personal'),
    owner_id: sameText(receipt.owner_id, expected.user_id),
    revision_kind: sameText(receipt.revision_kind, 'personal_plan'),
    status: sameText(receipt.status, 'applied'),
    receipt_revisions: receiptRevision('base_revision') === base && receiptRevision('new_revision') === next,
    base_revisions: receiptRevision('base_revisions.personal_revision') === base,
    new_revisions: receiptRevision('new_revisions.personal_revision') === next,
  };
  const [reason] = Object.entries(checks).find(([, holds]) => !holds) ?? [];
  if (reason) throw new PersonalPlanMutationReceiptValidationError(reason);
  return answer;
}
