/*
 * Takes a ward's report on a workout, checks it and stores it on the workout itself. Conflicts are
 * looked for first and answered with 409; only a report on the current workout has its content
 * checked, with 422 for a bad one. A stored report replaces the one before it as a whole.
 */
import { refusal } from '../../frame/answer';
import type { Member } from '../member';
import { newRevision } from './links';
import {
  plannedSets,
  workoutsOf,
  type CoachingWorkout,
  type ReportedSet,
  type WorkoutReport,
} from './workouts';

/** With null for a number that the member has cleared. */
interface SentReport extends Omit<WorkoutReport, 'revision'> {
  workout_id: string;
  workout_revision: number;
  /**
   * The revision of the report that the sender last knew, or 0 when there was none.
   */
  base_revision: number;
}

const isWhole = (value: unknown, min: number, max: number) =>
  Number.isInteger(value) && Number(value) >= min && Number(value) <= max;

const isNumberOrNone = (value: number | null, max: number) => value === null || (value >= 0 && value <= max);
const isWholeOrNone = (value: number | null, max: number) => value === null || isWhole(value, 0, max);

/**
 * Exactly one of reps and seconds must be given: 10 reps alone pass, 10 reps with 30 seconds fail,
 * and so does a set with neither.
 */
export const isSoundSet = ({
  reps = null,
  seconds = null,
  load_kg,
  rir,
  rest_seconds,
}: Omit<ReportedSet, 'exercise_index' | 'set_index'>) =>
  (reps === null ? isWhole(seconds, 1, 86_400) : seconds === null && isWhole(reps, 1, 10_000)) &&
  isNumberOrNone(load_kg, 10_000) &&
  isWholeOrNone(rir, 10) &&
  isWholeOrNone(rest_seconds, 3600);

const placeOf = (set: ReportedSet) => `${set.exercise_index}:${set.set_index}`;

function areSound(sets: ReportedSet[], workout: CoachingWorkout, isSkipped: boolean) {
  const planned = new Set(plannedSets(workout).map(placeOf));
  const places = new Set(sets.map(placeOf));
  const fits = sets.every((set) => planned.has(placeOf(set)) && isSoundSet(set));
  // Fewer places than sets means that one was reported twice. Leaving out planned sets is allowed,
  // but an empty list must go with "skipped", and "skipped" with an empty list.
  return fits && places.size === sets.length && isSkipped === (sets.length === 0);
}

/** Never refused with 403 or 404: a phone keeps such a report and sends no other. */
export function takeWorkoutReport(member: Member, sent: SentReport): number {
  const workout = workoutsOf(member).get(sent.workout_id);
  const isCurrent =
    workout &&
    !workout.cancelled &&
    workout.revision === sent.workout_revision &&
    (workout.report?.revision ?? 0) === sent.base_revision;
  if (!isCurrent) throw refusal(409, 'coaching_workout_changed');
  const { status, sets, note } = sent;
  if (note.length > 2000 || !areSound(sets, workout, status === 'skipped')) {
    throw refusal(422, 'coaching_report_invalid');
  }
  workout.report = { revision: newRevision(member), status, sets, note };
  return workout.report.revision;
}
