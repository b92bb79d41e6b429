import { DAY_MS } from '@/lib/clock';
import { readRecord } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import { createTypedForm } from '@/lib/typedForm';
import type { ReportCommand } from '../clients/createWorkspaceClient';
import type { CoachingWorkout } from '../clients/records/coachingWorkout';
import { enteredIn, forgetForm, type FormPlace, keepForm } from '../commands/keptForms';
import {
  type ExerciseEdits,
  exerciseFacts,
  type ReportContent,
  reportContent,
  reportFacts,
  type ReportEdits,
  type ReportFact,
  type SetEdit,
} from './reportCommand';

/** What the member has entered about a workout and the service hasn't confirmed. */
interface ReportEntries {
  /** By their exercises: the trainer may change the workout while it is being done. */
  edits: Partial<Record<string, ExerciseEdits>>;
  note: string;
  /** Was the last thing they said. */
  isSkipped: boolean;
}

/** A workout takes an hour, most of it with the phone locked, and the phone may close the app meanwhile. */
const workoutMarks = createTypedForm<{ entered: object }>('workoutMarks', {
  version: 1,
  maxChars: 300_000,
  maxAgeMs: 7 * DAY_MS,
  maxRecords: 7,
  decode: ({ entered }) => ({ entered: readRecord(entered) }),
});

export const reportPlace = ({ ward_id, workout_id }: CoachingWorkout): FormPlace => ({
  owner: ward_id,
  object: `workout report ${workout_id}`,
  revision: 0,
});

/** One that comes twice in a workout has two of them. */
const exerciseKeys = ({ snapshot }: CoachingWorkout) => {
  const ids = snapshot.map(({ exercise }) => `${exercise.source} ${exercise.exercise_id}`);
  return ids.map((id, at) => `${id} ${ids.slice(0, at).filter((earlier) => earlier === id).length}`);
};

export const editsOf = (workout: CoachingWorkout, { edits }: Pick<ReportEntries, 'edits'>): ReportEdits =>
  Object.fromEntries(exerciseKeys(workout).map((key, at) => [at, edits[key]]));

export function enter(workout: CoachingWorkout, changes: Partial<ReportEntries>) {
  const place = reportPlace(workout);
  const entered = { ...enteredIn(place), ...changes };
  keepForm(place, entered);
  workoutMarks.keep(place.owner, { entered }, place.object);
}

export function enterSet(workout: CoachingWorkout, exercise: number, set: number, changes: SetEdit) {
  const { edits } = { ...untouchedReport(workout), ...enteredIn(reportPlace(workout)) };
  const key = exerciseKeys(workout)[exercise] ?? '';
  const fact = changes.isDone && exerciseFacts(workout, exercise, edits[key])[set];
  const sets = { ...edits[key], [set]: { ...edits[key]?.[set], ...(fact && doneAs(fact)), ...changes } };
  enter(workout, { isSkipped: false, edits: { ...edits, [key]: sets } });
}

/** A set that is done stays what it was, whatever the trainer plans in its place. */
const doneAs = ({ reps, seconds, load_kg, rir }: ReportFact): SetEdit => ({
  ...(reps === null ? { seconds } : { reps }),
  load_kg,
  rir,
});

/** Call it before the workouts are shown: the app may have been closed since they were marked. */
export async function recallEntries(workouts: CoachingWorkout[]) {
  const isSameMember = watchMember();
  const recall = async (place: FormPlace) => {
    const kept = await workoutMarks.read(place.owner, place.object);
    if (kept && isSameMember()) keepForm(place, { ...kept.entered, ...enteredIn(place) });
  };
  const places = workouts.map(reportPlace).filter((place) => !enteredIn(place));
  await Promise.all(places.map(recall));
}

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
  const entries = { ...untouchedReport(workout), ...enteredIn(place) };
  const edits = editsOf(workout, entries);
  const facts = reportFacts(workout, edits);
  if (isSameReport(reportContent(facts, entries.note, entries.isSkipped), sent)) {
    forgetForm(place);
    workoutMarks.drop(place.owner, place.object);
    // What was typed ahead is for the sets to come.
    for (const { exercise_index: exercise, set_index: set, isDone } of facts) {
      const typed = edits[exercise]?.[set];
      if (!isDone && typed && typed.isDone === undefined) enterSet(workout, exercise, set, typed);
    }
  }
  return { ...workout, report: { status: sent.status, sets: sent.sets, note: sent.note, revision } };
}

/** After a restart the report that was refused is all there is of what the member had entered. */
export function restoreEntries(workout: CoachingWorkout, refused: ReportCommand) {
  const place = reportPlace(workout);
  if (enteredIn(place) || refused.workout_revision !== workout.revision) return;
  enter(workout, { note: refused.note });
  for (const { exercise_index: exercise, set_index: set, ...values } of refused.sets) {
    enterSet(workout, exercise, set, { ...values, isDone: true });
  }
}
