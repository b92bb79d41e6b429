/** How the editor reads figures from routes, payloads and fields, and writes them into its texts. */
import { sumMacros } from '../nutrition/macros';
import type { Macros } from '../nutrition/per100';
import { readLenientNumber, readText } from '../read';

export { firstPositiveNumber } from '../plan/planQuery';

/** A figure so large that sums of it could reach infinity is no figure. */
export function num(value: unknown, fallback = 0): number {
  const number = readLenientNumber(readText(value));
  return number !== null && Math.abs(number) <= Number.MAX_SAFE_INTEGER ? number : fallback;
}

/** At most one decimal, after a comma. Unlike `formatNumber`, halves round up also below zero. */
export function fmt(value: unknown): string {
  return String(Math.round(num(value) * 10) / 10).replace('.', ',');
}

/** A blank is 0, while a negative or unreadable value is no value at all. */
export function optionalPer100Value(value: unknown): number | undefined {
  const number = readText(value) ? num(value, -1) : 0;
  return number >= 0 ? number : undefined;
}

export const addMacroValues = (one: Macros, other: Macros) => sumMacros([one, other]);
