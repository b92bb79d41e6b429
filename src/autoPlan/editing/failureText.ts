import { readRecord, readText } from '@/lib/read';

/** What the service or the app has to say. A lost connection has only the platform's English, which helps nobody. */
export function failureText(error: unknown, fallback = 'Попробуй ещё раз.'): string {
  const { message, status } = readRecord(error);
  const text = readText(message);
  return text && (status || /[а-я]/i.test(text)) ? text : fallback;
}
