import { formatKopecks } from '@/lib/money';

const MOST_KOPECKS = 1e11;

export const rub = formatKopecks;

/** Kopecks, counted digit by digit: 1.15 × 100 is not 115. Null for anything but a sum up to a billion roubles. */
export function parseRub(text: string): number | null {
  const [, whole, fraction = ''] = /^(\d+)(?:[.,](\d{1,2}))?$/.exec(text.trim()) ?? [];
  if (whole === undefined) return null;
  const kopecks = Number(whole + fraction.padEnd(2, '0'));
  return kopecks > 0 && kopecks <= MOST_KOPECKS ? kopecks : null;
}
