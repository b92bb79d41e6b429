/*
 * Checks a receipt by deriving from the operation the fields it must carry and comparing them one
 * by one. The result is built from those expected values; only the new revision and the replay
 * flag come from the service.
 */
import type { FamilyMutationReceipt } from '../planMeals/mutationReceipt';
import { firstText, readRecord, readText } from '../read';
import { familyMutationBaseRevision, familyMutationRevisionKind } from './familyStreams';
import type { MutationOperation } from './operation';
import { readCount } from './readNumber';

/** The receipt in the form that an operation keeps; null unless it says that exactly this change was applied. */
export function readFamilyReceipt(
  operation: MutationOperation,
  value: unknown,
): FamilyMutationReceipt | null {
  const received = readRecord(value);
  const expected = {
    request_id: firstText(operation.request_id, operation.payload.request_id),
    mutation_kind: operation.kind,
    owner_scope: 'family',
    owner_id: firstText(operation.scope.family_id, operation.payload.family_id),
    revision_kind: familyMutationRevisionKind(operation),
    status: 'applied',
  } as const;
  // An empty expected value also refuses the receipt, or else an operation without a request id
  // could match a receipt without one.
  if (Object.entries(expected).some(([field, text]) => !text || readText(received[field]) !== text))
    return null;

  const base_revision = familyMutationBaseRevision(operation);
  const new_revision = readCount(received.new_revision);
  if (base_revision === null || readCount(received.base_revision) !== base_revision) return null;
  // The revision must be past the base, but not by exactly one: base 4 accepts 5 or 9 and refuses
  // 4.
  if (new_revision === null || new_revision <= base_revision) return null;
  return { ...expected, base_revision, new_revision, idempotent_replay: received.idempotent_replay === true };
}
