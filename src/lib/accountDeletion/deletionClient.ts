/*
 * Sends an account deletion request and asks for its status, accepting only answers that hold up
 * field by field. The stored marker supplies the ids and its phase, and the phase decides how a
 * refusal is read. Failures after the marker check become recovery errors with a code and a text
 * for the member, so no half-valid receipt reaches the caller.
 */
import type { Answer } from '../api/readAnswer';
import { requestAnswer } from '../api/requestJson';
import { firstText, isRecord, readRecord, readText } from '../read';
import type { AuthHeaders } from '../session/authSession';
import { getAuthHeadersForUser } from '../session/authSessionService';
import { AccountDeletionRecoveryError, type DeletionFailure } from './deletionError';
import {
  canAskStatus,
  isDeletionRequestId,
  isRequestId,
  isStatusToken,
  MARKER_INVALID,
  type PendingAccountDeletion,
} from './pendingAccountDeletion';

const TIMEOUT_MS = 10_000;
/**
 * Serves both as the type and as the list that answers are checked against at run time.
 */
const STATUSES = ['submitted', 'processing', 'manual_hold', 'failed', 'completed'] as const;

export type DeletionStatus = (typeof STATUSES)[number];

interface DeletionProgress {
  status: DeletionStatus;
  /** True exactly when the status is "completed". */
  auth_revoked: boolean;
}

/**
 * The literal types are the only values accepted. The status may still be any of the five, so a
 * receipt doesn't prove that the deletion is complete.
 */
export interface AccountDeletionReceipt extends DeletionProgress {
  request_id: string;
  deletion_request_id: string;
  status_token: string;
  decision: 'auto_approved';
  membership_status: 'closed';
  membership_closed_at: string;
  accepted_at: string;
  local_cleanup_authorized: true;
}

/** A refusal here never ends the session: the member may have to confirm it and try again. */
export async function submitPendingAccountDeletionRequest(
  marker: PendingAccountDeletion,
): Promise<AccountDeletionReceipt> {
  // Stops before headers are fetched or anything is sent, with a plain error and not a recovery
  // error.
  if (!isRequestId(marker.request_id)) throw new Error(MARKER_INVALID);
  const headers = await getAuthHeadersForUser(marker.user_id).catch(() => fail('signInNeeded', 401));
  const body = {
    request_id: marker.request_id,
    reason_code: 'user_requested_account_erasure',
    confirmation_version: 'account_erasure_v1',
  };
  // Only a request without an answer lands here; an answer with an error status goes on to the
  // next check.
  const answer = await fetchAccountDeletionRequest('/account-deletion-requests', body, headers).catch(() =>
    fail('requestUnanswered'),
  );
  if (!answer.ok) fail(refusalOf(answer, marker), answer.status);
  return requireAccountDeletionReceipt(answer.payload, marker);
}

/** Sent without a token: once the deletion is complete there is none. */
export async function fetchAccountDeletionStatus(marker: PendingAccountDeletion): Promise<DeletionProgress> {
  // A marker still in the requesting phase, or one without a well-formed id and token, is turned
  // away without a request.
  if (!canAskStatus(marker)) fail('statusNotAskable');
  const answer = await fetchAccountDeletionRequest('/account-deletion-requests/status', {
    deletion_request_id: readText(marker.deletion_request_id),
    request_id: readText(marker.request_id),
    status_token: readText(marker.status_token),
  }).catch(() => fail('statusUnanswered'));
  // 404 and 503 leave the status open, while others such as 400 or 500 count as a refused check.
  if (!answer.ok) fail([404, 503].includes(answer.status) ? 'statusUnknown' : 'statusRefused', answer.status);
  return requireAccountDeletionStatus(answer.payload, 'statusInvalid');
}

/**
 * Returning `never` lets this stand as an expression in a catch handler or a conditional without
 * widening the result type.
 */
function fail(failure: DeletionFailure, httpStatus?: number): never {
  throw new AccountDeletionRecoveryError(failure, httpStatus);
}

function fetchAccountDeletionRequest(path: string, body: object, headers: AuthHeaders = {}) {
  return requestAnswer(path, { body, headers, timeoutMs: TIMEOUT_MS });
}

function refusalOf({ status, json, text }: Answer, { phase }: PendingAccountDeletion): DeletionFailure {
  // After confirmation a 401 may just mean that access is already closed, so signing in again
  // isn't suggested. The same 401 with the recent-sign-in code gives `signInTooOld` while
  // requesting and `accessClosed` once confirmed.
  const wasConfirmed = phase === 'server_confirmed';
  if (
    status === 401 &&
    readAccountDeletionErrorCode(json ?? text) === 'account_deletion_recent_auth_required'
  ) {
    return wasConfirmed ? 'accessClosed' : 'signInTooOld';
  }
  if (status === 401 || status === 403) return wasConfirmed ? 'oldRequestRefused' : 'signInNeeded';
  if (status === 404) return 'requestUnsupported';
  // 502 is postponed, 422 is refused; the codes handled above never get here.
  return status >= 500 ? 'requestPostponed' : 'requestRefused';
}

function readAccountDeletionErrorCode(body: unknown): string {
  const { detail, message } = readRecord(body);
  // The reason may sit in `detail`, in `message` or be the body itself, as an object or as plain
  // text. Both { detail: { code: 'x' } } and the bare text x give x.
  const reason = detail || message || body;
  if (isRecord(reason)) return firstText(reason.code, reason.error, reason.message);
  return typeof reason === 'string' ? reason.trim() : '';
}

function requireAccountDeletionStatus(body: unknown, otherwise: DeletionFailure): DeletionProgress {
  const answer = readRecord(body);
  const status = STATUSES.find((known) => known === readText(answer.status));
  const auth_revoked = status === 'completed';
  // Both fields have to agree: `completed` needs true, and each other status needs a literal
  // false. A missing flag therefore fails, as does an unknown status.
  return status && answer.auth_revoked === auth_revoked ? { status, auth_revoked } : fail(otherwise);
}

/** The phone is wiped on the strength of this answer, so one miss refuses all of it. */
function requireAccountDeletionReceipt(
  body: unknown,
  marker: PendingAccountDeletion,
): AccountDeletionReceipt {
  const answer = readRecord(body);
  // The fixed values are what the answer must say, not what it said; the raw answer is compared
  // with them below before the receipt is returned.
  const receipt: AccountDeletionReceipt = {
    request_id: readText(answer.request_id),
    deletion_request_id: readText(answer.deletion_request_id),
    status_token: readText(answer.status_token),
    decision: 'auto_approved',
    membership_status: 'closed',
    membership_closed_at: readText(answer.membership_closed_at),
    accepted_at: readText(answer.accepted_at),
    local_cleanup_authorized: true,
    ...requireAccountDeletionStatus(answer, 'receiptInvalid'),
  };
  // The request id ties the receipt to this marker. The service's own id is compared only if the
  // marker already holds one, since a first attempt has none to compare.
  const holds =
    receipt.request_id === marker.request_id &&
    isDeletionRequestId(receipt.deletion_request_id) &&
    (!marker.deletion_request_id || receipt.deletion_request_id === marker.deletion_request_id) &&
    isStatusToken(receipt.status_token) &&
    readText(answer.decision) === receipt.decision &&
    readText(answer.membership_status) === receipt.membership_status &&
    receipt.membership_closed_at !== '' &&
    receipt.accepted_at !== '' &&
    answer.local_cleanup_authorized === true;
  return holds ? receipt : fail('receiptInvalid');
}
