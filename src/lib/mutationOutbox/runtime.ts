/**
 * The outbox as the rest of the app sees it. A change is checked (validation/), stored (storage/) and only then
 * sent (drain/), again and again under the same request id, until the service has answered for good:
 *
 *   pending ⇄ in_flight → gone                                purchases and personal plan changes
 *                       → receipt_accepted → gone             family plan changes, once the family's data shows them
 *                       → auth_blocked → in_flight            when the member is back
 *                       → conflict | failed                   kept for a screen to show and to cancel
 *
 * Three things keep it sound where waits interleave: the storage lock makes each read-modify-write whole, the
 * lifecycle lock keeps an enqueue and a clear apart, and a user's generation voids what was begun before a clear.
 */
import { clock } from '../clock';
import { errorFields, log } from '../log';
import { firstText } from '../read';
import { drainMutationOutbox, scheduleDrain } from './drain/drainScheduler';
import { withoutNetworkBackoff } from './drain/retryTiming';
import { emit, type MutationOutboxDrainResult } from './events';
import { ensureGeneration, isVoid } from './generations';
import {
  currentSessionIdentity,
  isSignedIn,
  publishedSessionIdentity,
  recheckIdentity,
  sameAccount,
} from './identity';
import { keepConfirmedChange } from './keepers';
import { withMutationLifecycleLock } from './lifecycle';
import { coalesces, getSafeMutationPolicy, isFamilyPlanMutationKind } from './mutationKinds';
import { hasEnded, isAccepted, type MutationOperation } from './operation';
import { isCount } from './readNumber';
import { isAheadOf } from './storage/familyProgress';
import {
  acknowledgeStoredFamilyPlanMutation,
  loadMutationOutbox,
  readMutationOutbox,
  updateStoredMutation,
  updateStoredMutations,
} from './storage/outboxStorage';
import { findOperation } from './storage/snapshot';

export { drainMutationOutbox } from './drain/drainScheduler';
export { enqueueMutation } from './enqueueMutation';
export { subscribeMutationOutbox } from './events';
export {
  clearAllMutationOutboxes,
  clearMutationOutboxesExcept,
  clearMutationOutboxForUser,
  invalidateMutationOutboxGeneration,
} from './lifecycle';

/**
 * Sends what waits for the signed-in member. For start-up, a sign-in and a return of the app or of the network:
 * a sleeping app does not hear of the network's return, so each of these may be the first sign of it.
 */
export async function activateMutationOutboxAccount(
  reason = 'account_activated',
): Promise<MutationOutboxDrainResult> {
  await withMutationLifecycleLock(() => {}).catch((error: unknown) =>
    log.warn('An outbox is still not cleared', errorFields(error)),
  );
  await endNetworkBackoff().catch((error: unknown) =>
    log.warn('An outbox keeps its back-off', errorFields(error)),
  );
  return drainMutationOutbox({ reason });
}

async function endNetworkBackoff() {
  const identity = await currentSessionIdentity();
  if (isSignedIn(identity)) await updateStoredMutations(identity.user_id, withoutNetworkBackoff);
}

/** The signed-in member's operations, oldest first; none when asked for anybody else's. */
export async function getMutationOutboxOperations(userId?: string): Promise<MutationOperation[]> {
  const identity = await currentSessionIdentity().catch(publishedSessionIdentity);
  if (!sameAccount(identity, { user_id: firstText(userId, identity.user_id) })) return [];
  const snapshot = await readMutationOutbox(identity.user_id);
  return sameAccount(identity, snapshot) && !isVoid(snapshot) ? snapshot.operations : [];
}

/** The same, but fails when the disk does: for a screen that would take "none" for "nothing is waiting". */
export async function loadMutationOutboxOperations(userId: string): Promise<MutationOperation[]> {
  const identity = await recheckIdentity({ user_id: userId });
  if (!sameAccount(identity, { user_id: userId })) return [];
  const snapshot = await loadMutationOutbox(userId);
  return sameAccount(identity, snapshot) && !isVoid(snapshot) ? snapshot.operations : [];
}

/** What a member's action on one operation starts from; nothing while nobody is signed in. */
async function openOperation(id: string) {
  const identity = await currentSessionIdentity();
  if (!isSignedIn(identity)) return undefined;
  const snapshot = await loadMutationOutbox(identity.user_id);
  const opId = id.trim();
  const found = findOperation(snapshot, opId);
  const operation = found && sameAccount(identity, found.actor) ? found : undefined;
  return { userId: identity.user_id, opId, generation: ensureGeneration(snapshot), operation };
}

/** Once the service has, or may be getting, a change, it is out of the member's hands. */
const isWithService = (operation: MutationOperation) =>
  operation.status === 'in_flight' || isAccepted(operation);

/** Whether the operation was made due at once. An ended plan change cannot be: its base is gone. */
export async function retryMutationOperation(id: string): Promise<boolean> {
  const opened = await openOperation(id);
  if (!opened) return false;
  const { userId, opId, generation } = opened;

  let isRetried = false;
  const restart = (stored: MutationOperation): MutationOperation => {
    if (!opened.operation || isWithService(stored) || (hasEnded(stored) && !coalesces(stored.kind)))
      return stored;
    isRetried = true;
    const nowMs = clock.now();
    return {
      ...stored,
      status: 'pending',
      attempt_count: 0,
      updated_at_ms: nowMs,
      next_attempt_at_ms: nowMs,
      ...(stored.expires_at_ms <= nowMs && {
        expires_at_ms: nowMs + getSafeMutationPolicy(stored.kind).default_ttl_ms,
      }),
      terminal_at_ms: null,
      last_error: null,
    };
  };
  await updateStoredMutation(userId, opId, restart, generation);
  if (!isRetried) return false;

  emit({ type: 'changed', user_id: userId });
  scheduleDrain(userId);
  return true;
}

/** Whether the operation was removed. */
export async function cancelMutationOperation(id: string): Promise<boolean> {
  const opened = await openOperation(id);
  if (!opened?.operation || isWithService(opened.operation)) return false;
  const { userId, opId, generation, operation } = opened;

  // Asked again under the storage lock: a drain may have taken the operation up since it was read.
  let isCancelled = false;
  const withdraw = (stored: MutationOperation) => {
    isCancelled = !isWithService(stored);
    return isCancelled ? null : stored;
  };
  await updateStoredMutation(userId, opId, withdraw, generation);
  if (!isCancelled) return false;

  emit({ type: 'changed', user_id: userId, operation });
  // What stood behind it has no timer of its own.
  if (isFamilyPlanMutationKind(operation.kind) || operation.status === 'auth_blocked') scheduleDrain(userId);
  return true;
}

/** For a screen that has seen the family's own data at this revision. Whether that ended the operation. */
export async function reconcileFamilyMutationOperation(
  id: string,
  canonicalRevision: number,
): Promise<boolean> {
  const opened = isCount(canonicalRevision) ? await openOperation(id) : undefined;
  if (!opened?.operation) return false;
  const { userId, opId, generation, operation } = opened;
  if (!isFamilyPlanMutationKind(operation.kind)) return false;
  if (operation.status === 'in_flight' || isAheadOf(operation, canonicalRevision)) return false;

  if (isAccepted(operation)) await keepConfirmedChange(operation);
  await acknowledgeStoredFamilyPlanMutation(userId, opId, canonicalRevision, generation);
  emit({ type: 'changed', user_id: userId, operation });
  scheduleDrain(userId);
  return true;
}
