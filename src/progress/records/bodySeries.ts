import { readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';

/** One measured value. Points stand in the order of their days. */
export interface SeriesPoint {
  date: string;
  value: number;
}

/** What the charts draw. */
export interface ProgressSeries {
  weight_kg: SeriesPoint[];
  waist_cm: SeriesPoint[];
  /** In percent. */
  bodyfat_final: SeriesPoint[];
}

/** The newest photo run or, without one, the newest weekly check-in. */
export interface LatestMeasurement {
  /** Empty unless it is a photo run. */
  run_id: string;
  day: string;
  weight_kg: number | null;
  waist_cm: number | null;
  /** Addresses below the service's, or empty. Whoever has them sees the pictures, so they are never logged. */
  front_photo: string;
  side_photo: string;
}

export function readProgressSeries(value: unknown): ProgressSeries {
  const { weight_kg, waist_cm, bodyfat_final } = readRecord(value);
  return {
    weight_kg: readPoints(weight_kg),
    waist_cm: readPoints(waist_cm),
    bodyfat_final: readPoints(bodyfat_final),
  };
}

export function readPoints(value: unknown): SeriesPoint[] {
  return readRecords(value).flatMap((point) => {
    const number = readLenientNumber(point.value);
    return number === null ? [] : [{ date: readText(point.date), value: number }];
  });
}

/** Null without a day. */
export function readLatestMeasurement(value: unknown): LatestMeasurement | null {
  const latest = readRecord(value);
  const day = readText(latest.day);
  if (!day) return null;
  return {
    run_id: readText(latest.run_id),
    day,
    weight_kg: readLenientNumber(latest.weight_kg),
    waist_cm: readLenientNumber(latest.waist_cm),
    front_photo: readText(latest.front_photo),
    side_photo: readText(latest.side_photo),
  };
}
