import type { ReportCommand } from '../clients/createWorkspaceClient';
import type { CoachingWorkout, ReportedSet, WorkoutSet } from '../clients/records/coachingWorkout';

/** One planned set in the report's form. */
export interface ReportFact extends ReportedSet {
  isDone: boolean;
}

/** What the member has entered for a set. The rest stands as reported, or else as planned. */
export type SetEdit = Partial<WorkoutSet & Pick<ReportFact, 'isDone'>>;

/** By their places in an exercise. */
export type ExerciseEdits = Partial<Record<number, SetEdit>>;

/** By the exercises' places in the workout. */
export type ReportEdits = Partial<Record<number, ExerciseEdits>>;

/** What a report says, as against which state of the workout it is about. */
export type ReportContent = Pick<ReportCommand, 'status' | 'sets' | 'note'>;

/** Every planned set of one exercise. */
export const exerciseFacts = (
  { snapshot, report }: CoachingWorkout,
  exercise_index: number,
  edits: ExerciseEdits = {},
): ReportFact[] =>
  (snapshot[exercise_index]?.sets ?? []).map((planned, set_index) => {
    const isIt = (set: ReportedSet) => set.exercise_index === exercise_index && set.set_index === set_index;
    const own = report?.sets.find(isIt);
    const fact = { ...planned, ...own, exercise_index, set_index, isDone: !!own, ...edits[set_index] };
    // The trainer may have made seconds of the repetitions that were entered, or the reverse.
    return planned.reps === null ? { ...fact, reps: null } : { ...fact, seconds: null };
  });

/** Every planned set, in the workout's order. */
export const reportFacts = (workout: CoachingWorkout, edits: ReportEdits = {}): ReportFact[] =>
  workout.snapshot.flatMap((_row, index) => exerciseFacts(workout, index, edits[index]));

export function reportContent(facts: ReportFact[], note: string, isSkipped: boolean): ReportContent {
  if (isSkipped) return { status: 'skipped', sets: [], note };
  const sets = facts.flatMap(({ isDone, ...set }) => (isDone ? [set] : []));
  return { status: sets.length === facts.length ? 'completed' : 'partial', sets, note };
}

export function reportCommand(
  workout: CoachingWorkout,
  facts: ReportFact[],
  note: string,
  requestId: string,
  isSkipped = false,
): ReportCommand {
  const content = reportContent(facts, note, isSkipped);
  if (!isSkipped && content.sets.length === 0) throw new Error('Отметьте выполненные подходы.');
  return {
    kind: 'report',
    request_id: requestId,
    ward_id: workout.ward_id,
    base_revision: workout.report?.revision ?? 0,
    workout_id: workout.workout_id,
    workout_revision: workout.revision,
    ...content,
  };
}
