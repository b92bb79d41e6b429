/*
 * Turns a rest written as free text into seconds for a timer and into a phrase for display. The
 * text is looked up in the item under several keys, then parsed; null means that it names no
 * usable rest.
 */
import { clamp } from '@/lib/numbers';
import { field } from './fields';

export const DEFAULT_REST_SECONDS = 60;

const clampRestSeconds = (seconds: number) =>
  Number.isFinite(seconds) ? clamp(Math.round(seconds), 15, 900) : DEFAULT_REST_SECONDS;

/** "90", "60-90 сек", "1,5 мин", "1:30". A range counts as its middle. */
function parseRestSeconds(rest: string): number | null {
  // An empty text converts to 0 and ends here too, while "60-90" converts to NaN, which fails the
  // comparison and goes on.
  if (Number(rest) <= 0) return null;
  const text = rest.toLowerCase().replace(',', '.');
  // Tried before the plain numbers, which would average "1:30" to 16 seconds instead of giving 90.
  const asClock = /(\d+)\s*:\s*(\d{1,2})/.exec(text);
  if (asClock) return clampRestSeconds(Number(asClock[1]) * 60 + Number(asClock[2]));

  const [from, to] = (text.match(/\d+(\.\d+)?/g) ?? []).map(Number).filter((number) => number > 0);
  if (from === undefined) return null;
  return clampRestSeconds(((from + (to ?? from)) / 2) * (/мин|min/.test(text) ? 60 : 1));
}

export const itemRestText = (item: unknown) => field(item, 'rest', 'rest_sec', 'rest_seconds');

export const itemRestSeconds = (item: unknown) => parseRestSeconds(itemRestText(item));

export function formatRest(rest: string): string {
  const text = rest.toLowerCase();
  if (!text || text.includes('отдых')) return text;
  return /сек|мин/.test(text) ? `${text} отдых` : `${text} сек отдых`;
}

export function formatTimerClock(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
