import { failureText, isRefusal } from '@/lib/failureText';
import { firstText, readRecord } from '@/lib/read';

/** The failure's own message, codes included; only a lost connection is put into the member's words. */
export function failureMessage(error: unknown, otherwise = 'Неизвестная ошибка'): string {
  const message = firstText(readRecord(error).message, otherwise);
  return isRefusal(error) ? message : failureText(error, message);
}

export const failureLine = (error: unknown) => `Ошибка: ${failureMessage(error, 'unknown_error')}`;
