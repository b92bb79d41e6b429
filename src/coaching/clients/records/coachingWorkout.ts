import {
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readRecord,
  readRecords,
  readText,
  readWholeNumber,
} from '@/lib/read';
import { type CoachingExercise, readCoachingExercise } from './coachingExercise';
import { readRevision } from './figures';

/** Counts either repetitions or seconds; the other is null. */
export interface WorkoutSet {
  reps: number | null;
  seconds: number | null;
  load_kg: number | null;
  /** Repetitions in reserve. */
  rir: number | null;
  /** After the set. */
  rest_seconds: number | null;
}

export interface WorkoutExerciseRow {
  exercise: CoachingExercise;
  /** The trainer's comment. */
  note: string;
  sets: WorkoutSet[];
}

export type WorkoutReportStatus = 'completed' | 'partial' | 'skipped';

/** The places are those in `snapshot` and in that row's `sets`, from 0. */
export interface ReportedSet extends WorkoutSet {
  exercise_index: number;
  set_index: number;
}

export interface WorkoutReport {
  revision: number;
  status: WorkoutReportStatus;
  /** Only the sets that were done. */
  sets: ReportedSet[];
  note: string;
}

/** One member's workout of one day. A cancelled one stays in every list. */
export interface CoachingWorkout {
  workout_id: string;
  revision: number;
  ward_id: string;
  /** The trainer, or the member for a plan of their own. */
  author_id: string;
  day: string;
  title: string;
  cancelled: boolean;
  snapshot: WorkoutExerciseRow[];
  /** Null while nothing was reported. */
  report: WorkoutReport | null;
}

export interface WorkoutTemplate {
  template_id: string;
  revision: number;
  title: string;
  snapshot: WorkoutExerciseRow[];
}

/** Whether the caller may plan this member's workouts, and what their commands must then name. */
export interface WorkoutAssignContext {
  can_assign: boolean;
  link_id: string | null;
  consent_revision: number | null;
}

const STATUSES: readonly unknown[] = ['completed', 'partial', 'skipped'] satisfies WorkoutReportStatus[];

const isReportStatus = (value: unknown): value is WorkoutReportStatus => STATUSES.includes(value);

export function readCoachingWorkout(value: unknown): CoachingWorkout {
  const source = readRecord(value);
  return {
    workout_id: readText(source.workout_id),
    revision: readRevision(source.revision),
    ward_id: readText(source.ward_id),
    author_id: readText(source.author_id),
    day: readText(source.day),
    title: readText(source.title),
    cancelled: source.cancelled === true,
    snapshot: readSnapshot(source.snapshot),
    report: readReport(source.report),
  };
}

export function readWorkoutTemplate(source: JsonRecord): WorkoutTemplate {
  return {
    template_id: readText(source.template_id),
    revision: readRevision(source.revision),
    title: readText(source.title),
    snapshot: readSnapshot(source.snapshot),
  };
}

export function readAssignContext(value: unknown): WorkoutAssignContext {
  const { can_assign, link_id, consent_revision } = readRecord(value);
  return {
    can_assign: can_assign === true,
    link_id: readText(link_id) || null,
    consent_revision: readWholeNumber(consent_revision),
  };
}

// An entry that can't be read keeps its place: reports point at exercises and sets by their position.
const readInPlace = <Item>(value: unknown, read: (source: JsonRecord) => Item) =>
  (Array.isArray(value) ? value : []).map((item) => read(readRecord(item)));

const readSnapshot = (value: unknown): WorkoutExerciseRow[] =>
  readInPlace(value, ({ exercise, note, sets }) => ({
    exercise: readCoachingExercise(exercise),
    note: readText(note),
    sets: readInPlace(sets, readSet),
  }));

const readSet = (source: JsonRecord): WorkoutSet => ({
  reps: readLenientNumber(source.reps),
  seconds: readLenientNumber(source.seconds),
  load_kg: readLenientNumber(source.load_kg),
  rir: readLenientNumber(source.rir),
  rest_seconds: readLenientNumber(source.rest_seconds),
});

function readReport(value: unknown): WorkoutReport | null {
  if (!isRecord(value) || !isReportStatus(value.status)) return null;
  return {
    revision: readRevision(value.revision),
    status: value.status,
    sets: readRecords(value.sets).flatMap(readReportedSet),
    note: readText(value.note),
  };
}

function readReportedSet(source: JsonRecord): ReportedSet[] {
  const exercise_index = readWholeNumber(source.exercise_index);
  const set_index = readWholeNumber(source.set_index);
  if (exercise_index === null || set_index === null) return [];
  return [{ exercise_index, set_index, ...readSet(source) }];
}
