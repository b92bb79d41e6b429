import { z } from 'zod';
import { isLocalDay, type LocalDay } from '@/lib/localDay';

export const text = z.string().min(1);
export const ymd = z.custom<LocalDay>(isLocalDay, 'Expected a calendar day such as 2025-01-06');
export const iso = z.iso.datetime({ offset: true });
export const revision = z.int().min(0);
export const requestId = z.string().min(8).max(128);

/** A whole number in a query. */
export function wholeText(min: number, max: number) {
  return z.string().regex(/^\d+$/).transform(Number).pipe(z.int().min(min).max(max));
}

/** A query parameter that may stand several times. */
export function repeated<Item extends z.ZodType>(item: Item) {
  return z.preprocess((value) => (typeof value === 'string' ? [value] : value), z.array(item));
}
