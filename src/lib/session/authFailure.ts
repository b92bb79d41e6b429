import { firstText, isRecord, parseJson, readRecord } from '../read';

const ACCOUNT_GONE_FRAGMENTS = ['user_not_registered', 'User account does not exist in auth registry'];
const DEAD_TOKEN_CODES = [
  'invalid_user_token',
  'invalid_token',
  'invalid_token_signature',
  'invalid_token_payload',
  'invalid_token_type',
  'token_user_id_missing',
  'user_auth_required',
];

export function isAccountGoneCode(code: string): boolean {
  return ACCOUNT_GONE_FRAGMENTS.some((fragment) => code.includes(fragment));
}

/** Whether a 401 with this code ends the session. Any other 401 may pass. */
export function isTerminalAuthCode(code: string): boolean {
  return DEAD_TOKEN_CODES.includes(code) || code.includes('token_expired') || isAccountGoneCode(code);
}

/** Consumes the body. The payload is its JSON, else its raw text, else null. */
export async function readAuthFailure(response: Response): Promise<{ code: string; payload: unknown }> {
  const text = await response.text().catch(() => '');
  const json = parseJson(text);
  const payload = json === undefined ? text || null : json;
  return { code: authFailureCode(payload), payload };
}

export function authFailureCode(payload: unknown): string {
  const detail = readRecord(payload).detail ?? payload;
  if (isRecord(detail)) return firstText(detail.code, detail.message);
  return typeof detail === 'string' ? detail.trim() : '';
}
