import type { FamilyMutationReceipt } from '../planMeals/mutationReceipt';
import type { JsonRecord } from '../read';
import type { MutationDecision } from './decision';
import type { FamilyMutationDelta } from './familyDelta';
import type { MutationKind } from './mutationKinds';
import type { OptimisticEffect } from './optimisticEffect';

export const MUTATION_OUTBOX_SCHEMA_VERSION = 1;

export const MUTATION_STATUSES = [
  'pending',
  'in_flight',
  // The service has applied a family change, but the family's own data does not show it yet.
  'receipt_accepted',
  'auth_blocked',
  'conflict',
  'failed',
] as const;

export type MutationStatus = (typeof MUTATION_STATUSES)[number];

export type MutationLastError = Pick<MutationDecision, 'category' | 'status' | 'code'> & {
  message: string | null;
  at_ms: number;
};

export type EnqueueMutationInput = {
  kind: MutationKind;
  actor: { user_id: string; account_id?: string | null };
  scope?: JsonRecord;
  semantic_key: string;
  request_id?: string | null;
  idempotency_key?: string | null;
  payload: JsonRecord;
  optimistic_effect?: OptimisticEffect | null;
  optimistic_effects?: readonly OptimisticEffect[] | null;
  /** Can only shorten the life that the kind allows. */
  expires_at_ms?: number | null;
};

/** One queued change. Every reader gets the same record until it changes, so nothing in it may be altered. */
export type MutationOperation = Readonly<{
  schema_version: typeof MUTATION_OUTBOX_SCHEMA_VERSION;
  op_id: string;
  kind: MutationKind;
  /** An operation made under an earlier generation of the user's outbox is never sent. */
  actor: { user_id: string; account_id: string | null; generation: number };
  /** What the change touches: the family, the week, the item, the revision it builds on. */
  scope: JsonRecord;
  /** Two operations with the same key change the same thing. */
  semantic_key: string;
  /** The same on every attempt, so that the service applies the change once. */
  request_id: string | null;
  idempotency_key: string | null;
  payload: JsonRecord;
  optimistic_effect: OptimisticEffect | null;
  optimistic_effects: readonly OptimisticEffect[] | null;
  status: MutationStatus;
  /** Strictly grows within an outbox, whatever the clock does: the order of sending hangs on it. */
  created_at_ms: number;
  updated_at_ms: number;
  expires_at_ms: number;
  attempt_count: number;
  last_attempt_at_ms: number | null;
  next_attempt_at_ms: number | null;
  terminal_at_ms: number | null;
  last_error: MutationLastError | null;

  // Only in "receipt_accepted".
  accepted_receipt?: FamilyMutationReceipt;
  accepted_revision?: number;
  accepted_at_ms?: number;
  accepted_delta?: FamilyMutationDelta | null;
  reconciliation_attempt_count?: number;
}>;

/** The single effect, then the listed ones. */
export function effectsOf(operation: MutationOperation): OptimisticEffect[] {
  const listed = operation.optimistic_effects ?? [];
  return [operation.optimistic_effect, ...listed].filter((effect) => effect != null);
}

export function hasEnded({ status }: MutationOperation): boolean {
  return status === 'conflict' || status === 'failed';
}

/** Such an operation is kept only so that the member learns of it: it holds back no other, and yields its place. */
export function endedByExpiry(operation: MutationOperation): boolean {
  return hasEnded(operation) && (operation.terminal_at_ms ?? 0) >= operation.expires_at_ms;
}

export function isAccepted({ status }: MutationOperation): boolean {
  return status === 'receipt_accepted';
}

export function oldestFirst(one: MutationOperation, other: MutationOperation): number {
  return one.created_at_ms - other.created_at_ms || (one.op_id < other.op_id ? -1 : 1);
}
