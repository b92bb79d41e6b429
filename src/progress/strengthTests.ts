import { type LocalDay, readLocalDay } from '@/lib/localDay';
import { planDayYmd, todayGetWeek } from '@/lib/plan/planDay';
import { readPath, readRecord, readText } from '@/lib/read';
import type { StrengthCheckin } from '@/lib/strength/checkinsClient';
import { readStrengthProgress, type StrengthProgress } from './records/strengthProgress';

const DEFAULT_TITLE = 'Силовая цель';

const isTest = (dayType: unknown) => /^(assessment|test)$/i.test(readText(dayType));

/** The e1RM of the set that counts most; null when no set names a load and repetitions. */
export function strengthBestSetE1rm({ sets }: Pick<StrengthCheckin, 'sets'>): number | null {
  const estimates = sets.flatMap(
    ({ actual_weight_kg: load, actual_extra_weight_kg: extra, actual_reps: reps }) =>
      load == null || !reps || reps < 0 ? [] : [Math.max(0, load + (extra ?? 0)) * (1 + reps / 30)],
  );
  return estimates.length > 0 ? Math.max(...estimates) : null;
}

/** Follows the exercise of the newest test. */
export function buildStrengthProgress(checkins: readonly StrengthCheckin[]): StrengthProgress | null {
  const tests = checkins
    .flatMap((checkin) => {
      const { done, day_type, exercise_id: exerciseId, day_ymd: date } = checkin;
      const counts = done !== false && isTest(day_type) && exerciseId && date;
      const value = counts ? strengthBestSetE1rm(checkin) : null;
      return value === null ? [] : [{ exerciseId, date, value, title: checkin.exercise_title }];
    })
    .sort((a, b) => a.date.localeCompare(b.date));
  const latest = tests.at(-1);
  if (!latest) return null;
  return readStrengthProgress({
    exerciseId: latest.exerciseId,
    exerciseTitle: latest.title ?? DEFAULT_TITLE,
    points: tests.filter(({ exerciseId }) => exerciseId === latest.exerciseId),
  });
}

/** Null when the plan, and the next week that it may carry, has no test on or after that day. */
export function nextPlannedStrengthTestYmd(plan: unknown, from: LocalDay | null): LocalDay | null {
  const days = [plan, readRecord(plan).strength_next_week_plan].flatMap(todayGetWeek);
  const tests = days.flatMap((day) => {
    const focus = readRecord(readPath(day, 'workout.strength_focus'));
    const ymd = focus.enabled === true && isTest(focus.day_type) ? readLocalDay(planDayYmd(day)) : null;
    return ymd && (!from || ymd >= from) ? [ymd] : [];
  });
  return tests.sort()[0] ?? null;
}
