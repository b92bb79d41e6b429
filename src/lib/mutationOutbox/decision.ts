/*
 * Turns what came of one handler run into a decision: an outcome that says what happens next, and
 * a category that says why. A returned value passes through `normalizeMutationHandlerResult` and
 * then `handlerResultDecision`, which keeps the outcome that the handler chose. A thrown error
 * goes to `classifyMutationError`, which works the outcome out from the code, the status and the
 * error's name.
 */
import { readRecord, readText } from '../read';
import type { MutationOperation } from './operation';
import { readNumber } from './readNumber';
import { errorCode, errorName, errorStatus, retryAfterMs } from './thrownError';

const OUTCOMES = ['ack', 'retry', 'auth_blocked', 'conflict', 'failed'] as const;

export type MutationHandlerOutcome = {
  outcome: (typeof OUTCOMES)[number];
  response?: unknown;
  status?: number | null;
  code?: string | null;
  retry_after_ms?: number | null;
};

/** The verdict on one run of a handler. */
export type MutationDecision = {
  outcome: MutationHandlerOutcome['outcome'];
  category:
    | 'ack'
    | 'auth'
    | 'conflict'
    | 'timeout'
    | 'rate_limited'
    | 'server'
    | 'network'
    | 'validation'
    | 'not_found'
    | 'unknown';
  status: number | null;
  code: string | null;
  message: string;
  /** Replaces the kind's own delay before the next attempt. */
  retry_after_ms: number | null;
};

type Verdict = [MutationDecision['outcome'], MutationDecision['category']];

/**
 * Retry is absent because its category depends on the status, which `retryCategory` looks at.
 */
const CATEGORY_OF_OUTCOME = {
  ack: 'ack',
  auth_blocked: 'auth',
  conflict: 'conflict',
  failed: 'unknown',
} as const;
const INVALID_REQUEST_CODES = [
  'mutation_request_id_reused',
  'base_revision_required',
  'legacy_mutation_receipt_missing',
];
const CONFLICT_CODES = [
  'stale_base_revision',
  'expected_before_fingerprint_mismatch',
  'expected_before_fingerprint_changed',
  'patch_contract_not_found',
  'active_plan_patch_for_meal_exists',
  'meal_already_confirmed',
];
/**
 * Statuses from 500 up are settled before this table is asked. One that is not listed, such as
 * 418, ends as failed and unknown.
 */
const VERDICT_OF_STATUS: Record<number, Verdict> = {
  400: ['failed', 'validation'],
  401: ['auth_blocked', 'auth'],
  403: ['failed', 'validation'],
  404: ['failed', 'not_found'],
  408: ['retry', 'timeout'],
  409: ['conflict', 'conflict'],
  410: ['failed', 'validation'],
  412: ['conflict', 'conflict'],
  422: ['failed', 'validation'],
  425: ['retry', 'timeout'],
  429: ['retry', 'rate_limited'],
};

function isOutcome(value: unknown): value is MutationHandlerOutcome {
  return OUTCOMES.some((outcome) => outcome === readRecord(value).outcome);
}

/**
 * `??` passes over null but not over an empty text, so callers turn an empty code into null first;
 * otherwise the message would be empty.
 */
function messageOf(code: string | null, status: number | null, fallback: string): string {
  return code ?? (status === null ? fallback : `HTTP_${status}`);
}

/**
 * A handler may simply return its response. Only a value whose `outcome` is one of OUTCOMES is
 * taken as a verdict; anything else, undefined included, is an ack that carries the value along.
 */
export function normalizeMutationHandlerResult(result: unknown): MutationHandlerOutcome {
  return isOutcome(result) ? result : { outcome: 'ack', response: result };
}

function retryCategory(status: number | null): MutationDecision['category'] {
  if (status === 429) return 'rate_limited';
  return status !== null && status >= 500 ? 'server' : 'network';
}

/**
 * A retry keeps its wait here even without a status, whereas `classifyMutationError` wants a
 * status before it looks for a wait.
 */
export function handlerResultDecision(result: MutationHandlerOutcome): MutationDecision {
  const { outcome } = result;
  const status = readNumber(result.status);
  const code = readText(result.code).slice(0, 160) || null;
  return {
    outcome,
    category: outcome === 'retry' ? retryCategory(status) : CATEGORY_OF_OUTCOME[outcome],
    status,
    code,
    message: messageOf(code, status, `handler_${outcome}`),
    retry_after_ms: outcome === 'retry' ? readNumber(result.retry_after_ms) : null,
  };
}

/**
 * The order of the checks matters. A 500 with the code `meal_already_confirmed` stops at the
 * conflict and is not sent again, and the null check must precede the comparison with 500 and the
 * table.
 */
function verdictOn(code: string, status: number | null, name: string): Verdict {
  if (INVALID_REQUEST_CODES.includes(code)) return ['failed', 'validation'];
  if (CONFLICT_CODES.includes(code)) return ['conflict', 'conflict'];
  if (status === null) return ['retry', /timeout|abort/i.test(name) ? 'timeout' : 'network'];
  if (status >= 500) return ['retry', 'server'];
  return VERDICT_OF_STATUS[status] ?? ['failed', 'unknown'];
}

/** A known code decides before the status. What has neither is tried again: the service may not have seen it. */
export function classifyMutationError(_operation: MutationOperation, error: unknown): MutationDecision {
  const status = errorStatus(error);
  const code = errorCode(error) || null;
  const name = errorName(error);
  const [outcome, category] = verdictOn(code ?? '', status, name);
  return {
    outcome,
    category,
    status,
    code,
    message: messageOf(code, status, name),
    retry_after_ms: outcome === 'retry' && status !== null ? retryAfterMs(error) : null,
  };
}
