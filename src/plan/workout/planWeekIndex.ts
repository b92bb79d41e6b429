import { firstPresent, readLenientNumber } from '@/lib/read';

const wholeFromZero = (value: unknown) => Math.max(0, Math.floor(readLenientNumber(value) ?? 0));

export function _logicWeekIndex(plan: unknown): number {
  return wholeFromZero(firstPresent(plan, ['week_index', 'weekIndex']));
}

/** The number after "Д". A plan's first day is 0, and the count runs on into the next week's days. */
export function displayDayNumber(planOrWeekIndex: unknown, dayIndex: unknown): number {
  const weekIndex =
    typeof planOrWeekIndex === 'number' ? wholeFromZero(planOrWeekIndex) : _logicWeekIndex(planOrWeekIndex);
  return weekIndex * 7 + wholeFromZero(dayIndex);
}
