/*
 * Works out whether a weekly report is due, which week it covers and what the member reads about
 * it. weeklyCheckinOf first settles the standing, from the plan's week transition or else from the
 * check-ins, then the covered week, whose end may fall back on the standing's next date, and last
 * the note, which needs both. Everything is derived from the given state and nothing is stored.
 * parseMeasurements decides here whether the typed draft is complete, and callers can use it to
 * get the numbers themselves.
 */
import { addDays, daysBetween, type LocalDay, readLocalDay } from '@/lib/localDay';
import { clamp, parseTypedNumber } from '@/lib/numbers';
import type { MeasurementDraft } from '../measurementDraft';
import type { ProgressState } from '../progressState';
import { BODY_FIELDS, type BodyField } from '../records/bodyFields';
import type { ProgressCheckin } from '../records/progressCheckin';

const DAYS_A_WEEK = 7;
/**
 * Plan days are counted from 0, so a week runs from 0 to 6.
 */
const LAST_DAY = DAYS_A_WEEK - 1;

/** The week that the next report covers. */
export interface CoveredWeek {
  /**
   * The service's own word if it sends one, else one of the kinds set in coveredWeek. noteOf
   * compares it with 'previous_week_debt', so that spelling has to stay the same in both.
   */
  kind: string;
  weekIndex: number;
  /**
   * Null for the fallback week, and where the service names no start.
   */
  weekStartYmd: LocalDay | null;
  weekEndYmd: LocalDay;
}

/** Whether a weekly report is due, which week it covers, and the words for both. */
export type WeeklyCheckin = ReturnType<typeof weeklyCheckinOf>;

/**
 * The spread of the standing comes first in the result, so its fields reach the caller next to the
 * target and the note. The status line shows readiness only while the report is open; otherwise it
 * repeats the note, which is empty once the week is done.
 */
export function weeklyCheckinOf(state: ProgressState) {
  const { latest, todayYmd } = state;
  const standing = weekStanding(state);
  const weeklyCheckinTarget = coveredWeek(state, standing.nextWeeklyCheckinYmd);
  const weeklyCheckinNote = noteOf(state, standing, weeklyCheckinTarget);
  const weeklyMeasurementsComplete = parseMeasurements(state.measurementDraft) !== null;
  const readiness = weeklyMeasurementsComplete ? 'Можно сохранять' : 'Заполни замеры';
  return {
    ...standing,
    weeklyCheckinTarget,
    weeklyCheckinNote,
    weeklyMeasurementsComplete,
    /** For the tab's page, where the report itself isn't in sight. */
    statusLine: standing.weeklyCheckinOpen ? readiness : weeklyCheckinNote,
    /** Photos of today, which the report takes as they are. A report without photos is no such run. */
    todayPhotoRun: latest?.run_id && latest.day.slice(0, 10) === todayYmd ? latest : null,
  };
}

/** The plan knows. Without one, a report is due a week after the last measured one. */
function weekStanding({ weekTransition: week, checkins, todayYmd }: ProgressState) {
  if (week) {
    const isDone = week.has_current_weekly_checkin || week.has_current_weekly_unlock;
    // The order decides when several flags are set: a missed week outranks a due one, and both
    // outrank a finished one. Only then does the day count, so index 2 gives "через 4д".
    const weeklyReportBadge = () => {
      if (week.missed_weekly_checkin) return 'долг';
      if (week.needs_weekly_checkin) return 'доступно';
      if (isDone) return 'готово';
      const today = planDay(week.plan_today_day_index);
      if (today === null) return 'по плану';
      return today === LAST_DAY ? 'сегодня' : `через ${LAST_DAY - today}д`;
    };
    // The next date prefers the end of the owed week, then that of the current week, and only
    // without both is it reckoned from the check-ins.
    return {
      weeklyCheckinOpen: week.needs_weekly_checkin || week.missed_weekly_checkin,
      weeklyCheckinDone: isDone,
      weeklyReportBadge: weeklyReportBadge(),
      nextWeeklyCheckinYmd:
        week.weekly_debt?.week_end_ymd ?? week.week_end_ymd ?? dueAfter(checkins, todayYmd),
    };
  }
  const measuredYmd = lastMeasuredCheckinYmd(checkins);
  // Null when nothing has been measured. A check-in dated after today gives a negative count,
  // which is neither due nor done, and the badge then shows more than 7 days.
  const daysSince = measuredYmd && daysBetween(measuredYmd, todayYmd);
  const isDue = daysSince !== null && daysSince >= DAYS_A_WEEK;
  return {
    weeklyCheckinOpen: isDue,
    weeklyCheckinDone: daysSince !== null && daysSince >= 0 && !isDue,
    weeklyReportBadge:
      daysSince === null ? 'по плану' : isDue ? 'доступно' : `через ${DAYS_A_WEEK - daysSince}д`,
    nextWeeklyCheckinYmd: dueAfter(checkins, todayYmd),
  };
}

/**
 * A fractional index is floored before it is held within 0 to 6, so 6.5 and 9 both become 6. Null
 * stays null, as an unknown day is worded differently from day 0.
 */
const planDay = (index: number | null) => (index === null ? null : clamp(Math.floor(index), 0, LAST_DAY));

/**
 * A report measured on 2025-03-31 makes the next one due on 2025-04-07. Without a measured
 * check-in it is today.
 */
function dueAfter(checkins: readonly ProgressCheckin[], todayYmd: LocalDay): LocalDay {
  const measuredYmd = lastMeasuredCheckinYmd(checkins);
  return measuredYmd ? addDays(measuredYmd, DAYS_A_WEEK) : todayYmd;
}

/**
 * One of the four values is enough, and the kind isn't looked at, so a daily check-in with a
 * weight counts as well. Chest or biceps alone doesn't count. Entries whose date can't be read are
 * dropped.
 */
function lastMeasuredCheckinYmd(checkins: readonly ProgressCheckin[]): LocalDay | null {
  const days = checkins
    .filter(({ weight_kg, waist_cm, neck_cm, hip_cm }) =>
      [weight_kg, waist_cm, neck_cm, hip_cm].some((value) => value !== null),
    )
    .map(({ date }) => readLocalDay(date))
    .filter((day) => day !== null);
  // Days written year first sort by date as plain text, so the last one is the newest whatever
  // order the check-ins came in.
  return days.sort().at(-1) ?? null;
}

/**
 * The target that the service names goes before the debt. When it names neither, the week is put
 * together from the system's week index and the next due date, with no known start.
 */
function coveredWeek(
  { weekTransition, systemWeekIndex }: ProgressState,
  nextWeeklyCheckinYmd: LocalDay,
): CoveredWeek {
  const target = weekTransition?.weekly_checkin_target ?? weekTransition?.weekly_debt;
  if (!target) {
    return {
      kind: 'fallback',
      weekIndex: systemWeekIndex,
      weekStartYmd: null,
      weekEndYmd: nextWeeklyCheckinYmd,
    };
  }
  // A blank kind is filled in by whether a debt exists, even if the week itself came from the
  // target. The index is floored and never below 0: 4.7 gives 4, and -1 gives 0.
  return {
    kind: target.kind || (weekTransition?.weekly_debt ? 'previous_week_debt' : 'current_week_due'),
    weekIndex: Math.max(0, Math.floor(target.week_index ?? systemWeekIndex)),
    weekStartYmd: target.week_start_ymd,
    weekEndYmd: target.week_end_ymd ?? nextWeeklyCheckinYmd,
  };
}

function noteOf(
  { weekTransition }: ProgressState,
  { weeklyCheckinOpen, weeklyCheckinDone, nextWeeklyCheckinYmd }: ReturnType<typeof weekStanding>,
  { kind, weekStartYmd, weekEndYmd }: CoveredWeek,
): string {
  // The debt wording needs an open report as well as the kind. With no known start, only the last
  // day of the week is named.
  if (weeklyCheckinOpen && kind === 'previous_week_debt') {
    const week = weekStartYmd ? `${weekStartYmd} — ${weekEndYmd}` : weekEndYmd;
    return `Закрываем пропущенную неделю: ${week}. Новые выводы применятся только к доступному плану, прошлые факты не переписываем.`;
  }
  if (weeklyCheckinOpen) {
    return 'Заполните замеры. Фото необязательны. После сохранения система обновит стратегию недели.';
  }
  if (weeklyCheckinDone) return '';
  // Without a plan the day is null, so the note names just the date.
  const today = planDay(weekTransition?.plan_today_day_index ?? null);
  return today === null
    ? `Фото и замеры откроются по плану: ${nextWeeklyCheckinYmd}.`
    : `Сейчас день ${today} из 6. Фото и замеры откроются в финальный день недели: ${nextWeeklyCheckinYmd}.`;
}

/** Null unless all six are numbers above 0. Which of those are possible is the service's to say. */
export function parseMeasurements(draft: MeasurementDraft): Record<BodyField, number> | null {
  // Each number stays paired with its field, so the record can be built from the same list once
  // all have passed. The cast relies on that check having ruled out null.
  const numbers = BODY_FIELDS.map((field) => [field, parseTypedNumber(draft[field])] as const);
  return numbers.every(([, number]) => number !== null && number > 0)
    ? (Object.fromEntries(numbers) as Record<BodyField, number>)
    : null;
}
