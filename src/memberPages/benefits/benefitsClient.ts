/*
 * Asks the referral service for the summary and for an invitation code. Both calls share a limit
 * of 15 seconds, word a refusal by its status and check the answer before returning it.
 * `benefitsFailure` turns what they throw into text for the page.
 */
import { isTimeoutError } from '@/lib/api/deadline';
import { requestJson } from '@/lib/api/requestJson';
import { SECOND_MS } from '@/lib/clock';
import { failureText } from '@/lib/failureText';
import { readText } from '@/lib/read';
import type { Asker } from '@/lib/resource';
import { readSummary, type ReferralSummary } from './referralSummary';

const SERVICE = '/referrals/account-v1';
const TIME_LIMIT_MS = 15 * SECOND_MS;

/**
 * Takes the two texts first and the response later: status 401 gives the first, any other status
 * the second.
 */
const refusal =
  (signIn: string, otherwise: string) =>
  ({ status }: { status: number }) =>
    status === 401 ? signIn : otherwise;

export async function readBenefits({ signal }: Asker): Promise<ReferralSummary> {
  return readSummary(
    await requestJson(`${SERVICE}/summary`, {
      signal,
      timeoutMs: TIME_LIMIT_MS,
      refusal: refusal(
        'Войдите в аккаунт, чтобы увидеть бонусы и льготы.',
        'Бонусы и льготы пока недоступны. Повторите запрос.',
      ),
    }),
  );
}

/** Gives the member's code. After a lost answer, ask again under the same id. */
export async function issueInvitation(request_id: string, { userId }: Asker): Promise<string> {
  const { state, share_code } = await requestJson(`${SERVICE}/invitation`, {
    userId,
    body: { request_id },
    timeoutMs: TIME_LIMIT_MS,
    refusal: refusal('Войдите в аккаунт заново.', 'Не удалось получить код. Повторите запрос.'),
  });
  // The type is checked on the raw value because that value is returned unchanged; `readText` then
  // rejects a string that holds no text.
  if (state !== 'invitation' || typeof share_code !== 'string' || !readText(share_code)) {
    throw new Error('Получен неполный ответ. Повторите запрос.');
  }
  return share_code;
}

export const benefitsFailure = (error: unknown, otherwise: string) =>
  isTimeoutError(error) ? 'Сервер не ответил. Повторите запрос.' : failureText(error, otherwise);
