import { clock } from '../../clock';
import { isRecord } from '../../read';
import { ensure } from '../errors';
import { normalizeAcceptedFamilyMutationDelta } from '../familyDelta';
import { readFamilyReceipt } from '../familyReceipt';
import {
  familyMutationBaseRevision,
  familyPlanStreamKey,
  rebaseFamilyMutationPayload,
} from '../familyStreams';
import { isAccepted, type MutationOperation } from '../operation';
import { readCount } from '../readNumber';
import { validatePersistedMutationOperation } from '../validation/validateMutation';
import type { MutationOutboxSnapshot } from './snapshot';

const FIRST_RECONCILIATION_DELAY_MS = 750;

function headOf(snapshot: MutationOutboxSnapshot, stream: string): number {
  return readCount(snapshot.family_revision_heads[stream]) ?? -1;
}

/** A screen may still show an older list than the outbox knows of; a change made there builds on the newer one. */
export function onKnownRevision(snapshot: MutationOutboxSnapshot, operation: MutationOperation) {
  const stream = familyPlanStreamKey(operation);
  if (stream === null) return operation;
  const acceptedRevisions = snapshot.operations
    .filter((other) => isAccepted(other) && familyPlanStreamKey(other) === stream)
    .map((other) => other.accepted_revision ?? -1);
  const known = Math.max(headOf(snapshot, stream), ...acceptedRevisions);
  if (known < 0) return operation;
  return rebaseFamilyMutationPayload(operation, Math.max(known, familyMutationBaseRevision(operation) ?? 0));
}

type StreamStep = {
  stream: string;
  revision: number;
  /** What takes the operation's place; nothing when it leaves the outbox. */
  replacement?: MutationOperation;
  /** Changes to the later waiting operations of the stream, besides their new base. */
  followers?: Partial<MutationOperation>;
};

function withStreamAdvanced(
  snapshot: MutationOutboxSnapshot,
  operation: MutationOperation,
  step: StreamStep,
) {
  const head = Math.max(headOf(snapshot, step.stream), step.revision);
  const position = snapshot.operations.indexOf(operation);
  const operations = snapshot.operations.flatMap((other, index) => {
    if (index === position) return step.replacement ?? [];
    const isWaiting = other.status === 'pending' || other.status === 'auth_blocked';
    if (index < position || !isWaiting || familyPlanStreamKey(other) !== step.stream) return other;

    const rebased = {
      ...rebaseFamilyMutationPayload(other, head),
      ...step.followers,
      updated_at_ms: clock.now(),
    };
    ensure(validatePersistedMutationOperation(rebased), 'family_following_rebase_invalid');
    return rebased;
  });
  const family_revision_heads = { ...snapshot.family_revision_heads, [step.stream]: head };
  return { ...snapshot, operations, family_revision_heads };
}

/** The service has applied the operation: it stays to be reconciled, and its stream may move on at once. */
export function withReceiptAccepted(
  snapshot: MutationOutboxSnapshot,
  operation: MutationOperation,
  sentReceipt: unknown,
  sentDelta: unknown,
): MutationOutboxSnapshot {
  const stream = familyPlanStreamKey(operation);
  ensure(stream !== null, 'family_receipt_kind_invalid');
  // The owner's id is what binds a receipt to the family; its scope is not asked for.
  const receipt =
    isRecord(sentReceipt) && readFamilyReceipt(operation, { ...sentReceipt, owner_scope: 'family' });
  ensure(receipt, 'family_receipt_invalid');

  const nowMs = clock.now();
  const accepted: MutationOperation = {
    ...operation,
    status: 'receipt_accepted',
    accepted_receipt: receipt,
    accepted_at_ms: nowMs,
    accepted_revision: receipt.new_revision,
    accepted_delta: normalizeAcceptedFamilyMutationDelta(operation, sentDelta, receipt),
    reconciliation_attempt_count: 0,
    updated_at_ms: nowMs,
    next_attempt_at_ms: nowMs + FIRST_RECONCILIATION_DELAY_MS,
    terminal_at_ms: null,
    last_error: null,
  };
  ensure(validatePersistedMutationOperation(accepted), 'family_receipt_persist_invalid');
  return withStreamAdvanced(snapshot, operation, {
    stream,
    revision: receipt.new_revision,
    replacement: accepted,
    followers: { status: 'pending', next_attempt_at_ms: nowMs, last_error: null },
  });
}

/** Whether the family's data at this revision is still without the accepted operation's change. */
export function isAheadOf(operation: MutationOperation, canonicalRevision: number): boolean {
  return isAccepted(operation) && (operation.accepted_revision ?? Infinity) > canonicalRevision;
}

/** The family's own data shows the operation's change: it leaves the outbox. */
export function withAcknowledged(
  snapshot: MutationOutboxSnapshot,
  operation: MutationOperation,
  canonicalRevision: number,
): MutationOutboxSnapshot {
  const stream = familyPlanStreamKey(operation);
  ensure(stream !== null, 'family_ack_kind_invalid');
  ensure(!isAheadOf(operation, canonicalRevision), 'family_canonical_revision_stale');
  return withStreamAdvanced(snapshot, operation, { stream, revision: canonicalRevision });
}
