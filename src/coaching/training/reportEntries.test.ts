import type { CoachingWorkout } from '../clients/records/coachingWorkout';
import { enteredIn } from '../commands/keptForms';
import { reportFacts } from './reportCommand';
import { editsOf, enterSet, reportPlace, untouchedReport } from './reportEntries';

const row = (id: string, sets: number, planned = { reps: 10 } as object) => ({
  exercise: { source: 'catalog', exercise_id: id },
  sets: Array.from({ length: sets }, () => ({ reps: null, seconds: null, load_kg: 40, ...planned })),
});

const workoutOf = (...snapshot: object[]) =>
  ({ workout_id: 'w1', ward_id: 'anna', snapshot, report: null }) as unknown as CoachingWorkout;

function doneIn(workout: CoachingWorkout) {
  const entries = { ...untouchedReport(workout), ...enteredIn(reportPlace(workout)) };
  return reportFacts(workout, editsOf(workout, entries))
    .filter(({ isDone }) => isDone)
    .map(({ exercise_index, set_index, reps, seconds, load_kg }) => [
      exercise_index,
      set_index,
      reps ?? seconds,
      load_kg,
    ]);
}

test('what was marked stays with its exercise when the trainer changes the workout meanwhile', () => {
  const given = workoutOf(row('squat', 2), row('plank', 1), row('squat', 1));
  enterSet(given, 0, 1, { isDone: true, load_kg: 42.5 });
  enterSet(given, 1, 0, { isDone: true, reps: 8 });
  enterSet(given, 2, 0, { isDone: true });
  const changed = workoutOf(
    row('press', 2),
    row('plank', 1, { seconds: 30 }),
    row('squat', 3, { reps: 12 }),
    row('squat', 1, { reps: 12, load_kg: 50 }),
  );
  expect(doneIn(changed)).toEqual([
    [1, 0, 30, 40],
    [2, 1, 10, 42.5],
    [3, 0, 10, 40],
  ]);
});
