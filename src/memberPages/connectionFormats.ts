/** How the service's dates, statuses and quota figures read. None of these fails. */
import { readMoment } from '@/lib/moments';
import { formatGrouped } from '@/lib/numbers';
import { readLenientNumber, readRecord, readText } from '@/lib/read';
import { getMetricLabel } from '@/lib/supply/getMetricLabel';

/**
 * Keys must be lower case, since `formatStatus` lowers the status before looking it up.
 */
const STATUSES = new Map([
  ['active', 'Активна'],
  ['draft', 'Черновик'],
  ['awaiting_payment', 'Ожидает оплату'],
  ['pending_payment', 'Ожидает оплату'],
  ['completed', 'Завершена'],
  ['expired', 'Истекла'],
  ['cancelled', 'Отменена'],
  ['paid', 'Оплачено'],
  ['accepted', 'Принято'],
]);

/**
 * Text that isn't a readable moment is shown as it came, and a dash stands for no text.
 */
export function formatDate(value: unknown): string {
  const text = readText(value);
  return readMoment(text)?.day ?? (text || '—');
}

/**
 * An unknown status keeps the service's own spelling and case.
 */
export function formatStatus(value: unknown): string {
  const status = readText(value);
  return STATUSES.get(status.toLowerCase()) ?? (status || '—');
}

/**
 * A value without text counts as 0, and text that isn't a number is shown unchanged. The size
 * decides the unit, also below zero: 999 stays in grams, -1500 turns into kilograms as -1.5. The
 * non-breaking space keeps figure and unit on one line.
 */
function formatMetricValue(key: string, value: unknown): string {
  const amount = readText(value) ? readLenientNumber(value) : 0;
  if (amount === null) return readText(value);
  if (key === 'kcal_eq') return `${formatGrouped(amount)}\u00a0ккал`;
  return Math.abs(amount) < 1000
    ? `${formatGrouped(amount)}\u00a0г`
    : `${formatGrouped(amount / 1000, 3)}\u00a0кг`;
}

/** "Белок-экв: 1,5 кг • Энергия: 12 000 ккал", in the service's order. */
export const formatMetrics = (metrics: unknown) =>
  Object.entries(readRecord(metrics))
    .map(([key, value]) => `${getMetricLabel(key)}: ${formatMetricValue(key, value)}`)
    .join(' • ') || '—';
