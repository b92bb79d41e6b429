import { clock, DAY_MS } from '../../clock';
import { readList, readRecord, readText } from '../../read';
import { normalizeAcceptedFamilyMutationDelta } from '../familyDelta';
import { isFamilyPlanMutationKind, isPersonalPlanMutationKind } from '../mutationKinds';
import {
  endedByExpiry,
  hasEnded,
  isAccepted,
  MUTATION_OUTBOX_SCHEMA_VERSION,
  oldestFirst,
  type MutationOperation,
  type MutationStatus,
} from '../operation';
import { readCount, readNumber } from '../readNumber';
import { validatePersistedMutationOperation } from '../validation/validateMutation';

export const MUTATION_OUTBOX_MAX_OPERATIONS = 50;
export const MUTATION_OUTBOX_MAX_BYTES = 256 * 1024;
export const MUTATION_OUTBOX_TERMINAL_RETENTION_MS = DAY_MS;
const MAX_HEADS = 50;

/** One user's outbox, kept as one stored value. */
export type MutationOutboxSnapshot = Readonly<{
  schema_version: typeof MUTATION_OUTBOX_SCHEMA_VERSION;
  user_id: string;
  account_id: string | null;
  generation: number;
  updated_at_ms: number;
  /** Oldest first. */
  operations: MutationOperation[];
  /** The highest revision known to be applied, by family stream. Heads outlive the operations that raised them. */
  family_revision_heads: Readonly<Record<string, number>>;
}>;

export function emptySnapshot(userId: string): MutationOutboxSnapshot {
  return {
    schema_version: MUTATION_OUTBOX_SCHEMA_VERSION,
    user_id: userId,
    account_id: null,
    generation: 0,
    updated_at_ms: clock.now(),
    operations: [],
    family_revision_heads: {},
  };
}

export function holdsNothing({ operations, family_revision_heads }: MutationOutboxSnapshot): boolean {
  return operations.length === 0 && Object.keys(family_revision_heads).length === 0;
}

export function findOperation({ operations }: MutationOutboxSnapshot, opId: string) {
  return operations.find(({ op_id }) => op_id === opId);
}

/** An account id that is not known agrees with every other. */
export function accountsAgree(one: unknown, other: unknown): boolean {
  const [first, second] = [readText(one), readText(other)];
  return !first || !second || first === second;
}

/** Such an operation keeps every other change of the personal plan out, whatever its status or age. */
export function isPlanStreamBarrier({ kind, scope }: MutationOperation): boolean {
  return isPersonalPlanMutationKind(kind) && scope.plan_scope === 'personal';
}

/**
 * Only what has ended is ever dropped. A change that expires unsent is ended by the drain at the app's start, when
 * no screen that could tell of it need be open: it stays until one has dealt with it, or its place is needed.
 */
export function keptUntil(operation: MutationOperation): number {
  if (isPlanStreamBarrier(operation) || !hasEnded(operation) || endedByExpiry(operation)) return Infinity;
  const lapsesAtMs =
    (operation.terminal_at_ms || operation.updated_at_ms) + MUTATION_OUTBOX_TERMINAL_RETENTION_MS;
  return Math.min(lapsesAtMs, operation.expires_at_ms);
}

export function pruneOperations(operations: MutationOperation[], nowMs: number): MutationOperation[] {
  return operations.filter((operation) => keptUntil(operation) > nowMs);
}

const FAMILY_REQUEST_PRIORITY: Record<MutationStatus, number> = {
  receipt_accepted: 4,
  in_flight: 3,
  pending: 2,
  auth_blocked: 2,
  conflict: 1,
  failed: 1,
};

/** Equal for two copies of one family request; null for the other kinds. */
export function familyRequestKey(request: {
  kind: string;
  request_id?: string | null;
  semantic_key: string;
}) {
  if (!isFamilyPlanMutationKind(request.kind)) return null;
  return [request.kind, readText(request.request_id), readText(request.semantic_key)].join('|');
}

/** Of the copies of one family request the one that got furthest stays, in the place of the first. */
function deduplicateFamilyRequests(operations: MutationOperation[]): MutationOperation[] {
  const places = new Map<string | MutationOperation, MutationOperation>();
  for (const operation of operations) {
    const place = familyRequestKey(operation) ?? operation;
    const rival = places.get(place);
    if (!rival || FAMILY_REQUEST_PRIORITY[operation.status] > FAMILY_REQUEST_PRIORITY[rival.status]) {
      places.set(place, operation);
    }
  }
  return [...places.values()];
}

export function readHeads(value: unknown): Record<string, number> {
  const heads = Object.entries(readRecord(value)).flatMap(([key, head]) => {
    const revision = readCount(head);
    return key.trim() && revision !== null ? [[key.trim(), revision] as const] : [];
  });
  return Object.fromEntries(heads.slice(0, MAX_HEADS));
}

export function withCheckedDelta(operation: MutationOperation): MutationOperation {
  if (!isAccepted(operation)) return operation;
  const accepted_delta = normalizeAcceptedFamilyMutationDelta(operation, operation.accepted_delta);
  return { ...operation, accepted_delta };
}

/** The costly half of reading, which depends on the stored value alone. An invalid operation is dropped alone. */
export function decodeSnapshot(userId: string, value: unknown): MutationOutboxSnapshot {
  const stored = readRecord(value);
  const empty = emptySnapshot(userId);
  if (stored.schema_version !== empty.schema_version || readText(stored.user_id) !== userId) return empty;
  return {
    ...empty,
    account_id: readText(stored.account_id) || null,
    generation: Math.max(0, Math.trunc(readNumber(stored.generation) ?? 0)),
    updated_at_ms: readNumber(stored.updated_at_ms) || empty.updated_at_ms,
    operations: readList(stored.operations).filter(validatePersistedMutationOperation).map(withCheckedDelta),
    family_revision_heads: readHeads(stored.family_revision_heads),
  };
}

/** The cheap half of reading: the owner's own operations that still count, in the order of sending. */
export function normalizeSnapshot(snapshot: MutationOutboxSnapshot): MutationOutboxSnapshot {
  const own = snapshot.operations.filter(
    ({ actor }) =>
      actor.user_id === snapshot.user_id &&
      actor.generation === snapshot.generation &&
      accountsAgree(actor.account_id, snapshot.account_id),
  );
  const operations = pruneOperations(deduplicateFamilyRequests(own.sort(oldestFirst)), clock.now());
  return { ...snapshot, operations: operations.slice(0, MUTATION_OUTBOX_MAX_OPERATIONS) };
}
