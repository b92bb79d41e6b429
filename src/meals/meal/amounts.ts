/*
 * Lenient number helpers for loosely typed records: a value that cannot be read as a number counts
 * as 0, and gram amounts never fall below 0.
 */
import { clamp, formatNumber } from '@/lib/numbers';
import { firstPresent, readLenientNumber } from '@/lib/read';

export const n = (value: unknown) => readLenientNumber(value) ?? 0;

/**
 * Skips zero and negative readings: (0, -2, 5) gives 5.
 */
export const firstPositiveNumber = (...values: unknown[]) => values.map(n).find((value) => value > 0) ?? 0;

export const gramsOf = (record: unknown, ...moreNames: string[]) =>
  Math.max(0, n(firstPresent(record, ['grams', 'amount_g', ...moreNames])));

export const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

export const fmt = (value: number) => formatNumber(value, 1);

/** A whole percentage from 0 to 100. */
export const pct = (value: number, reference: number) =>
  reference > 0 ? clamp(Math.round((value / reference) * 100), 0, 100) : 0;
