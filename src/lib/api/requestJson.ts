import { MINUTE_MS } from '../clock';
import { type JsonRecord, readRecords } from '../read';
import { ApiError } from './apiError';
import { withDeadline } from './deadline';
import { type MemberRequest, memberRequest } from './memberRequest';
import { type Answer, readAnswer } from './readAnswer';

/** Long enough for the slowest write, so it ends only a connection that stays open and silent. */
const DEFAULT_TIMEOUT_MS = MINUTE_MS;
const DEFAULT_UPLOAD_TIMEOUT_MS = 5 * MINUTE_MS;

export interface TimedRequest extends MemberRequest {
  /** For the whole call, body included. When it is up, the request is aborted: see `isTimeoutError`. */
  timeoutMs?: number;
}

export interface JsonRequest extends TimedRequest {
  /** What a 2xx answer must hold to be a success, such as `ok: true`. Otherwise it is a refusal. */
  accept?: (payload: JsonRecord) => unknown;
  /** The message of the refusal's `ApiError`, or the error to throw. Unless given: the service's words or code. */
  refusal?: (answer: Answer) => string | Error;
}

/**
 * Sends a request to the service and gives the answer's record. A refusal throws an `ApiError`; a lost or cut
 * answer, a timeout, an abort and a `WrongMemberError` carry no status.
 */
export async function requestJson(path: string, request: JsonRequest = {}): Promise<JsonRecord> {
  return unlessRefused(await requestAnswer(path, request), request).payload;
}

/** As `requestJson`, for an answer that is a list of records. */
export async function requestList(path: string, request: JsonRequest = {}): Promise<JsonRecord[]> {
  return readRecords(unlessRefused(await requestAnswer(path, request), request).json);
}

/** For a client that reads statuses or headers itself: fails only when no whole answer comes. */
export function requestAnswer(path: string, request: TimedRequest = {}): Promise<Answer> {
  const isUpload = request.body instanceof FormData;
  const { timeoutMs = isUpload ? DEFAULT_UPLOAD_TIMEOUT_MS : DEFAULT_TIMEOUT_MS } = request;
  return withDeadline({ timeoutMs, signal: request.signal }, async (signal) =>
    readAnswer(await memberRequest(path, { ...request, signal })),
  );
}

function unlessRefused(answer: Answer, { accept, refusal }: JsonRequest): Answer {
  if (answer.ok && (!accept || accept(answer.payload))) return answer;
  const worded = refusal?.(answer);
  throw typeof worded === 'object' ? worded : new ApiError(answer, worded);
}
