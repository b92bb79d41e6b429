import { HOUR_MS, SECOND_MS } from '../../clock';
import { random } from '../../random';
import type { MutationDecision } from '../decision';
import { getSafeMutationPolicy } from '../mutationKinds';
import { hasEnded, type MutationOperation } from '../operation';

export const MAX_RETRY_DELAY_MS = 6 * HOUR_MS;
export const MISSING_HANDLER_DELAY_MS = SECOND_MS;
const MIN_RETRY_DELAY_MS = 500;
const JITTER = 0.1;

export function retryDelayMs(operation: MutationOperation, { retry_after_ms }: MutationDecision): number {
  if (retry_after_ms !== null && retry_after_ms >= 0) return Math.min(retry_after_ms, MAX_RETRY_DELAY_MS);

  const delays = getSafeMutationPolicy(operation.kind).retry_delays_ms;
  const delayMs = delays[Math.min(Math.max(operation.attempt_count, 1), delays.length) - 1] || SECOND_MS;
  const jitterMs = Math.round(delayMs * JITTER * (2 * random.fraction() - 1));
  return Math.max(MIN_RETRY_DELAY_MS, delayMs + jitterMs);
}

/** The time the operation waits for; null when it is due. */
export function waitsUntil({ next_attempt_at_ms }: MutationOperation, nowMs: number): number | null {
  const waitMs = (next_attempt_at_ms ?? 0) - nowMs;
  // A longer wait than any we set was worked out while the clock was wrong.
  return waitMs > 0 && waitMs <= MAX_RETRY_DELAY_MS ? next_attempt_at_ms : null;
}

/**
 * For when the network may be back. An operation whose last attempt got no answer is due at once, and its pauses
 * start from the shortest again: a false hope must neither use up its attempts nor cost another half hour. One that
 * the service has answered keeps its pause.
 */
export function withoutNetworkBackoff(operation: MutationOperation): MutationOperation {
  const { status, category } = operation.last_error ?? {};
  const wasUnanswered = status === null && (category === 'network' || category === 'timeout');
  if (!wasUnanswered || hasEnded(operation)) return operation;
  // Not 0: it may have arrived, so a newer change must not take its place.
  return { ...operation, attempt_count: 1, next_attempt_at_ms: null };
}
