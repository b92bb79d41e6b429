import { failureText, isRefusal } from '@/lib/failureText';
import { firstText, readRecord } from '@/lib/read';

/** The failure's own message, codes included, unless it is a lost connection or a gateway's page. */
export function failureMessage(error: unknown, otherwise = 'Неизвестная ошибка'): string {
  const { message: given, payload } = readRecord(error);
  const message = firstText('_raw' in readRecord(payload) ? '' : given, otherwise);
  return isRefusal(error) ? message : failureText(error, message);
}

export const failureLine = (error: unknown) => `Ошибка: ${failureMessage(error, 'unknown_error')}`;
