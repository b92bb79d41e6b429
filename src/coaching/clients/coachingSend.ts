import { type JsonRecord, readRecord } from '@/lib/read';

/**
 * Sends to a path under "/coaching" and gives the parsed reply: POST with a body, else GET. With an expected user it
 * goes out with their token or not at all; without one, with the token of whoever is signed in.
 */
export type CoachingSend = (path: string, body?: object, expectedUser?: string) => Promise<unknown>;

/** Empty values are sent too: the service expects every key. */
export function withQuery(path: string, values: Record<string, string | number>): string {
  const pairs = Object.entries(values).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
  return `${path}?${pairs.join('&')}`;
}

/**
 * The reply, if it holds what its readers rely on. Otherwise it fails like a lost answer, without a status, so that a
 * change which waits on the phone goes on waiting.
 */
export function soundReply(
  reply: unknown,
  isSound: (reply: JsonRecord) => boolean,
  otherwise: string,
): JsonRecord {
  const record = readRecord(reply);
  if (!isSound(record)) throw new Error(otherwise);
  return record;
}

export const INVALID_REPLY = 'Некорректный ответ сервера.';
export const SAVE_NOT_CONFIRMED = 'Сохранение не подтверждено.';
