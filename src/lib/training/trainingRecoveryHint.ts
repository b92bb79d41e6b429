/*
 * Turns a choice of training days into advice text and, where too many follow each other, the one
 * day worth keeping free. The choice is first reduced to valid offsets, on which the run lengths
 * are then measured.
 */
import { readList } from '../read';

const WEEK = [0, 1, 2, 3, 4, 5, 6];
const MAX_DAYS_IN_A_ROW = 3;

/**
 * Filtering the week rather than the input gives sorted days without duplicates: 7, -1, 2.5, 'x',
 * 3, 3 becomes just 3.
 */
function normalizePlanDays(days: unknown): number[] {
  const given = readList(days).map(Number);
  return WEEK.filter((day) => given.includes(day));
}

/** The week is a ring: day 6 is followed by day 0. */
function longestCircularRun(days: number[]): number {
  // The steps from a day to the first one not chosen: from 4 in 4, 5, 6, 0, 1, 2 that is 6. With
  // all seven chosen there is none and findIndex gives -1, so the next line handles a full week
  // itself.
  const runFrom = (first: number) => WEEK.findIndex((step) => !days.includes((first + step) % WEEK.length));
  return days.length === WEEK.length ? WEEK.length : Math.max(0, ...days.map(runFrom));
}

/** The earliest of the days that cut the longest run best. */
function recommendedRecoveryDay(days: number[]): number | null {
  if (longestCircularRun(days) <= MAX_DAYS_IN_A_ROW) return null;
  const runs = days.map((free) => longestCircularRun(days.filter((day) => day !== free)));
  // indexOf takes the first of equal results. In 0, 1, 2, 4, 5, 6, freeing either 0 or 6 leaves a
  // longest run of 3, so 0 is chosen.
  return days[runs.indexOf(Math.min(...runs))] ?? null;
}

/** The advice under a choice of training days, which are offsets 0 to 6 of one week. */
export function buildTrainingRecoveryHint(chosen: unknown, dayLabel?: (day: number) => string) {
  const days = normalizePlanDays(chosen);
  const freeDay = days.length < WEEK.length ? recommendedRecoveryDay(days) : null;
  const freeDayName = freeDay === null ? '' : dayLabel?.(freeDay) || `день ${freeDay}`;
  return { recommendedRecoveryDay: freeDay, text: advice(days.length, freeDayName) };
}

function advice(dayCount: number, freeDayName: string): string {
  if (dayCount === 0) {
    return 'Дни нагрузки выберет адаптация: силовая работа и восстановление будут чередоваться без сброса в начале недели.';
  }
  if (dayCount === WEEK.length) {
    return 'Все 7 дней считаются доступными. Адаптация сама расставит силовую нагрузку и восстановление — силовая цель не будет назначена ежедневно.';
  }
  const opening = dayCount === 1 ? 'Выбранный день станет силовым.' : 'Выбранные дни станут силовыми.';
  return freeDayName
    ? `${opening} Для восстановления и снижения накопленной нервно-мышечной усталости советую сделать ${freeDayName} дополнительным днём без силовой нагрузки.`
    : `${opening} Для восстановления и стабильной прогрессии сохраняйте 1–2 дня без силовой нагрузки и не ставьте больше трёх силовых дней подряд.`;
}
