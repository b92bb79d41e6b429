import { roundTo } from '@/lib/numbers';
import type { FoodUnit } from './kitchenLists';

/** The library's lists write a decimal point, and whole numbers from 100 up. */
export function fmt(value: number | null): string {
  const number = value ?? 0;
  return String(roundTo(number, Math.abs(number) >= 100 ? 0 : 1));
}

export const unitLabel = (unit: FoodUnit) => ({ g: 'г', ml: 'мл', pcs: 'шт' })[unit];
