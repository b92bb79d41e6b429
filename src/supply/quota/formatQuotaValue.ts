import { formatGrouped, roundTo } from '@/lib/numbers';

/** "1 500 ккал", "150 г", "2,3 кг". A unit that we don't know is shown as the service writes it. */
export function formatQuotaValue(value: number, unit: string): string {
  if (unit === 'kcal') return `${formatGrouped(value)}\u00a0ккал`;
  if (unit === 'g') return `${formatGrouped(value)}\u00a0г`;
  if (unit && unit !== 'kg') return `${formatGrouped(value, 3)}\u00a0${unit}`;
  return `${roundTo(value, 1).toFixed(1).replace('.', ',')}\u00a0кг`;
}
