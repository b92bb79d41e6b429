import { formatKopecks } from '@/lib/money';
import { formatGrouped, roundTo } from '@/lib/numbers';
import { readLenientNumber } from '@/lib/read';

/** "2490 ₽". */
export const rubText = (value: unknown) => `${Math.round(readLenientNumber(value) ?? 0)}\u00a0₽`;

/** The sum that will be charged, so its kopecks are never rounded away. */
export const payableText = (rub: number) => (Number.isInteger(rub) ? rubText(rub) : formatKopecks(rub * 100));

/** "12 000 ккал", "999 г", "1,5 кг". */
export function formatMetricValue(metric: string, value: unknown): string {
  const amount = readLenientNumber(value) ?? 0;
  if (metric === 'kcal_eq') return `${formatGrouped(amount, 3)}\u00a0ккал`;
  if (Math.abs(amount) < 1000) return `${formatGrouped(amount, 3)}\u00a0г`;
  const kilograms = roundTo(amount / 1000, 1);
  return `${formatGrouped(kilograms, 1)}${Number.isInteger(kilograms) ? ',0' : ''}\u00a0кг`;
}
