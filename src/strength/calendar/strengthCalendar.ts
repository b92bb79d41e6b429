import { readLocalDay, weekdayIndex } from '@/lib/localDay';
import { planDayYmd, todayGetWeek } from '@/lib/plan/planDay';
import { firstText, type JsonRecord, readLenientNumber, readRecord, readText } from '@/lib/read';
import type { StrengthCheckin } from '@/lib/strength/checkinsClient';
import { formatYmdShort, savedFocus } from '../journal/journalFormats';
import { readStrengthFocus, type StrengthFocus } from './strengthFocus';

const WEEKDAYS = ['ПН', 'ВТ', 'СР', 'ЧТ', 'ПТ', 'СБ', 'ВС'];

export interface StrengthCalendarDay {
  key: string;
  /** Empty for a day without a date. */
  ymd: string;
  weekIndex: number;
  dayIndex: number;
  weekday: string;
  shortDate: string;
  workout: JsonRecord;
  workoutTitle: string;
  /** With a saved result: the task as it was on that date. */
  strength: StrengthFocus | null;
  checkin: StrengthCheckin | undefined;
  isWork: boolean;
  isNextWeek: boolean;
}

export const weekIndexOf = (plan: JsonRecord | null) =>
  readLenientNumber(plan?.week_index ?? plan?.training_week_index);

function getWeekdayShort(ymd: string) {
  const date = readLocalDay(ymd);
  return date && WEEKDAYS[weekdayIndex(date)];
}

/** The days of the current week, then those of the next. */
export function buildStrengthCalendar(
  plan: JsonRecord | null,
  nextPlan: JsonRecord | null,
  entries: StrengthCheckin[],
): StrengthCalendarDay[] {
  const week = weekIndexOf(plan) ?? 0;
  const nextWeek = weekIndexOf(nextPlan) ?? week + 1;
  // When the week turns, the one held as the next has become the current one.
  const nextDays = plan && nextWeek > week ? todayGetWeek(nextPlan) : [];
  const days = todayGetWeek(plan);

  return [...days, ...nextDays].map((day, at) => {
    const isNextWeek = at >= days.length;
    const ymd = planDayYmd(day);
    const workout = readRecord(day.workout);
    const checkin = ymd ? entries.find((entry) => entry.day_ymd === ymd) : undefined;
    const strength = savedFocus(readStrengthFocus(workout.strength_focus), checkin);
    const weekIndex = readLenientNumber(day.week_index) ?? (isNextWeek ? nextWeek : week);
    const dayIndex = readLenientNumber(day.day_index ?? day.day) ?? at;
    const ownWeekday = typeof day.day === 'string' ? readText(day.day) : '';
    return {
      key: `${weekIndex}:${dayIndex}:${ymd || 'no-date'}`,
      ymd,
      weekIndex,
      dayIndex,
      weekday: firstText(ownWeekday, getWeekdayShort(ymd), WEEKDAYS[at]),
      shortDate: formatYmdShort(ymd),
      workout,
      workoutTitle: firstText(workout.title, day.workout_title),
      strength,
      checkin,
      isWork: !!strength?.enabled && strength.day_type !== 'recovery',
      isNextWeek,
    };
  });
}

/** Today, else the nearest day to come, else the first work day, else the first. */
export function resolveDefaultStrengthDay(days: StrengthCalendarDay[], today: string) {
  const [nearest] = days.filter((day) => day.ymd >= today).sort((a, b) => a.ymd.localeCompare(b.ymd));
  return nearest ?? days.find((day) => day.isWork) ?? days[0];
}
