/*
 * Finds the rest between sets wherever the plan states it and returns it as bounded seconds with a
 * label. The label keeps the plan's own wording where there is one, so «2–3 мин» stays as it is
 * beside 150 seconds.
 */
import { clamp } from '@/lib/numbers';
import { readRecords, readText } from '@/lib/read';
import type { StrengthCalendarDay } from '../calendar/strengthCalendar';

export const DEFAULT_REST_SECONDS = 180;
const SHORTEST_SECONDS = 15;
const LONGEST_SECONDS = 900;
/**
 * The lookahead keeps «с» from matching the start of a word, as in «отдых 2 серии».
 */
const REST_IN_HINT = /отдых\s*:?\s*(\d+(?:[.,]\d+)?)\s*(?:сек|с(?![a-zа-яё\d]))/i;

export interface StrengthRestMeta {
  seconds: number;
  label: string;
}

type Day = Pick<StrengthCalendarDay, 'workout' | 'strength'>;

/**
 * 89.6 gives 1:30, and a negative value 0:00.
 */
export function formatTimerClock(seconds: number): string {
  const whole = Math.max(0, Math.round(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

export function getStrengthRestMeta(day: Day): StrengthRestMeta {
  const source = getStrengthRestSource(day);
  const seconds = parseRestSeconds(source) ?? DEFAULT_REST_SECONDS;
  return { seconds, label: readText(source) || formatTimerClock(seconds) };
}

function getStrengthRestSource({ workout, strength: focus }: Day): unknown {
  const item = readRecords(workout.items).find(
    ({ strength_focus, source, role, exercise_id }) =>
      strength_focus === true ||
      [source, role].includes('strength_focus') ||
      (!!focus?.exercise_id && exercise_id === focus.exercise_id),
  );
  // No match gives NaN, which becomes undefined so that the chain below moves on.
  const hinted = Number(focus?.hint_text.match(REST_IN_HINT)?.[1]?.replace(',', '.')) || undefined;
  return focus?.rest_seconds ?? item?.rest_seconds ?? hinted ?? focus?.rest ?? item?.rest;
}

/** Reads 90, "90 сек", "1:30" and "2–3 мин"; of a range the middle counts. */
function parseRestSeconds(value: unknown): number | null {
  const bounded = (seconds: number) => clamp(Math.round(seconds), SHORTEST_SECONDS, LONGEST_SECONDS);
  if (typeof value === 'number') return value > 0 ? bounded(value) : null;
  const text = readText(value).toLowerCase().replace(',', '.');
  const onClock = /(\d+)\s*:\s*(\d{1,2})/.exec(text);
  // Has to come before the scan for numbers, which would take 1:30 for a range from 1 to 30.
  if (onClock) return bounded(Number(onClock[1]) * 60 + Number(onClock[2]));

  const [from, to] = (text.match(/\d+(\.\d+)?/g) ?? []).map(Number).filter((number) => number > 0);
  if (from === undefined) return null;
  // For «2–3 мин» this is (2 + 3) / 2 × 60 = 150.
  return bounded(((from + (to ?? from)) / 2) * (/мин|min/.test(text) ? 60 : 1));
}
