import { hasDecided } from './api/hasDecided';
import { errorFields, log } from './log';
import { readRecord, readText } from './read';
import { SIGN_IN_TEXT } from './session/signInText';

/** Without a connection the outbox holds 50 changes. */
export const OUTBOX_FULL_TEXT =
  'Уже 50 изменений ждут связи. Подключись к интернету: когда они отправятся, можно будет продолжить.';

const NO_CONNECTION = /failed to fetch|fetch failed|network|load failed|timed? ?out/i;

export const messageOf = (error: unknown) => readText(readRecord(error).message);

/** The service and our own checks speak to the member in Russian; the network and bare codes don't. */
export const isWordedForMember = (error: unknown) => /^[А-ЯЁ]/.test(messageOf(error));

/** What the member is told. A message that is not in Russian is a machine's, and goes to the log instead. */
export function failureText(error: unknown, otherwise: string): string {
  const { status, code } = readRecord(error);
  const text = messageOf(error);
  if (isWordedForMember(error)) return text;
  if (code === 'mutation_outbox_capacity_exceeded') return OUTBOX_FULL_TEXT;

  log.warn('A request failed', errorFields(error));
  const isSignInRefused = status === 401 || (status === 403 && /auth/i.test(text));
  if (isSignInRefused && hasDecided(error)) return SIGN_IN_TEXT;
  const isOffline = typeof status !== 'number' && NO_CONNECTION.test(text);
  return isOffline ? 'Нет связи с сервером. Проверь подключение к интернету.' : otherwise;
}

/**
 * For screens that show a refusal as the client worded it, with its status and code. An ended sign-in gets ours, and
 * so does what wasn't the service's refusal: a gateway's words are a whole page.
 */
export function refusalText(error: unknown, otherwise: string): string {
  const isWorded = hasDecided(error) && readRecord(error).status !== 401;
  return (isWorded && messageOf(error)) || failureText(error, otherwise);
}
