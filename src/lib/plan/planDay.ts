/** Readers for the days of a plan, in every shape that stored plans and answers have. */
import { type LocalDay, readLocalDay } from '../localDay';
import { firstText, isRecord, type JsonRecord, readLenientNumber, readList, readRecord } from '../read';

/** One row of a plan's week, as received. */
export type PlanDay = JsonRecord;

const NO_DAYS: PlanDay[] = [];

/**
 * The first of the values that is a list, with every entry in its place: one that is no record reads as empty.
 * A sound list is given as it is, not copied, so what is worked out from it can be remembered by its identity.
 */
export function firstDayList(...candidates: unknown[]): PlanDay[] {
  const days = candidates.find((value): value is unknown[] => Array.isArray(value)) ?? NO_DAYS;
  return days.every(isRecord) ? days : days.map(readRecord);
}

/** The days of a plan, for every screen. */
export function todayGetWeek(plan: unknown): PlanDay[] {
  const { week_plan, week } = readRecord(plan);
  return firstDayList(week_plan, readRecord(week_plan).days, week);
}

/** The days of a family's week: the viewer's own where the service has sent them, else everybody's. */
export function familyWeekDays(familyWeek: unknown): PlanDay[] {
  return firstDayList(readRecord(familyWeek).viewer_week_plan, todayGetWeek(familyWeek));
}

/** The first ten characters of the first value that is not empty. Nothing checks that they are a date. */
export function firstYmd(...values: unknown[]): string {
  return firstText(...values).slice(0, 10);
}

/** The first of the values that begins with a day of the calendar, else empty. */
export function firstCalendarDay(...values: unknown[]): LocalDay | '' {
  return values.map(readLocalDay).find((day) => day !== null) ?? '';
}

/** Empty for a day without a date. */
export function planDayYmd(day: unknown): LocalDay | '' {
  const { ymd, day_ymd, date } = readRecord(day);
  return firstCalendarDay(ymd, day_ymd, date);
}

/** Null when the day names none; `day` may as well hold a date or a weekday's name. */
export function planDayIndex(day: unknown): number | null {
  const fields = readRecord(day);
  return readLenientNumber(fields.day_index ?? fields.day);
}

export const planDayMeals = (day: unknown) => readList(readRecord(day).meals);

/** By date, else by index, else by position. */
export function todayFindDay(days: PlanDay[], ymd: string, dayIndex: number): PlanDay | undefined {
  // Without a date, the first undated day would answer for the whole week.
  const dated = (field: string) => days.find((day) => ymd !== '' && firstYmd(day[field]) === ymd);
  return (
    dated('ymd') ??
    dated('day') ??
    days.find((day) => readLenientNumber(day.day_index) === dayIndex) ??
    days[dayIndex]
  );
}
