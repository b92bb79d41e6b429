import { ApiError } from '../api/apiError';
import { ApiRequestTimeoutError } from '../api/deadline';
import { JSON_CONTENT, type MemberRequest, type Sender } from '../api/memberRequest';
import type { Answer } from '../api/readAnswer';
import { requestAnswer } from '../api/requestJson';
import { firstText, isRecord, type JsonRecord, readRecord } from '../read';

/** Null for a body that holds no record. */
export type FamilyAnswer = JsonRecord | null;

/** Covers the whole call: both attempts of a read, and the body. */
type FamilyDeadline = { timeout_ms: number; timeout_code: string };

export type FamilyCallOptions = Sender;

export type FamilyRequest = MemberRequest & { deadline?: FamilyDeadline };

export class FamilyRequestTimeoutError extends Error {
  override readonly name = 'FamilyRequestTimeoutError';

  constructor(readonly code: string) {
    super(code);
  }
}

export async function familyRequest(path: string, request: FamilyRequest = {}): Promise<FamilyAnswer> {
  const answer = await familyExchange(path, request);
  if (!answer.ok) throw refusalOf(answer);
  return isRecord(answer.json) ? answer.json : null;
}

/** For a call that needs more of the answer than its record. */
export async function familyExchange(path: string, { deadline, ...request }: FamilyRequest): Promise<Answer> {
  const moreHeaders = { ...JSON_CONTENT, ...request.moreHeaders };
  try {
    return await requestAnswer(path, { ...request, moreHeaders, timeoutMs: deadline?.timeout_ms });
  } catch (error) {
    // A single attempt that ran out under the read policy keeps its own error.
    const isOverdue =
      deadline && error instanceof ApiRequestTimeoutError && error.timeoutMs === deadline.timeout_ms;
    throw isOverdue ? new FamilyRequestTimeoutError(deadline.timeout_code) : error;
  }
}

/** Members read its message. A 401 is a refusal like any other: the session check decides what ends a session. */
export function refusalOf(answer: Answer): ApiError {
  const { status, payload, json, text } = answer;
  const inner = readRecord(payload.detail);
  const code = firstText(inner.code, payload.code, `HTTP_${status}`);
  const detail = json === undefined && text ? { raw: text } : answer.detail;
  return new ApiError({ ...answer, code, detail }, firstText(inner.message, payload.message, code));
}
