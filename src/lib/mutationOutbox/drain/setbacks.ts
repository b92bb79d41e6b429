/*
 * Turns any decision other than an acknowledgement into the next stored form of an operation:
 * waiting for another attempt, parked for lack of an account, or ended. The drain run calls
 * afterSetback from within its storage update, so the outcome rests on the attempt count and
 * expiry of the stored copy, not on the one the run was holding. Setbacks that no handler reported
 * have ready-made decisions here and take the same path.
 */
import { clock } from '../../clock';
import type { MutationDecision } from '../decision';
import { coalesces, getSafeMutationPolicy } from '../mutationKinds';
import { isAccepted, type MutationLastError, type MutationOperation } from '../operation';
import { MISSING_HANDLER_DELAY_MS, retryDelayMs } from './retryTiming';

export function retryDecision(code: string, details?: Partial<MutationDecision>): MutationDecision {
  return {
    outcome: 'retry',
    category: 'unknown',
    status: null,
    code,
    message: code,
    retry_after_ms: null,
    ...details,
  };
}

export const HANDLER_MISSING = retryDecision('mutation_handler_missing', {
  retry_after_ms: MISSING_HANDLER_DELAY_MS,
});

/**
 * Worded as a retry, but the run uses it for operations past their expiry, which isExhausted then
 * ends as failed.
 */
export const EXPIRED = retryDecision('mutation_expired');

export const FAMILY_ACK_NOT_STORED = retryDecision('family_plan_ack_persist_failed');

export const ACCOUNT_NOT_AVAILABLE: MutationDecision = {
  outcome: 'auth_blocked',
  category: 'auth',
  status: null,
  code: null,
  message: 'active_account_not_available',
  retry_after_ms: null,
};

/** Whether a retry would end the operation instead. */
export function isExhausted(
  { kind, expires_at_ms, attempt_count }: MutationOperation,
  nowMs: number,
): boolean {
  if (expires_at_ms <= nowMs) return true;
  // With max_attempts at 5, a count of 4 still waits and a count of 5 ends. Kinds that coalesce
  // have no such limit; for them only the expiry turns a retry into an end.
  return !coalesces(kind) && attempt_count >= getSafeMutationPolicy(kind).max_attempts;
}

function lastError({ category, status, code, message }: MutationDecision, nowMs: number): MutationLastError {
  return { category, status, code, message: message.slice(0, 160) || null, at_ms: nowMs };
}

/** The operation after a decision that is not an acknowledgement. */
export function afterSetback(operation: MutationOperation, decision: MutationDecision): MutationOperation {
  const nowMs = clock.now();
  const noted = {
    ...operation,
    updated_at_ms: nowMs,
    next_attempt_at_ms: null,
    terminal_at_ms: null,
    last_error: lastError(decision, nowMs),
  };
  // A function, so that a delay is worked out only where the operation does wait. HANDLER_MISSING
  // brings its own delay and gives nowMs + 1000, without jitter.
  const waiting = () => ({ ...noted, next_attempt_at_ms: nowMs + retryDelayMs(operation, decision) });
  const ended = { ...noted, terminal_at_ms: nowMs };

  // The service has applied it, so nothing that goes wrong afterwards can make it a failure.
  if (isAccepted(operation)) return waiting();
  // Neither ended nor waiting: both times stay null, so no next attempt is planned from it.
  if (decision.outcome === 'auth_blocked') return { ...noted, status: 'auth_blocked' };
  if (decision.outcome === 'conflict') return { ...ended, status: 'conflict' };
  if (decision.outcome !== 'retry') return { ...ended, status: 'failed' };
  if (!isExhausted(operation, nowMs)) return { ...waiting(), status: 'pending' };
  // Status and code survive from the decision: an expired operation keeps the code
  // 'mutation_expired' under the new message.
  return {
    ...ended,
    status: 'failed',
    last_error: { ...ended.last_error, category: 'unknown', message: 'retry_attempts_exhausted' },
  };
}
