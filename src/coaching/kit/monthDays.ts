import { addDays, daysBetween, type LocalDay, localDayAt, localToday, weekdayIndex } from '@/lib/localDay';

export const localDay = localToday;

/** The day that the device's calendar shows at that moment. */
export const isoDay = (date: Date): LocalDay => localDayAt(date.getTime());

const firstOf = (year: number, month: number) => isoDay(new Date(year, month, 1, 12));

/** The first day of the month so many months after the one that holds the day. */
export const monthStart = (day: string, monthsLater = 0): LocalDay =>
  firstOf(Number(day.slice(0, 4)), Number(day.slice(5, 7)) - 1 + monthsLater);

/** The cells of a month's weeks from Monday to Sunday, null outside the month, which counts from 0. */
export function monthDays(year: number, month: number): (LocalDay | null)[] {
  const first = firstOf(year, month);
  const length = daysBetween(first, firstOf(year, month + 1));
  const before = weekdayIndex(first);
  return Array.from({ length: Math.ceil((before + length) / 7) * 7 }, (_, cell) =>
    cell < before || cell >= before + length ? null : addDays(first, cell - before),
  );
}
