import { readText } from '@/lib/read';

/** Empty unless the value is a day and nothing else. */
export function exactServerDayYmd(value: unknown): string {
  const text = readText(value);
  return /^\d{4}-\d{2}-\d{2}$/.test(text) ? text : '';
}

export function serverDayAdvanced(previous: unknown, next: unknown): boolean {
  const previousDay = exactServerDayYmd(previous);
  return previousDay !== '' && exactServerDayYmd(next) > previousDay;
}
