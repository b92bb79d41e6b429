import { MINUTE_MS, SECOND_MS } from '@/lib/clock';

const MINUTE = MINUTE_MS / SECOND_MS;
const LONGEST_REST = 60 * MINUTE;

/**
 * A typed rest in seconds: "3" is three minutes, "2:30" two and a half. Null for an empty text, which is not the
 * same as a rest of 0. Throws with words for the member.
 */
export function parseRest(text: string): number | null {
  const typed = text.trim();
  if (!typed) return null;
  const [, minutes, seconds = 0] = /^(\d{1,3})(?:[.:,]([0-5]\d))?$/.exec(typed) ?? [];
  if (!minutes) throw new Error('Отдых: 3 — три минуты; 2:30 — две минуты 30 секунд.');
  const rest = Number(minutes) * MINUTE + Number(seconds);
  if (rest > LONGEST_REST) throw new Error('Отдых — не больше 60:00.');
  return rest;
}

/** "2:30", as `parseRest` reads it. */
export function formatRest(seconds: number | null | undefined): string {
  if (seconds === null || seconds === undefined) return '';
  return `${Math.floor(seconds / MINUTE)}:${String(seconds % MINUTE).padStart(2, '0')}`;
}
