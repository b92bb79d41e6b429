import { clamp } from '@/lib/numbers';

/** For a directory's page sizes and offsets. Absent, 0 and what is no number give the usual figure. */
export const wholeWithin = (
  value: number | undefined,
  [lowest, highest]: [number, number],
  usual: number,
  toWhole = Math.trunc,
) => clamp(toWhole(value || usual), lowest, highest);
