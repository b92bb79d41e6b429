/*
 * Works out the overview's weight and waist tiles and its period text as finished strings, along
 * with the points for the charts. Both tiles take the same path: the selected week's own figures
 * come first, and the series fills in where the week is the current one. The `since` text is
 * chosen by the same conditions as the change, so the two have to be altered together.
 */
import { roundTo } from '@/lib/numbers';
import { deltaText, fmtDateStr, fmtNum } from './figureTexts';
import type { ProgressState } from './progressState';
import type { BodyField } from './records/bodyFields';
import type { SeriesPoint } from './records/bodySeries';
import type { WeeklyHistoryWeek } from './records/weeklyHistory';

type Shown = Pick<ProgressState, 'series' | 'latest' | 'selectedWeek'>;
type TileField = 'weight_kg' | 'waist_cm';

const FROM_START = 'от старта';

/** Between the ends of a series; null with fewer than two points. */
export function seriesDelta(points: readonly SeriesPoint[]): number | null {
  // With a single point `later` is empty and there is no last value, hence no change.
  const [first, ...later] = points;
  const last = later.at(-1);
  // 89.7 less 90 is a hair above -0.3, and changes are judged by their size.
  return first && last ? roundTo(last.value - first.value, 3) : null;
}

function weekMeasurementDelta(
  { measurements }: WeeklyHistoryWeek,
  field: BodyField,
  basis: 'previous' | 'plan_start' = 'previous',
): number | null {
  const { deltas, delta_from_plan_start, delta_from_previous_checkin } = measurements;
  // The fallback to `deltas` is for the whole record: a field that is null in
  // `delta_from_previous_checkin` isn't looked up there.
  const changes = basis === 'plan_start' ? delta_from_plan_start : (delta_from_previous_checkin ?? deltas);
  return changes?.[field] ?? null;
}

/** What the overview says of the selected week, ready to be drawn. */
export function overviewFigures(shown: Shown) {
  const weight = tileOf(shown, 'weight_kg');
  const waist = tileOf(shown, 'waist_cm');
  return {
    period: periodOf(shown),
    weight: `${fmtNum(weight.value)} кг`,
    waist: `${fmtNum(waist.value, 0)} см`,
    weightDelta: `${deltaText(weight.delta, ' кг')} · ${weight.since}`,
    waistDelta: `${deltaText(waist.delta, ' см')} · ${waist.since}`,
    weightPoints: weight.points,
    waistPoints: waist.points,
  };
}

function periodOf({ selectedWeek: week, latest }: Shown): string {
  if (!week) return fmtDateStr(latest?.day);
  return week.is_current ? 'Текущая неделя' : `Неделя ${week.label || week.week_key}`;
}

function tileOf({ series, latest, selectedWeek: week }: Shown, field: TileField) {
  const points = series[field];
  if (!week) return { value: null, delta: seriesDelta(points), since: FROM_START, points };

  // Used for the current week alone. A past week without its own figure shows a dash, not today's
  // weight under an old date.
  const newest = points.at(-1)?.value ?? latest?.[field] ?? null;
  // A past week with -1.5 here reads "от старта"; with null it takes the change since the previous
  // report and says so. The current week falls back to the series, which also counts from the
  // start.
  const sincePlanStart = weekMeasurementDelta(week, field, 'plan_start');
  return {
    value: week.measurements.current[field] ?? (week.is_current ? newest : null),
    delta: sincePlanStart ?? (week.is_current ? seriesDelta(points) : weekMeasurementDelta(week, field)),
    since: sincePlanStart !== null || week.is_current ? FROM_START : 'к прошлому замеру',
    points: week.end_ymd ? points.filter(({ date }) => date <= week.end_ymd) : points,
  };
}
