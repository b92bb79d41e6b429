/*
 * Decides whether a new operation may join a user's outbox, and builds the snapshot that results.
 * Ownership and the plan stream are checked first; then the operation gets its place in time and
 * its base revision, and is validated in that final form. Only after that are older operations
 * dropped and room counted. A refusal is thrown, and the snapshot passed in is left as it was.
 */
import { readText } from '../../read';
import {
  ensure,
  MutationOutboxAccountMismatchError,
  MutationOutboxCapacityError,
  MutationOutboxGenerationMismatchError,
  MutationOutboxPlanStreamBusyError,
} from '../errors';
import { coalesces } from '../mutationKinds';
import { effectsOf, endedByExpiry, hasEnded, type MutationOperation } from '../operation';
import { validatePersistedMutationOperation } from '../validation/validateMutation';
import { onKnownRevision } from './familyProgress';
import {
  accountsAgree,
  holdsNothing,
  isPlanStreamBarrier,
  MUTATION_OUTBOX_MAX_OPERATIONS,
  type MutationOutboxSnapshot,
} from './snapshot';

function desiredStateKeys(operation: MutationOperation): string[] {
  return effectsOf(operation)
    .filter(({ effect }) => effect === 'shopping_purchase_state')
    .map(({ entity_key }) => readText(entity_key));
}

/** Whether the newer operation states everything that the older one does. */
function supersedes(newer: MutationOperation, older: MutationOperation): boolean {
  if (!coalesces(newer.kind) || !coalesces(older.kind)) return false;
  const olderKeys = desiredStateKeys(older);
  // Without this branch, `every` on an empty list would be true, and an older operation with no
  // purchase keys would give way to any newer one that coalesces.
  if (olderKeys.length === 0) return older.semantic_key === newer.semantic_key;
  const newerKeys = desiredStateKeys(newer);
  // An older {a} gives way to a newer {a, b}, but an older {a, b} outlasts a newer {a}, since b
  // would be lost.
  return olderKeys.every((key) => newerKeys.includes(key));
}

/** An attempted operation may still reach the service, so it has to be settled before its successor goes out. */
function canBeWithdrawn(operation: MutationOperation): boolean {
  return hasEnded(operation) || (operation.status !== 'in_flight' && operation.attempt_count === 0);
}

/** Leaves out the older operations that `newer` makes pointless. */
export function withoutSuperseded(operations: MutationOperation[], newer: MutationOperation) {
  return operations.filter(
    (other) =>
      !(other.created_at_ms < newer.created_at_ms && canBeWithdrawn(other) && supersedes(newer, other)),
  );
}

/** An outbox that holds nothing belongs to no account or generation yet. */
function assertSnapshotIdentity(snapshot: MutationOutboxSnapshot, { actor }: MutationOperation) {
  if (snapshot.user_id !== actor.user_id) throw new MutationOutboxAccountMismatchError();
  // The user has to match even when the outbox is empty; only account and generation are waived.
  if (holdsNothing(snapshot)) return;
  if (!accountsAgree(snapshot.account_id, actor.account_id)) throw new MutationOutboxAccountMismatchError();
  if (snapshot.generation !== actor.generation) throw new MutationOutboxGenerationMismatchError();
}

function assertPlanStreamFree({ operations }: MutationOutboxSnapshot, operation: MutationOperation) {
  if (!isPlanStreamBarrier(operation)) return;
  // An operation does not block itself: its own `op_id` is passed over.
  const active = operations.find((other) => isPlanStreamBarrier(other) && other.op_id !== operation.op_id);
  if (active) throw new MutationOutboxPlanStreamBusyError(active);
}

function afterAllOthers({ operations }: MutationOutboxSnapshot, operation: MutationOperation) {
  // Strictly later than all the rest, because `withoutSuperseded` compares with `<` and would keep
  // a tie. With others at 1000 and 1005 and a clock set back to 990, the result is 1006.
  const created_at_ms = Math.max(
    operation.created_at_ms,
    ...operations.map((other) => other.created_at_ms + 1),
  );
  return { ...operation, created_at_ms, updated_at_ms: Math.max(operation.updated_at_ms, created_at_ms) };
}

/** The snapshot with the operation at its end and without what that makes pointless. Throws when it may not join. */
export function withNewOperation(
  snapshot: MutationOutboxSnapshot,
  operation: MutationOperation,
): MutationOutboxSnapshot {
  assertSnapshotIdentity(snapshot, operation);
  assertPlanStreamFree(snapshot, operation);
  const admitted = onKnownRevision(snapshot, afterAllOthers(snapshot, operation));
  // Validated here because ordering and rebasing may both have changed it.
  ensure(validatePersistedMutationOperation(admitted), 'operation_invalid_after_ordering');

  let others = withoutSuperseded(snapshot.operations, admitted);
  // Expired operations are given up only when room is short. The newcomer is not in `others`, so
  // one place must stay free for it.
  if (others.length >= MUTATION_OUTBOX_MAX_OPERATIONS)
    others = others.filter((other) => !endedByExpiry(other));
  if (others.length >= MUTATION_OUTBOX_MAX_OPERATIONS) throw new MutationOutboxCapacityError('capacity');
  return {
    ...snapshot,
    account_id: readText(admitted.actor.account_id) || snapshot.account_id,
    generation: admitted.actor.generation,
    operations: [...others, admitted],
  };
}
