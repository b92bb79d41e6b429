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
  /** What to tell the member when no code was sent. */
  refusal?: string;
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
      const text = await response.text();
      const asItCame = firstText(text, `HTTP ${response.status}`);
      return { ok: response.ok, answer: readRecord(parseJson(text)), asItCame };
    });
  } catch (cause) {
    // The phone describes a lost connection in English.
    throw new Error(NO_ANSWER, { cause });
  }
}

const ifText = (value: unknown) => (typeof value === 'string' ? value : '');

/** Throws only when no answer comes. */
export async function requestCode(email: string): Promise<CodeRequest> {
  const { ok, answer, asItCame } = await post('request-code', { email });
  if (ok && answer.ok !== false) return { verificationId: readText(answer.verification_id) };

  const detail = readRecord(answer.detail);
  return {
    verificationId: firstText(detail.verification_id, answer.verification_id),
    refusal: firstText(...[answer.detail, detail.error, answer.error].map(ifText), asItCame),
  };
}

/** Throws a refusal, with a message for the member. Account and tokens are as the service gave them, unchecked. */
export async function confirmCode({ email, code, verificationId, userId }: CodeConfirmation) {
  const { ok, answer, asItCame } = await post('confirm-code', {
    email,
    code,
    verification_id: verificationId || undefined,
    user_id: userId || undefined,
  });
  if (!ok) {
    const { detail } = answer;
    // A detail that is no text would be shown as JSON; without a message the screen has words of its own.
    throw new Error(
      detail && !ifText(detail) ? ifText(readRecord(detail).message) : firstText(detail, asItCame),
    );
  }

  const { access_token, token_type } = readRecord(answer.auth ?? answer);
  return {
    account: readRecord(answer.account),
    tokens: { access_token: readText(access_token), token_type: firstText(token_type, 'bearer') },
  };
}
