import { isRecord, type JsonRecord, readLenientNumber, readRecords, readText } from '@/lib/read';
import { readMeasuredFields, readRevision } from './figures';

const BODY_VALUE_NAMES = ['weight_kg', 'waist_cm', 'neck_cm', 'hip_cm', 'chest_cm', 'biceps_cm'] as const;

export type BodyValueName = (typeof BODY_VALUE_NAMES)[number];

/** Null is not measured. */
export type BodyValues = Record<BodyValueName, number | null>;

export interface MeasurementEntry extends BodyValues {
  /** "weekly" repeats the values of a weekly report. */
  kind: 'measurement' | 'weekly';
  date: string;
  revision: number;
}

export interface WeeklyReportEntry extends BodyValues {
  date: string;
  bmi: number | null;
  bodyfat_percent: number | null;
  /** Paths at the service. */
  photos: { front: string; side: string } | null;
}

export interface StrengthEntry {
  day_ymd: string;
  exercise_title: string;
  sets: { actual_weight_kg: number | null; actual_reps: number | null }[];
}

export interface WardProgressDetail {
  /** Newest first. */
  items: MeasurementEntry[];
  /** Newest first, one a day. Null when the service sends no list, which is not the same as an empty one. */
  reports: WeeklyReportEntry[] | null;
  /** False when the member has not let the trainer see photos; null is unknown. */
  photos_allowed: boolean | null;
  strength: StrengthEntry[];
  /** Empty when unknown. */
  next_report_day: string;
  today: string;
}

export function readWardProgress(reply: JsonRecord): WardProgressDetail {
  return {
    items: readRecords(reply.items).map((entry) => ({
      kind: entry.kind === 'weekly' ? 'weekly' : 'measurement',
      date: readText(entry.date),
      revision: readRevision(entry.revision),
      ...readMeasuredFields(BODY_VALUE_NAMES, entry),
    })),
    reports: Array.isArray(reply.reports) ? readRecords(reply.reports).map(readWeeklyReport) : null,
    photos_allowed: typeof reply.photos_allowed === 'boolean' ? reply.photos_allowed : null,
    strength: readRecords(reply.strength).map((entry) => ({
      day_ymd: readText(entry.day_ymd),
      exercise_title: readText(entry.exercise_title),
      sets: readRecords(entry.sets).map((set) =>
        readMeasuredFields(['actual_weight_kg', 'actual_reps'], set),
      ),
    })),
    next_report_day: readText(reply.next_report_day),
    today: readText(reply.today),
  };
}

function readWeeklyReport(source: JsonRecord): WeeklyReportEntry {
  const { photos } = source;
  return {
    date: readText(source.date),
    ...readMeasuredFields(BODY_VALUE_NAMES, source),
    bmi: readLenientNumber(source.bmi),
    bodyfat_percent: readLenientNumber(source.bodyfat_percent),
    photos: isRecord(photos) ? { front: readText(photos.front), side: readText(photos.side) } : null,
  };
}
