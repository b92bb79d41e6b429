import { clock } from '../../clock';
import { errorFields, log } from '../../log';
import { createSerialQueue } from '../../serialQueue';
import { ensure, MutationOutboxGenerationMismatchError } from '../errors';
import { isAccepted, type MutationOperation } from '../operation';
import { isCount } from '../readNumber';
import { validatePersistedMutationOperation } from '../validation/validateMutation';
import { withNewOperation, withoutSuperseded } from './admission';
import { withAcknowledged, withReceiptAccepted } from './familyProgress';
import {
  currentSnapshot,
  lastKnownSnapshot,
  readSnapshotInternal,
  removeAllSnapshots,
  removeSnapshot,
  writeSnapshotIfChanged,
  writeSnapshotInternal,
} from './outboxDisk';
import { findOperation, pruneOperations, type MutationOutboxSnapshot } from './snapshot';

/** One lock for all users and all tasks: a read-modify-write never meets another. A task that fails writes nothing. */
const withStorageLock = createSerialQueue().run;

/** Fails when the disk cannot be read. */
export function loadMutationOutbox(userId: string): Promise<MutationOutboxSnapshot> {
  return withStorageLock(() => readSnapshotInternal(userId.trim()));
}

/** For showing only. Never fails: when the disk cannot be read, it gives what was last seen there, if anything. */
export function readMutationOutbox(userId: string): Promise<MutationOutboxSnapshot> {
  return withStorageLock(() =>
    readSnapshotInternal(userId.trim()).catch((error: unknown) => {
      log.warn('The outbox could not be read', errorFields(error));
      return lastKnownSnapshot(userId.trim());
    }),
  );
}

export async function enqueueStoredMutation(operation: MutationOperation): Promise<MutationOutboxSnapshot> {
  ensure(validatePersistedMutationOperation(operation), 'operation_invalid');
  return withStorageLock(async () => {
    const snapshot = await currentSnapshot(operation.actor.user_id.trim());
    return writeSnapshotInternal(withNewOperation(snapshot, operation));
  });
}

/** Writes what `change` makes of the outbox; nothing when the operation is no longer there. */
function changeOutboxAt(
  userId: string,
  opId: string,
  expectedGeneration: number | undefined,
  change: (snapshot: MutationOutboxSnapshot, operation: MutationOperation) => MutationOutboxSnapshot,
): Promise<MutationOutboxSnapshot> {
  return withStorageLock(async () => {
    const snapshot = await currentSnapshot(userId.trim());
    if (expectedGeneration !== undefined && expectedGeneration !== snapshot.generation) {
      throw new MutationOutboxGenerationMismatchError();
    }
    const operation = findOperation(snapshot, opId);
    return operation ? writeSnapshotInternal(change(snapshot, operation)) : snapshot;
  });
}

/** Replaces the operation by what `change` gives for it, or removes it when that is null. */
export function updateStoredMutation(
  userId: string,
  opId: string,
  change: (operation: MutationOperation) => MutationOperation | null,
  expectedGeneration?: number,
) {
  return changeOutboxAt(userId, opId, expectedGeneration, (snapshot, operation) => {
    const changed = change(operation);
    ensure(!changed || validatePersistedMutationOperation(changed), 'updated_operation_invalid');
    const operations = snapshot.operations.flatMap((other) =>
      other === operation ? (changed ?? []) : other,
    );
    return { ...snapshot, operations };
  });
}

/** One write for all of the user's operations; none when `change` gives each back as it is. */
export function updateStoredMutations(
  userId: string,
  change: (operation: MutationOperation) => MutationOperation,
): Promise<void> {
  return withStorageLock(async () => {
    const snapshot = await currentSnapshot(userId.trim());
    const operations = snapshot.operations.map(change);
    const isChanged = operations.some((operation, place) => operation !== snapshot.operations[place]);
    if (isChanged) await writeSnapshotInternal({ ...snapshot, operations });
  });
}

export function removeStoredMutation(userId: string, opId: string, expectedGeneration?: number) {
  return updateStoredMutation(userId, opId, () => null, expectedGeneration);
}

/**
 * Records that an attempt begins, before anything is sent. An older mark of the same item that has failed since
 * this one was queued goes now: retried by the member later, it would undo the newer mark.
 */
export function beginStoredAttempt(userId: string, opId: string, expectedGeneration: number) {
  return changeOutboxAt(userId, opId, expectedGeneration, (snapshot, operation) => {
    const nowMs = clock.now();
    const attempt: MutationOperation = {
      ...operation,
      ...(isAccepted(operation)
        ? { reconciliation_attempt_count: (operation.reconciliation_attempt_count ?? 0) + 1 }
        : { status: 'in_flight' }),
      attempt_count: operation.attempt_count + 1,
      last_attempt_at_ms: nowMs,
      updated_at_ms: nowMs,
      next_attempt_at_ms: null,
      terminal_at_ms: null,
    };
    const operations = snapshot.operations.map((other) => (other === operation ? attempt : other));
    return { ...snapshot, operations: withoutSuperseded(operations, attempt) };
  });
}

export function acceptStoredFamilyPlanMutationReceipt(
  userId: string,
  opId: string,
  receipt: unknown,
  expectedGeneration?: number,
  delta?: unknown,
) {
  return changeOutboxAt(userId, opId, expectedGeneration, (snapshot, operation) =>
    withReceiptAccepted(snapshot, operation, receipt, delta),
  );
}

export async function acknowledgeStoredFamilyPlanMutation(
  userId: string,
  opId: string,
  canonicalRevision: number | null,
  expectedGeneration?: number,
) {
  ensure(isCount(canonicalRevision), 'family_ack_revision_invalid');
  return changeOutboxAt(userId, opId, expectedGeneration, (snapshot, operation) =>
    withAcknowledged(snapshot, operation, canonicalRevision),
  );
}

export const acknowledgeStoredFamilyReplacementMutation = acknowledgeStoredFamilyPlanMutation;

/** Takes off the disk what has ended long ago or cannot be used, and gives what remains. */
export function pruneStoredMutationOutbox(
  userId: string,
  nowMs = clock.now(),
): Promise<MutationOutboxSnapshot> {
  return withStorageLock(async () => {
    const snapshot = await readSnapshotInternal(userId.trim());
    const pruned = { ...snapshot, operations: pruneOperations(snapshot.operations, nowMs) };
    await writeSnapshotIfChanged(pruned);
    return { ...pruned, updated_at_ms: nowMs };
  });
}

export async function clearStoredMutationOutboxForUser(userId: string): Promise<void> {
  if (userId.trim()) await withStorageLock(() => removeSnapshot(userId.trim()));
}

export function clearAllStoredMutationOutboxes(sparedUserId?: string): Promise<void> {
  return withStorageLock(() => removeAllSnapshots(sparedUserId));
}
