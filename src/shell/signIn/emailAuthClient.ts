import { API_BASE } from '@/lib/api/apiAccess';
import { withDeadline } from '@/lib/api/deadline';
import { SECOND_MS } from '@/lib/clock';
import { journeyFetch } from '@/lib/journey/journeyFetch';
import { firstText, parseJson, readRecord, readText, type JsonRecord } from '@/lib/read';

/** The form is locked while it waits, so a stalled connection must not keep it waiting for ever. */
const TIMEOUT_MS = 30 * SECOND_MS;
const NO_ANSWER = 'Нет связи с сервером. Проверь интернет и попробуй ещё раз.';

export interface CodeRequest {
  /** Empty when the service names none. A refusal may name an earlier code that is still good. */
  verificationId: string;
  /** Present when no code was sent; its message is the service's reason, which may be empty. */
  refusal?: Error;
}

export interface CodeConfirmation {
  email: string;
  code: string;
  verificationId: string;
  /** Whose data the phone holds. It selects no account, but a newcomer keeps it. */
  userId: string;
}

async function post(action: 'request-code' | 'confirm-code', fields: JsonRecord) {
  try {
    return await withDeadline({ timeoutMs: TIMEOUT_MS }, async (signal) => {
      const response = await journeyFetch(`${API_BASE}/auth/email/${action}`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ ...fields, purpose: 'login' }),
        signal,
      });
      return {
        ok: response.ok,
        status: response.status,
        answer: readRecord(parseJson(await response.text())),
      };
    });
  } catch (cause) {
    // The phone describes a lost connection in English.
    throw new Error(NO_ANSWER, { cause });
  }
}

/** Only the fields in which the service gives its reasons count: any other body may be a gateway's page. */
function refusalOf(status: number, ...reasons: unknown[]): Error {
  const reason = firstText(...reasons.filter((each) => typeof each === 'string'));
  return Object.assign(new Error(reason), { status });
}

/** Throws only when no answer comes. */
export async function requestCode(email: string): Promise<CodeRequest> {
  const { ok, status, answer } = await post('request-code', { email });
  if (ok && answer.ok !== false) return { verificationId: readText(answer.verification_id) };

  const detail = readRecord(answer.detail);
  return {
    verificationId: firstText(detail.verification_id, answer.verification_id),
    refusal: refusalOf(status, answer.detail, detail.error, answer.error),
  };
}

/** Throws a refusal. Account and tokens are as the service gave them, unchecked. */
export async function confirmCode({ email, code, verificationId, userId }: CodeConfirmation) {
  const { ok, status, answer } = await post('confirm-code', {
    email,
    code,
    verification_id: verificationId || undefined,
    user_id: userId || undefined,
  });
  if (!ok) throw refusalOf(status, answer.detail, readRecord(answer.detail).message);

  const { access_token, token_type } = readRecord(answer.auth ?? answer);
  return {
    account: readRecord(answer.account),
    tokens: { access_token: readText(access_token), token_type: firstText(token_type, 'bearer') },
  };
}
