import { clock, SECOND_MS } from '../../clock';
import { errorFields, log } from '../../log';
import { firstText } from '../../read';
import { MutationOutboxGenerationMismatchError } from '../errors';
import { emit, type MutationOutboxDrainResult } from '../events';
import { currentSessionIdentity } from '../identity';
import { MAX_RETRY_DELAY_MS } from './retryTiming';
import { emptyDrainResult, runDrain } from './runDrain';

const DISK_RECOVERY_DELAY_MS = 30 * SECOND_MS;

/** In place of a user id: the timer that asks again who is signed in. */
const UNKNOWN_USER = '';

const runs = new Map<string, Promise<MutationOutboxDrainResult>>();
/** Users whose running drain may have missed something, and is followed by one more. */
const followUps = new Set<string>();
const timers = new Map<string, { id: ReturnType<typeof setTimeout>; dueAtMs: number }>();

/** A user has one timer, set for the earliest time that was asked for. */
export function scheduleDrain(userId: string, atMs = clock.now()) {
  const nowMs = clock.now();
  const standing = timers.get(userId);
  // A timer that is overdue, because the clock has jumped ahead, could still be hours from firing: set it anew.
  const dueAtMs = Math.max(nowMs, Math.min(atMs, standing?.dueAtMs ?? Infinity));
  if (dueAtMs === standing?.dueAtMs) return;

  clearTimeout(standing?.id);
  const fire = () => {
    timers.delete(userId);
    drainMutationOutbox({ user_id: userId, reason: 'retry_timer' }).catch((error: unknown) =>
      log.warn('An outbox drain failed', errorFields(error)),
    );
  };
  timers.set(userId, { id: setTimeout(fire, Math.min(dueAtMs - nowMs, MAX_RETRY_DELAY_MS)), dueAtMs });
}

/** A run visits only what was stored when it began. */
export function followRunningDrain(userId: string) {
  if (runs.has(userId)) followUps.add(userId);
}

/** A run in progress is not interrupted; it stops when it finds its generation gone. */
export function cancelPlannedDrains(userId: string) {
  clearTimeout(timers.get(userId)?.id);
  timers.delete(userId);
  followUps.delete(userId);
}

export function usersWithPlannedDrains(): string[] {
  return [...timers.keys(), ...followUps].filter((userId) => userId !== UNKNOWN_USER);
}

async function runAndPlanNext(userId: string, reason: string): Promise<MutationOutboxDrainResult> {
  try {
    const result = await runDrain(userId, reason);
    if (result.next_attempt_at_ms !== null) scheduleDrain(userId, result.next_attempt_at_ms);
    if (!followUps.has(userId)) emit({ type: 'drained', user_id: userId, response: result });
    return result;
  } catch (error) {
    // This run has used up the user's timer. Without a new one a hiccup of the disk would strand all that waits.
    const wasCleared = error instanceof MutationOutboxGenerationMismatchError;
    if (!wasCleared) scheduleDrain(userId, clock.now() + DISK_RECOVERY_DELAY_MS);
    throw error;
  } finally {
    runs.delete(userId);
    if (followUps.delete(userId)) scheduleDrain(userId);
  }
}

async function signedInUser(): Promise<string> {
  try {
    return (await currentSessionIdentity()).user_id;
  } catch (error) {
    scheduleDrain(UNKNOWN_USER, clock.now() + DISK_RECOVERY_DELAY_MS);
    throw error;
  }
}

/** Sends what is due. A user has one run at a time: a caller that finds one shares its result. */
export async function drainMutationOutbox(
  options: { user_id?: string; reason?: string } = {},
): Promise<MutationOutboxDrainResult> {
  const userId = firstText(options.user_id) || (await signedInUser());
  const reason = firstText(options.reason, 'manual');
  if (!userId) return emptyDrainResult('', reason);

  followRunningDrain(userId);
  const run = runs.get(userId) ?? runAndPlanNext(userId, reason);
  runs.set(userId, run);
  return run;
}
