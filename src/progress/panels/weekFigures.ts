import { formatGrouped } from '@/lib/numbers';
import type { Macros } from '@/lib/nutrition/per100';
import { fmtNum } from '../figureTexts';

/** In groups, since a week has tens of thousands of steps. */
export const formatWhole = (count: number | null) => (count === null ? '—' : formatGrouped(count));

export const formatPercent = (percent: number | null) => (percent === null ? '—' : `${fmtNum(percent, 0)}%`);

export function formatMacroValue(key: keyof Macros, amount: number | null): string {
  return amount === null ? '—' : `${fmtNum(amount, 0)} ${key === 'kcal' ? 'ккал' : 'г'}`;
}

/** How near a week came to its target. */
export function weekMetricStatus(percent: number | null): string {
  if (percent === null) return 'нет цели';
  if (percent >= 95) return 'в норме';
  return percent >= 80 ? 'почти' : 'отстаёт';
}
