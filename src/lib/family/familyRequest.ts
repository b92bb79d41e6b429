import { requestedWait } from '../api/answer';
import { isTimeoutError, withDeadline } from '../api/deadline';
import { JSON_CONTENT, type MemberRequest, memberRequest } from '../api/memberRequest';
import { firstText, isRecord, type JsonRecord, parseJson, readRecord } from '../read';

/** Null for an empty body. A body that is no JSON record is kept as text under `raw`. */
export type FamilyAnswer = JsonRecord | null;

/** Covers the whole call: both attempts of a read, and the body. */
export type FamilyDeadline = { timeout_ms: number; timeout_code: string };

export type FamilyCallOptions = Pick<MemberRequest, 'signal' | 'userId'>;

export type FamilyRequest = MemberRequest & { deadline?: FamilyDeadline };

export class FamilyRequestTimeoutError extends Error {
  override readonly name = 'FamilyRequestTimeoutError';

  constructor(readonly code: string) {
    super(code);
  }
}

export function familyRequest(path: string, request: FamilyRequest = {}): Promise<FamilyAnswer> {
  return familyExchange(path, request, readJsonOrThrow);
}

/** For a call that needs more of the answer than its record. */
export async function familyExchange<Result>(
  path: string,
  { deadline, signal, moreHeaders, ...request }: FamilyRequest,
  read: (response: Response) => Promise<Result>,
): Promise<Result> {
  let callSignal: AbortSignal | undefined;
  try {
    return await withDeadline({ timeoutMs: deadline?.timeout_ms ?? null, signal }, async (own) => {
      callSignal = own;
      return read(
        await memberRequest(path, {
          ...request,
          moreHeaders: { ...JSON_CONTENT, ...moreHeaders },
          signal: own,
        }),
      );
    });
  } catch (error) {
    // A single attempt that ran out under the read policy leaves our signal alone, and keeps its own error.
    const isOverdue = deadline && isTimeoutError(error) && callSignal?.aborted;
    throw isOverdue ? new FamilyRequestTimeoutError(deadline.timeout_code) : error;
  }
}

async function readJsonOrThrow(response: Response): Promise<FamilyAnswer> {
  const body = await response.text();
  if (!response.ok) throw refusalOf(response, body);
  return answerOf(body);
}

function answerOf(body: string): FamilyAnswer {
  const parsed = body ? parseJson(body) : null;
  return parsed === null || isRecord(parsed) ? parsed : { raw: body };
}

/** Members read its message. A 401 is a refusal like any other: the session check decides what ends a session. */
export function refusalOf(response: Response, body: string): Error {
  const { status } = response;
  const answer = answerOf(body);
  const detail = readRecord(answer?.detail);
  const code = firstText(detail.code, answer?.code, `HTTP_${status}`);
  const fields = { status, code, detail: answer?.detail ?? answer, ...requestedWait(response, answer) };
  return Object.assign(new Error(firstText(detail.message, answer?.message, code)), fields);
}
