import { errorFields, log } from './log';
import { readRecord, readText } from './read';
import { SIGN_IN_TEXT } from './session/signInText';

const NO_CONNECTION = /failed to fetch|fetch failed|network|load failed|timed? ?out/i;

export const messageOf = (error: unknown) => readText(readRecord(error).message);

/** The service and our own checks speak to the member in Russian; the network and bare codes don't. */
export const isWordedForMember = (error: unknown) => /^[А-ЯЁ]/.test(messageOf(error));

/** What the member is told. A message that is not in Russian is a machine's, and goes to the log instead. */
export function failureText(error: unknown, otherwise: string): string {
  const { status } = readRecord(error);
  const text = messageOf(error);
  if (isWordedForMember(error)) return text;

  log.warn('A request failed', errorFields(error));
  if (status === 401 || (status === 403 && /auth/i.test(text))) return SIGN_IN_TEXT;
  const isOffline = !isRefusal(error) && NO_CONNECTION.test(text);
  return isOffline ? 'Нет связи с сервером. Проверь подключение к интернету.' : otherwise;
}

/** The service was reached, and answered with a failure. */
export function isRefusal(error: unknown): boolean {
  return typeof readRecord(error).status === 'number';
}

/**
 * For screens that show a refusal as the client worded it, with its status and code. An ended sign-in gets ours, and
 * so does a gateway's refusal, whose words are a whole page.
 */
export function refusalText(error: unknown, otherwise: string): string {
  const { status, payload } = readRecord(error);
  const isWorded = isRefusal(error) && status !== 401 && !('_raw' in readRecord(payload));
  return (isWorded && messageOf(error)) || failureText(error, otherwise);
}
