import { readCoachingExercise, type CoachingExercise } from '@/coaching/clients/records/coachingExercise';
import type {
  CoachingWorkout,
  WorkoutSet,
  WorkoutTemplate,
} from '@/coaching/clients/records/coachingWorkout';
import { formatRest } from '@/coaching/kit/restTime';
import { type LocalDay, readLocalDay } from '@/lib/localDay';
import { formatNumber } from '@/lib/numbers';
import { isRecord, type JsonRecord, readRecords, readText } from '@/lib/read';

/** A set as the trainer types it. */
export interface DraftSet {
  /** What the amount counts. */
  mode: 'reps' | 'seconds';
  amount: string;
  weight: string;
  rir: string;
  rest?: string;
}

export interface DraftRow {
  exercise: CoachingExercise;
  /** The comment to the ward. */
  note: string;
  sets: DraftSet[];
}

/** All of the editor that is worth keeping. */
export interface WorkoutDraft {
  title: string;
  date: LocalDay;
  rows: DraftRow[];
}

export const MOST_ROWS = 40;
export const MOST_SETS = 50;

export const emptySet = (): DraftSet => ({ mode: 'reps', amount: '10', weight: '', rir: '' });

export function draftRows(workout: Pick<CoachingWorkout | WorkoutTemplate, 'snapshot'> | null): DraftRow[] {
  return (workout?.snapshot ?? []).map(({ exercise, note, sets }) => ({
    exercise,
    note,
    sets: sets.map(draftSet),
  }));
}

const textOf = (value: number | null) => (value === null ? '' : formatNumber(value, 3));

const draftSet = ({ reps, seconds, load_kg: load, rir, rest_seconds: rest }: WorkoutSet): DraftSet => ({
  mode: seconds === null ? 'reps' : 'seconds',
  amount: textOf(seconds ?? reps),
  weight: textOf(load),
  rir: textOf(rir),
  rest: formatRest(rest),
});

export const exerciseKey = ({ source, exercise_id: id }: Pick<CoachingExercise, 'source' | 'exercise_id'>) =>
  `${source}:${id}`;

/** Takes the exercise out, or adds it while there is room. */
export function toggleExercise(rows: DraftRow[], exercise: CoachingExercise): DraftRow[] {
  const others = rows.filter((row) => exerciseKey(row.exercise) !== exerciseKey(exercise));
  if (others.length < rows.length) return others;
  return rows.length < MOST_ROWS ? [...rows, { exercise, note: '', sets: [emptySet()] }] : rows;
}

export const isBlank = ({ title, rows }: WorkoutDraft) => !title.trim() && rows.length === 0;

/** Null for what no editor of today has written. */
export function readWorkoutDraft(stored: JsonRecord, otherwise: LocalDay): WorkoutDraft | null {
  const { schema, value } = stored;
  if (schema !== 1 || !isRecord(value) || !Array.isArray(value.rows) || value.rows.length > MOST_ROWS) {
    return null;
  }
  return {
    title: readText(value.title),
    date: readLocalDay(value.date) ?? otherwise,
    rows: readRecords(value.rows).map(({ exercise, note, sets }) => ({
      exercise: readCoachingExercise(exercise),
      note: readText(note),
      sets: readRecords(sets).map(readSet),
    })),
  };
}

const readSet = ({ mode, amount, weight, rir, rest }: JsonRecord): DraftSet => ({
  mode: mode === 'seconds' ? 'seconds' : 'reps',
  amount: readText(amount),
  weight: readText(weight),
  rir: readText(rir),
  rest: readText(rest),
});
