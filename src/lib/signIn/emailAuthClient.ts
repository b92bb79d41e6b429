import { ApiError } from '../api/apiError';
import { type Answer, withoutPage } from '../api/readAnswer';
import { requestAnswer } from '../api/requestJson';
import { SECOND_MS } from '../clock';
import { journeyFetch } from '../journey/journeyFetch';
import { log } from '../log';
import { firstString, firstText, readRecord, readText, type JsonRecord } from '../read';

/** The form is locked while it waits, so a stalled connection must not keep it waiting for ever. */
const TIMEOUT_MS = 30 * SECOND_MS;
const NO_ANSWER = 'Нет связи с сервером. Проверь интернет и попробуй ещё раз.';

/** To sign in, or to move the signed-in account to another address. */
export type CodePurpose = 'login' | 'change_email';

interface CodeRequest {
  /** Empty when the service names none. A refusal may name an earlier code that is still good. */
  verificationId: string;
  /** Present when no code was sent; its message is the service's reason. */
  refusal?: Error;
}

export interface CodeConfirmation {
  email: string;
  code: string;
  verificationId: string;
  purpose?: CodePurpose;
  /** Whose data the phone holds. It selects no account, but a newcomer keeps it. */
  userId: string;
}

async function post(action: 'request-code' | 'confirm-code', purpose: CodePurpose, fields: JsonRecord) {
  try {
    return await requestAnswer(`/auth/email/${action}`, {
      ...(purpose === 'login' && { headers: {}, through: journeyFetch }),
      body: { ...fields, purpose },
      timeoutMs: TIMEOUT_MS,
    });
  } catch (cause) {
    // The phone describes a lost connection in English.
    throw new Error(NO_ANSWER, { cause });
  }
}

function refusalOf(answer: Answer, ...reasons: unknown[]): Error {
  return new ApiError(answer, firstString(...reasons, withoutPage(answer.text), `HTTP ${answer.status}`));
}

/** Throws only when no answer comes. */
export async function requestCode(email: string, purpose: CodePurpose = 'login'): Promise<CodeRequest> {
  const answer = await post('request-code', purpose, { email });
  const { ok, payload } = answer;
  if (ok && payload.ok !== false) return { verificationId: readText(payload.verification_id) };

  const detail = readRecord(payload.detail);
  return {
    verificationId: firstText(detail.verification_id, payload.verification_id),
    refusal: refusalOf(answer, payload.detail, detail.error, payload.error),
  };
}

/** Throws a refusal. Account and tokens are as the service gave them, unchecked. */
export async function confirmCode({
  email,
  code,
  verificationId,
  purpose = 'login',
  userId,
}: CodeConfirmation) {
  const answer = await post('confirm-code', purpose, {
    email,
    code,
    verification_id: verificationId || undefined,
    user_id: userId || undefined,
  });
  const { ok, payload } = answer;
  if (!ok) {
    const { message, code: reason } = readRecord(payload.detail);
    throw refusalOf(answer, payload.detail, message, reason);
  }

  const { access_token, token_type } = readRecord(payload.auth ?? payload);
  if (!access_token) {
    const namesIn = (record: unknown) => Object.keys(readRecord(record)).join();
    log.warn('A confirmed code came without a token', {
      fields: namesIn(payload),
      auth: namesIn(payload.auth),
    });
  }
  return {
    isNewAccount: payload.account_created === true,
    account: readRecord(payload.account),
    tokens: { access_token: readText(access_token), token_type: firstText(token_type, 'bearer') },
  };
}
