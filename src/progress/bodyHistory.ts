/**
 * The member's body over the plan's cycle, put together from where the plan began, the photo analyses and the
 * weekly reports. One day has one row, and figures that can't be true are left out.
 */
import { firstTextAt, type JsonRecord, readLenientNumber, readText } from '@/lib/read';
import { BODY_FIELDS, type BodyField, type BodyFields, bodyFieldsBy } from './records/bodyFields';
import type { LatestMeasurement, ProgressSeries, SeriesPoint } from './records/bodySeries';
import type { PhotoRun } from './records/photoRun';

/** A field that the record behind it doesn't mention is absent; one that it leaves open is null. */
export type MeasurementRow = { date: string } & Partial<BodyFields>;

/** What a weight is judged by. */
export interface Build {
  profileWeightKg: number | null;
  heightCm: number | null;
}

export interface BodyRecords extends Build {
  /** As received, the newest last. */
  weekly: JsonRecord[];
  runs: PhotoRun[];
  /** Where the plan's cycle began; nothing before it counts. Without a date it has no row. */
  baseline: MeasurementRow;
}

const MAX_SHARE_FROM_PROFILE = 0.15;
const UNDERWEIGHT_BMI = 18.5;
const WIDE_WAIST_TO_HEIGHT = 0.5;

const byDate = (a: { date: string }, b: { date: string }) => (a.date < b.date ? -1 : 1);

const isThinWithWideWaist = (bmi: number, waistToHeight: number) =>
  bmi < UNDERWEIGHT_BMI && waistToHeight >= WIDE_WAIST_TO_HEIGHT;

/** A slip of the finger, or a weight that doesn't go with the waist. */
export function suspiciousWeeklyWeight(
  weightKg: number | null | undefined,
  { profileWeightKg, heightCm }: Build,
  waistCm: number | null | undefined,
): boolean {
  if (weightKg == null) return false;
  if (profileWeightKg && profileWeightKg > 0) {
    if (Math.abs(weightKg - profileWeightKg) / profileWeightKg > MAX_SHARE_FROM_PROFILE) return true;
  }
  if (!heightCm || !waistCm || heightCm <= 0 || waistCm <= 0) return false;
  return isThinWithWideWaist(weightKg / (heightCm / 100) ** 2, waistCm / heightCm);
}

/** The measured fields that a record mentions, those that it leaves open included. */
export function readMeasurementRow(record: JsonRecord): MeasurementRow {
  const sent = BODY_FIELDS.filter((field) => field in record);
  const fields = sent.map((field): [BodyField, number | null] => [field, readLenientNumber(record[field])]);
  return { date: readText(record.date).slice(0, 10), ...Object.fromEntries(fields) };
}

/** In the order of their days. Of one day's sources, a report is laid over a photo run, and that replaces the start. */
export function buildMeasurementRows(records: BodyRecords): MeasurementRow[] {
  const { weekly, runs, baseline } = records;
  const firstDay = baseline.date;
  const reportedRuns = new Set(weekly.map(reportedRunOf).filter(Boolean));
  const rows = new Map<string, MeasurementRow>();
  const isInCycle = ({ date }: MeasurementRow) => date !== '' && date >= firstDay;

  if (firstDay) rows.set(firstDay, baseline);
  for (const run of runs) {
    const row = { date: run.day, ...bodyFieldsBy((field) => run[field]) };
    // The report that the photos were made for has the day's figures.
    if (isInCycle(row) && !reportedRuns.has(runKey(run.day, run.run_id))) rows.set(row.date, row);
  }
  for (const row of weekly.map(readMeasurementRow).filter(isInCycle)) {
    rows.set(row.date, { ...rows.get(row.date), ...row });
  }
  return withoutSlips([...rows.values()].sort(byDate), records);
}

/**
 * The profile's weight is today's. Whoever has lost much since the start is far from it in the early weeks, but each
 * of those weights is near the one before it.
 */
function withoutSlips(rows: MeasurementRow[], { baseline, profileWeightKg, heightCm }: BodyRecords) {
  let lastKg = baseline.weight_kg ?? profileWeightKg;
  return rows.map((row) => {
    const isSlip = [profileWeightKg, lastKg].every((weightKg) =>
      suspiciousWeeklyWeight(row.weight_kg, { profileWeightKg: weightKg, heightCm }, row.waist_cm),
    );
    if (isSlip && row !== baseline) return { ...row, weight_kg: null };
    lastKg = row.weight_kg ?? lastKg;
    return row;
  });
}

const runKey = (day: string, runId: string) => runId && `${day} ${runId}`;

const reportedRunOf = (report: JsonRecord) =>
  runKey(
    firstTextAt(report, 'photo_date', 'checkin_json.photo_date').slice(0, 10),
    firstTextAt(report, 'photo_run_id', 'checkin_json.photo_run_id'),
  );

function toPoints(rows: readonly MeasurementRow[], field: BodyField): SeriesPoint[] {
  return rows.flatMap(({ date, [field]: value }) => (value == null ? [] : [{ date, value }]));
}

/** Null where the analysis itself doubts its estimate, or where weight and waist contradict each other. */
export function trustedBodyfatFromRun({
  quality_flags,
  bmi,
  waist_to_height,
  bodyfat,
}: PhotoRun): number | null {
  if (quality_flags.includes('implausible_weight_body_ratio')) return null;
  if (bmi !== null && waist_to_height !== null && isThinWithWideWaist(bmi, waist_to_height)) return null;
  return bodyfat;
}

/** What the charts draw. The runs behind reports count here: only they know the body fat. */
export function buildProgressSeries(records: BodyRecords): ProgressSeries {
  const rows = buildMeasurementRows(records);
  // Of two runs on one day, the later one stands for it, doubtful or not.
  const bodyfatByDay = new Map(records.runs.map((run) => [run.day, trustedBodyfatFromRun(run)]));
  return {
    weight_kg: toPoints(rows, 'weight_kg'),
    waist_cm: toPoints(rows, 'waist_cm'),
    bodyfat_final: [...bodyfatByDay]
      .flatMap(([date, value]) => (date && value !== null ? [{ date, value }] : []))
      .sort(byDate),
  };
}

/** The last of the newest day; the first run of all when none has a day. */
export function latestRun(runs: readonly PhotoRun[]): PhotoRun | null {
  return runs.reduce<PhotoRun | null>(
    (best, run) => (best === null || (run.day && run.day >= best.day) ? run : best),
    null,
  );
}

/** The newest photo run, with the newest report's figures where it has none; without a run, that report. */
export function latestMeasurement({
  runs,
  weekly,
}: Pick<BodyRecords, 'runs' | 'weekly'>): LatestMeasurement | null {
  const run = latestRun(runs);
  const report = weekly.at(-1);
  const reported = report && readMeasurementRow(report);
  const day = run?.day || reported?.date;
  if (!day) return null;
  return {
    run_id: run?.run_id ?? '',
    day,
    weight_kg: run?.weight_kg ?? reported?.weight_kg ?? null,
    waist_cm: run?.waist_cm ?? reported?.waist_cm ?? null,
    front_photo: run?.front_photo ?? '',
    side_photo: run?.side_photo ?? '',
  };
}
