import { daysBetween, formatDay, formatDayAndMonth, readLocalDay } from '@/lib/localDay';
import { plural } from '@/lib/plural';
import type { SeriesPoint } from '../records/bodySeries';

const DAYS_IN_MONTH = 30.44;

/** From when to when a series runs and how long that is, since its line can't tell. Null where a day is unknown. */
export function seriesSpan(points: readonly SeriesPoint[]) {
  const from = readLocalDay(points[0]?.date);
  const to = readLocalDay(points.at(-1)?.date);
  if (!from || !to) return null;
  const format = from.slice(0, 4) === to.slice(0, 4) ? formatDayAndMonth : formatDay;
  return { from: format(from), to: format(to), length: lengthText(daysBetween(from, to)) };
}

/** In the largest unit of which there are a few. */
function lengthText(days: number): string {
  if (days < 14) return `${days} ${plural(days, 'день', 'дня', 'дней')}`;
  const weeks = Math.round(days / 7);
  if (weeks < 18) return `${weeks} ${plural(weeks, 'неделю', 'недели', 'недель')}`;
  const months = Math.round(days / DAYS_IN_MONTH);
  return `${months} ${plural(months, 'месяц', 'месяца', 'месяцев')}`;
}
