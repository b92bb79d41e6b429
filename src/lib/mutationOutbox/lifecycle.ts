import { createSerialQueue } from '../serialQueue';
import { onClear } from '../session/memberData';
import { cancelPlannedDrains, usersWithPlannedDrains } from './drain/drainScheduler';
import { emit } from './events';
import { raiseGeneration, usersWithGeneration } from './generations';
import type { OutboxOwner } from './identity';
import {
  clearAllStoredMutationOutboxes,
  clearStoredMutationOutboxForUser,
  loadMutationOutbox,
} from './storage/outboxStorage';
import { accountsAgree } from './storage/snapshot';

const lock = createSerialQueue();

/**
 * Clears that the disk has not carried out yet. What a failed one leaves behind would make the outbox refuse every
 * new change, and come back to life with the next start of the app.
 */
const owedClears = new Set<() => Promise<void>>();

async function finishClears() {
  const failures: unknown[] = [];
  for (const clear of owedClears) {
    await clear().then(
      () => owedClears.delete(clear),
      (error: unknown) => failures.push(error),
    );
  }
  if (failures.length > 0) throw failures[0];
}

/** Runs a task that must not straddle a clear, once no clear is owed. Drains do not take this lock. */
export function withMutationLifecycleLock<Result>(task: () => Result | Promise<Result>): Promise<Result> {
  return lock.run(() => finishClears().then(task));
}

/** `begin` voids what is under way and gives the disk's part of the work, which is tried until it succeeds. */
function clearOutboxes(begin: () => () => Promise<void>): Promise<void> {
  return lock.run(() => {
    owedClears.add(begin());
    return finishClears();
  });
}

const knownUsers = () => [...new Set([...usersWithGeneration(), ...usersWithPlannedDrains()])];

/** Voids everything that was begun for the user, and gives the new generation. */
export function invalidateMutationOutboxGeneration(user: string): number {
  const userId = user.trim();
  if (!userId) return 0;
  cancelPlannedDrains(userId);
  return raiseGeneration(userId);
}

async function eraseOutbox(userId: string) {
  await clearStoredMutationOutboxForUser(userId);
  emit({ type: 'cleared', user_id: userId });
}

export async function clearMutationOutboxForUser(user: string): Promise<void> {
  const userId = user.trim();
  if (!userId) return;
  await clearOutboxes(() => {
    invalidateMutationOutboxGeneration(userId);
    return () => eraseOutbox(userId);
  });
}

export function clearAllMutationOutboxes(): Promise<void> {
  return clearOutboxes(() => {
    knownUsers().forEach(invalidateMutationOutboxGeneration);
    return async () => {
      await clearAllStoredMutationOutboxes();
      emit({ type: 'cleared', user_id: '' });
    };
  });
}

onClear('outbox', clearAllMutationOutboxes);

/** For a sign-in: outboxes outlive an ended session, and only the one of the member who comes back may stay. */
export function clearMutationOutboxesExcept(member: OutboxOwner): Promise<void> {
  const keptUserId = member.user_id.trim();
  return clearOutboxes(() => {
    const others = knownUsers().filter((userId) => userId !== keptUserId);
    others.forEach(invalidateMutationOutboxGeneration);
    return async () => {
      await clearAllStoredMutationOutboxes(keptUserId);
      for (const userId of others) emit({ type: 'cleared', user_id: userId });

      if (accountsAgree((await loadMutationOutbox(keptUserId)).account_id, member.account_id)) return;
      invalidateMutationOutboxGeneration(keptUserId);
      await eraseOutbox(keptUserId);
    };
  });
}
