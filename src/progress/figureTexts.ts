/** Figures and days as the progress tab writes them: with a decimal point and a dash for what is unknown. */
import { roundTo } from '@/lib/numbers';

type Figure = number | null | undefined;

const UNKNOWN = '—';
const NO_CHANGE_BELOW = 0.05;

export function fmtNum(value: Figure, decimals = 1): string {
  return value == null ? UNKNOWN : roundTo(value, decimals).toFixed(decimals);
}

export const fmtDateStr = (text: string | null | undefined) => text || UNKNOWN;

/** "+2.0 кг"; the unit brings its own space. */
export function deltaText(delta: Figure, unit: string): string {
  if (delta == null) return 'нет тренда';
  if (Math.abs(delta) < NO_CHANGE_BELOW) return `0${unit}`;
  return `${delta > 0 ? '+' : ''}${fmtNum(delta)}${unit}`;
}

/** "07.03". What is no date stays as it is. */
export function shortYmd(text: string | null | undefined): string {
  const ymd = (text ?? '').slice(0, 10);
  const [, month, day] = /^\d{4}-(\d{2})-(\d{2})$/.exec(ymd) ?? [];
  return month ? `${day}.${month}` : ymd;
}
