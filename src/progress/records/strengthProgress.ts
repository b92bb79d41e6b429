import { readRecord, readText } from '@/lib/read';
import { readPoints, type SeriesPoint } from './bodySeries';

/**
 * How the strength tests of one exercise have gone, as estimated one-repetition maxima (e1RM): the load in kg that
 * the member could probably lift once.
 */
export interface StrengthProgress {
  exerciseId: string;
  exerciseTitle: string;
  latestDate: string;
  count: number;
  baselineE1rm: number;
  latestE1rm: number;
  bestE1rm: number;
  deltaE1rm: number;
  /** One for each test, the oldest first. */
  points: SeriesPoint[];
}

/** Null without a test. All figures follow from the points, so a kept copy is read the same way. */
export function readStrengthProgress(value: unknown): StrengthProgress | null {
  const { exerciseId, exerciseTitle, points: tests } = readRecord(value);
  const points = readPoints(tests);
  const baseline = points[0];
  const latest = points.at(-1);
  if (!baseline || !latest) return null;
  return {
    exerciseId: readText(exerciseId),
    exerciseTitle: readText(exerciseTitle),
    latestDate: latest.date,
    count: points.length,
    baselineE1rm: baseline.value,
    latestE1rm: latest.value,
    bestE1rm: Math.max(...points.map((point) => point.value)),
    deltaE1rm: latest.value - baseline.value,
    points,
  };
}
