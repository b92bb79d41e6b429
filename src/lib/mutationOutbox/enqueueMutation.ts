/*
 * Takes a change into the signed-in user's outbox and arranges for it to be sent, all under the
 * lifecycle lock. The input and the account are checked and the outbox is read before anything is
 * written, and a family request that is still live there is returned in place of a new operation.
 * Listeners and the drain scheduler are told only after the write, because a drain works from what
 * is stored.
 */
import { clock } from '../clock';
import { firstText } from '../read';
import { followRunningDrain, scheduleDrain } from './drain/drainScheduler';
import { MISSING_HANDLER_DELAY_MS, waitsUntil } from './drain/retryTiming';
import { ensure } from './errors';
import { emit } from './events';
import { ensureGeneration, generationForUser } from './generations';
import { hasMutationHandler } from './handlerRegistry';
import { currentSessionIdentity, recheckIdentity, sameAccount } from './identity';
import { withMutationLifecycleLock } from './lifecycle';
import { newOperation } from './newOperation';
import { hasEnded, type EnqueueMutationInput, type MutationOperation } from './operation';
import { enqueueStoredMutation, loadMutationOutbox } from './storage/outboxStorage';
import { familyRequestKey, findOperation, type MutationOutboxSnapshot } from './storage/snapshot';
import { validateEnqueueMutationInput } from './validation/validateMutation';

function findLiveFamilyRequest({ operations }: MutationOutboxSnapshot, input: EnqueueMutationInput) {
  const key = familyRequestKey(input);
  // Two null keys would compare equal, so without this return unrelated changes could pass for the
  // same request.
  if (key === null) return undefined;
  // Ended operations are passed over, so a request that has failed can be queued again.
  return operations.find((operation) => !hasEnded(operation) && familyRequestKey(operation) === key);
}

/**
 * Once this resolves, the change is on the disk and will be sent; when it fails, nothing was stored. A family
 * request that is already on its way is not queued twice: the caller gets that operation.
 */
export function enqueueMutation(input: EnqueueMutationInput): Promise<MutationOperation> {
  return withMutationLifecycleLock(async () => {
    validateEnqueueMutationInput(input);
    const identity = await currentSessionIdentity();
    ensure(sameAccount(identity, input.actor), 'active_account_mismatch');

    const userId = identity.user_id;
    const snapshot = await loadMutationOutbox(userId);
    const generation = ensureGeneration(snapshot);
    const queued = findLiveFamilyRequest(snapshot, input);
    if (queued) {
      // A pause that is still running is respected: with 40 seconds left, the drain is asked for
      // in 40 seconds, not now.
      scheduleDrain(userId, waitsUntil(queued, clock.now()) ?? clock.now());
      return queued;
    }

    const account_id = firstText(input.actor.account_id, identity.account_id) || null;
    const operation = newOperation(input, { user_id: userId, account_id, generation });
    const isStillSignedIn = sameAccount(await recheckIdentity(operation.actor), operation.actor);
    // The steps above wait, and meanwhile another account may have signed in or the outbox may
    // have been cleared. Checked right before the write, so that the change cannot land in an
    // outbox it was not meant for.
    ensure(isStillSignedIn && generationForUser(userId) === generation, 'account_changed_before_persist');

    const stored = findOperation(await enqueueStoredMutation(operation), operation.op_id);
    ensure(stored, 'persisted_operation_missing');
    emit({ type: 'changed', user_id: userId, operation: stored });
    // A run in progress may have taken its list before this write, so it is followed by another.
    // With no run this does nothing, and the timer below does the work.
    followRunningDrain(userId);
    scheduleDrain(userId, clock.now() + (hasMutationHandler(stored.kind) ? 0 : MISSING_HANDLER_DELAY_MS));
    return stored;
  });
}
