import type { ReportCommand } from '../clients/createWorkspaceClient';
import type { CoachingWorkout } from '../clients/records/coachingWorkout';
import { enteredIn, forgetForm, type FormPlace, keepForm } from '../commands/keptForms';
import { type ReportContent, reportContent, reportFacts, type ReportEdits } from './reportCommand';

/** What the member has entered about a workout and the service hasn't confirmed. */
interface ReportEntries {
  edits: ReportEdits;
  note: string;
  /** Was the last thing they said. */
  isSkipped: boolean;
}

/** A mark belongs to a place in the plan, so it outlives every change but one of the exercises and their sets. */
export const reportPlace = ({ ward_id, workout_id, snapshot }: CoachingWorkout): FormPlace => ({
  owner: ward_id,
  object: `workout report ${workout_id}`,
  revision: snapshot
    .map(({ exercise, sets }) => `${exercise.source} ${exercise.exercise_id} × ${sets.length}`)
    .join(),
});

export const untouchedReport = ({ report }: CoachingWorkout): ReportEntries => ({
  edits: {},
  note: report?.note ?? '',
  isSkipped: false,
});

export const isSameReport = (one: ReportContent, other: ReportContent) => textOf(one) === textOf(other);

const textOf = ({ status, sets, note }: ReportContent) => JSON.stringify([status, sets, note]);

/**
 * The workout with its confirmed report. What was entered after that report had been stored stays in the form, to go
 * with the next one.
 */
export function withReport(workout: CoachingWorkout, sent: ReportCommand, revision: number): CoachingWorkout {
  const place = reportPlace(workout);
  const { edits, note, isSkipped } = { ...untouchedReport(workout), ...enteredIn(place) };
  if (isSameReport(reportContent(reportFacts(workout, edits), note, isSkipped), sent)) forgetForm(place);
  return { ...workout, report: { status: sent.status, sets: sent.sets, note: sent.note, revision } };
}

/** After a restart the report that was refused is all there is of what the member had entered. */
export function restoreEntries(workout: CoachingWorkout, refused: ReportCommand) {
  const place = reportPlace(workout);
  if (enteredIn(place) || refused.workout_revision !== workout.revision) return;
  const { sets, note } = refused;
  const edits: ReportEdits = {};
  for (const { exercise_index: exercise, set_index: set, ...values } of sets) {
    edits[exercise] = { ...edits[exercise], [set]: { ...values, isDone: true } };
  }
  keepForm(place, { edits, note } satisfies Partial<ReportEntries>);
}
