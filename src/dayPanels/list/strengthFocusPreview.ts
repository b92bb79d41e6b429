/*
 * Picks the strength focus to preview from the week's days and notes whether it is today's or a
 * coming one.
 */
import { type JsonRecord, readPath, readRecord, readRecords, readText } from '@/lib/read';

type StrengthFocusPreview = JsonRecord & { _preview_mode: 'today' | 'next' };

const isEnabled = (focus: JsonRecord) => focus.enabled === true;
const isWork = (focus: JsonRecord) =>
  isEnabled(focus) && !['', 'recovery', 'none'].includes(readText(focus.day_type).toLowerCase());

/** Today's strength work, else the next of the week, which may lie behind: the week comes round again. */
export function strengthFocusPreview(
  dayRows: readonly unknown[],
  todayIndex: number,
): StrengthFocusPreview | null {
  // A row without a day number takes its place in the list, counted from 0.
  const days = readRecords(dayRows).map((row, place) => ({
    index: Number(row.day_index ?? row.day ?? place),
    focus: readRecord(readPath(row, 'workout.strength_focus')),
  }));
  const today = (days.find(({ index }) => index === todayIndex) ?? days[todayIndex])?.focus ?? {};
  if (isWork(today)) return { ...today, _preview_mode: 'today' };

  const workDays = days.filter(({ focus }) => isWork(focus));
  // With today at 5 and work on days 1 and 3, no later day is found, so day 1 is taken.
  const next = workDays.find(({ index }) => index > todayIndex) ?? workDays[0];
  if (next) return { ...next.focus, _preview_mode: 'next' };
  // A week without work still shows today's focus if it is enabled, such as a recovery day.
  return isEnabled(today) ? { ...today, _preview_mode: 'today' } : null;
}
