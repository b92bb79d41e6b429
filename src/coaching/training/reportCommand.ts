import type { ReportCommand } from '../clients/createWorkspaceClient';
import type { CoachingWorkout, ReportedSet, WorkoutSet } from '../clients/records/coachingWorkout';

/** One planned set in the report's form. */
export interface ReportFact extends ReportedSet {
  isDone: boolean;
}

/** What the member has entered for a set. The rest stands as reported, or else as planned. */
export type SetEdit = Partial<WorkoutSet & Pick<ReportFact, 'isDone'>>;

export type SetEdits = Partial<Record<string, SetEdit>>;

/** What a report says, as against which state of the workout it is about. */
export type ReportContent = Pick<ReportCommand, 'status' | 'sets' | 'note'>;

export const setKey = (exerciseIndex: number, setIndex: number) => `${exerciseIndex}.${setIndex}`;

/** Every planned set, in the workout's order. */
export function reportFacts({ snapshot, report }: CoachingWorkout, edits: SetEdits = {}): ReportFact[] {
  const reported = new Map(report?.sets.map((set) => [setKey(set.exercise_index, set.set_index), set]));
  return snapshot.flatMap(({ sets }, exercise_index) =>
    sets.map((planned, set_index) => {
      const key = setKey(exercise_index, set_index);
      const own = reported.get(key);
      return { ...planned, ...own, exercise_index, set_index, isDone: own !== undefined, ...edits[key] };
    }),
  );
}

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
