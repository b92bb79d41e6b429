/*
 * Turns an input into a pending operation that is due at once. The clock is read a single time, so
 * the id, the creation time, the first attempt and the expiry all count from the same moment.
 */
import { clock } from '../clock';
import { randomDigits } from '../random';
import { readText } from '../read';
import { getSafeMutationPolicy, type MutationKind } from './mutationKinds';
import {
  MUTATION_OUTBOX_SCHEMA_VERSION,
  type EnqueueMutationInput,
  type MutationOperation,
} from './operation';

function makeOperationId(kind: MutationKind, nowMs: number): string {
  // At 1000 ms a purchase gets "mout_rs_", ten random digits and "_shopping"; the random part
  // separates operations made in the same millisecond.
  return ['mout', nowMs.toString(36), randomDigits(10, 36), kind.split('.')[0]].join('_');
}

function boundedExpiry({ kind, expires_at_ms }: EnqueueMutationInput, nowMs: number): number {
  const latestMs = nowMs + getSafeMutationPolicy(kind).default_ttl_ms;
  // A missing or past expiry gives the full life of the kind. A plan change asking for two days
  // gets one, asking for an hour gets the hour.
  return expires_at_ms && expires_at_ms > nowMs ? Math.min(expires_at_ms, latestMs) : latestMs;
}

export function newOperation(
  input: EnqueueMutationInput,
  actor: MutationOperation['actor'],
): MutationOperation {
  const nowMs = clock.now();
  return {
    schema_version: MUTATION_OUTBOX_SCHEMA_VERSION,
    op_id: makeOperationId(input.kind, nowMs),
    kind: input.kind,
    actor,
    scope: input.scope ?? {},
    semantic_key: readText(input.semantic_key),
    request_id: readText(input.request_id) || null,
    idempotency_key: readText(input.idempotency_key) || null,
    payload: input.payload,
    optimistic_effect: input.optimistic_effect ?? null,
    optimistic_effects: input.optimistic_effects ?? null,
    status: 'pending',
    created_at_ms: nowMs,
    updated_at_ms: nowMs,
    expires_at_ms: boundedExpiry(input, nowMs),
    attempt_count: 0,
    last_attempt_at_ms: null,
    next_attempt_at_ms: nowMs,
    terminal_at_ms: null,
    last_error: null,
  };
}
