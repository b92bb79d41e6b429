import { clock } from '../../clock';
import { errorFields, log } from '../../log';
import { readRecord } from '../../read';
import type { MutationDecision } from '../decision';
import { MutationOutboxGenerationMismatchError } from '../errors';
import { emit, type MutationOutboxDrainResult } from '../events';
import { ensureGeneration, generationForUser, isVoid } from '../generations';
import { getMutationHandler, type MutationHandler } from '../handlerRegistry';
import { currentSessionIdentity, recheckIdentity, sameAccount } from '../identity';
import { keepConfirmedChange } from '../keepers';
import { isFamilyPlanMutationKind } from '../mutationKinds';
import { hasEnded, isAccepted, type MutationOperation } from '../operation';
import { readNumber } from '../readNumber';
import {
  acceptStoredFamilyPlanMutationReceipt,
  acknowledgeStoredFamilyPlanMutation,
  beginStoredAttempt,
  pruneStoredMutationOutbox,
  removeStoredMutation,
  updateStoredMutation,
} from '../storage/outboxStorage';
import { findOperation, isPlanStreamBarrier, type MutationOutboxSnapshot } from '../storage/snapshot';
import { createBlocks } from './blocks';
import { waitsUntil } from './retryTiming';
import {
  ACCOUNT_NOT_AVAILABLE,
  afterSetback,
  EXPIRED,
  FAMILY_ACK_NOT_STORED,
  HANDLER_MISSING,
} from './setbacks';
import { runMutationHandlerWithWatchdog } from './watchdog';

type Run = {
  userId: string;
  generation: number;
  blocks: ReturnType<typeof createBlocks>;
  result: MutationOutboxDrainResult;
};

type Next = 'go_on' | 'stop';

/** Answers to a reconciling read which say that the family's list will never be ours to see again. */
const FAMILY_OUT_OF_REACH: (number | null)[] = [403, 404, 410];

export function emptyDrainResult(userId: string, reason: string): MutationOutboxDrainResult {
  return {
    user_id: userId,
    reason,
    attempted: 0,
    acknowledged: 0,
    retried: 0,
    conflicts: 0,
    failed: 0,
    auth_blocked: false,
    handler_missing: false,
    next_attempt_at_ms: null,
  };
}

/** Asked after every wait: once the outbox has been cleared, the run sends, writes and reports nothing more. */
const wasCleared = (run: Run) => generationForUser(run.userId) !== run.generation;

function noteNextAttempt({ result }: Run, atMs: number | null | undefined) {
  if (atMs) result.next_attempt_at_ms = Math.min(atMs, result.next_attempt_at_ms ?? Infinity);
}

/** The operation as a write left it; nothing when it is no longer stored. */
async function storedAfter(run: Run, opId: string, write: Promise<MutationOutboxSnapshot>) {
  try {
    return findOperation(await write, opId);
  } catch (error) {
    // Without a clear this only means that the last operation has left and taken the stored generation along.
    if (error instanceof MutationOutboxGenerationMismatchError && !wasCleared(run)) return undefined;
    throw error;
  }
}

function updateFailureState(run: Run, { op_id }: MutationOperation, decision: MutationDecision) {
  const change = (stored: MutationOperation) => afterSetback(stored, decision);
  return storedAfter(run, op_id, updateStoredMutation(run.userId, op_id, change, run.generation));
}

function reportRetry(run: Run, operation: MutationOperation) {
  run.blocks.behindWaiting(operation);
  run.result.retried += 1;
  noteNextAttempt(run, operation.next_attempt_at_ms);
  emit({ type: 'retry', user_id: run.userId, operation });
}

async function putOffWithoutHandler(run: Run, operation: MutationOperation): Promise<Next> {
  run.result.handler_missing = true;
  const updated = await updateFailureState(run, operation, HANDLER_MISSING);
  if (wasCleared(run)) return 'stop';
  reportRetry(run, updated ?? operation);
  return 'go_on';
}

async function parkWithoutAccount(run: Run, operation: MutationOperation): Promise<Next> {
  run.result.auth_blocked = true;
  await updateFailureState(run, operation, ACCOUNT_NOT_AVAILABLE);
  return 'stop';
}

async function settleSetback(run: Run, sent: MutationOperation, decision: MutationDecision): Promise<Next> {
  const operation = await updateFailureState(run, sent, decision);
  if (wasCleared(run)) return 'stop';
  // A screen has reconciled or cancelled it meanwhile, so there is no failure to tell of.
  if (!operation) return 'go_on';

  if (operation.status === 'pending' || isAccepted(operation)) {
    reportRetry(run, operation);
    return 'go_on';
  }
  if (decision.outcome === 'auth_blocked') {
    run.result.auth_blocked = true;
    emit({ type: 'auth_blocked', user_id: run.userId, operation });
    return 'stop';
  }
  const type = operation.status === 'conflict' ? 'conflict' : 'failed';
  run.blocks.behindEnded(operation);
  run.result[type === 'conflict' ? 'conflicts' : 'failed'] += 1;
  emit({ type, user_id: run.userId, operation });
  return 'go_on';
}

function storeFamilyAck({ userId, generation }: Run, sent: MutationOperation, response: unknown) {
  const { canonical_revision, new_revision, mutation_receipt, delta_valid, delta } = readRecord(response);
  if (isAccepted(sent)) {
    const revision = readNumber(canonical_revision ?? new_revision);
    return acknowledgeStoredFamilyPlanMutation(userId, sent.op_id, revision, generation);
  }
  const trustedDelta = delta_valid === true ? delta : undefined;
  return acceptStoredFamilyPlanMutationReceipt(
    userId,
    sent.op_id,
    mutation_receipt,
    generation,
    trustedDelta,
  );
}

/** The same request goes out again later, and the service repeats its answer. */
async function retryUnstoredAck(run: Run, sent: MutationOperation, error: unknown): Promise<Next> {
  if (wasCleared(run)) return 'stop';
  log.warn('A family acknowledgement was not stored', { op_id: sent.op_id, ...errorFields(error) });
  const operation = (await updateFailureState(run, sent, FAMILY_ACK_NOT_STORED)) ?? sent;
  if (wasCleared(run)) return 'stop';
  // When that was its last attempt, the operations behind it still need a run.
  noteNextAttempt(run, operation.next_attempt_at_ms ?? clock.now());
  reportRetry(run, operation);
  return 'stop';
}

/** `stored` is what the outbox learns from the acknowledgement; listeners are told `response`. */
async function settleAck(
  run: Run,
  sent: MutationOperation,
  response: unknown,
  stored = response,
): Promise<Next> {
  const isFamilyChange = isFamilyPlanMutationKind(sent.kind);
  // A family change stays in the outbox after its receipt.
  if (!isFamilyChange || isAccepted(sent)) await keepConfirmedChange(sent, response);
  if (wasCleared(run)) return 'stop';

  if (isFamilyChange) {
    try {
      const accepted = await storedAfter(run, sent.op_id, storeFamilyAck(run, sent, stored));
      noteNextAttempt(run, accepted?.next_attempt_at_ms);
    } catch (error) {
      return retryUnstoredAck(run, sent, error);
    }
  } else {
    await storedAfter(run, sent.op_id, removeStoredMutation(run.userId, sent.op_id, run.generation));
  }
  if (wasCleared(run)) return 'stop';
  run.result.acknowledged += 1;
  emit({ type: 'ack', user_id: run.userId, operation: sent, response });
  return 'go_on';
}

async function attempt(run: Run, operation: MutationOperation, handler: MutationHandler): Promise<Next> {
  const { op_id, actor } = operation;
  const isSignedIn = sameAccount(await recheckIdentity(actor), actor);
  if (wasCleared(run)) return 'stop';
  if (!isSignedIn) return parkWithoutAccount(run, operation);

  // From here on the stored copy counts: it may have been rebased or cancelled since the run began.
  const sent = await storedAfter(run, op_id, beginStoredAttempt(run.userId, op_id, run.generation));
  // Asked once more, since a sign-in stores its session before it clears the previous member's outbox.
  const identity = await recheckIdentity(actor);
  if (wasCleared(run)) return 'stop';
  if (!sent) return 'go_on';
  if (!sameAccount(identity, actor)) return parkWithoutAccount(run, sent);

  run.result.attempted += 1;
  const context = { identity, reason: run.result.reason };
  const { decision, response } = await runMutationHandlerWithWatchdog(handler, sent, context);
  if (wasCleared(run)) return 'stop';
  if (decision.outcome === 'ack') return settleAck(run, sent, response);
  if (isAccepted(sent) && FAMILY_OUT_OF_REACH.includes(decision.status)) {
    // The change was applied, so it ends as a success; there is just no list to show for it.
    return settleAck(run, sent, undefined, { new_revision: sent.accepted_revision });
  }
  return settleSetback(run, sent, decision);
}

/** A change of the personal plan is fenced by its revision, and gets its one more attempt however late. */
function isTooLateToSend(operation: MutationOperation): boolean {
  return operation.expires_at_ms <= clock.now() && !isAccepted(operation) && !isPlanStreamBarrier(operation);
}

async function visit(run: Run, operation: MutationOperation): Promise<Next> {
  if (hasEnded(operation)) {
    run.blocks.behindEnded(operation);
    return 'go_on';
  }
  if (isTooLateToSend(operation)) return settleSetback(run, operation, EXPIRED);
  if (run.blocks.holdBack(operation)) {
    noteNextAttempt(run, run.blocks.firstLapse());
    return 'go_on';
  }
  const dueAtMs = waitsUntil(operation, clock.now());
  if (dueAtMs !== null) {
    run.blocks.behindWaiting(operation);
    noteNextAttempt(run, dueAtMs);
    return 'go_on';
  }
  const handler = getMutationHandler(operation.kind);
  return handler ? attempt(run, operation, handler) : putOffWithoutHandler(run, operation);
}

/** Changes that the service does not have yet matter more than confirming those it has. */
function inVisitingOrder(operations: MutationOperation[]): MutationOperation[] {
  return [...operations.filter((operation) => !isAccepted(operation)), ...operations.filter(isAccepted)];
}

/** One walk over the operations stored now, one request at a time. Fails when the disk does. */
export async function runDrain(userId: string, reason: string): Promise<MutationOutboxDrainResult> {
  const result = emptyDrainResult(userId, reason);
  const refused = { ...result, auth_blocked: true };
  const identity = await currentSessionIdentity();
  if (!sameAccount(identity, { user_id: userId })) return refused;

  const snapshot = await pruneStoredMutationOutbox(userId);
  const run: Run = { userId, generation: ensureGeneration(snapshot), blocks: createBlocks(), result };
  if (isVoid(snapshot) || !sameAccount(identity, snapshot)) return refused;

  for (const operation of inVisitingOrder(snapshot.operations)) {
    if (wasCleared(run)) break;
    if (!sameAccount(identity, operation.actor)) result.auth_blocked = true;
    if (result.auth_blocked || (await visit(run, operation)) === 'stop') break;
  }
  if (wasCleared(run)) result.next_attempt_at_ms = null;
  emit({ type: 'changed', user_id: userId });
  return result;
}
