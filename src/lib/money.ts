import { formatGrouped } from './numbers';

/** "1 250,50 ₽". Money is counted in whole kopecks, so that sums stay exact. */
export function formatKopecks(kopecks: number): string {
  const amount = Math.abs(Math.round(kopecks));
  const sign = kopecks < 0 && amount > 0 ? '−' : '';
  return `${sign}${formatGrouped(Math.floor(amount / 100))},${String(amount % 100).padStart(2, '0')}\u00a0₽`;
}
