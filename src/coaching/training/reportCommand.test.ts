import type { CoachingWorkout, WorkoutSet } from '../clients/records/coachingWorkout';
import { exerciseSummary, workoutSummary } from './exerciseSummary';
import { reportCommand, reportFacts, type ReportEdits } from './reportCommand';

const set = (changes: Partial<WorkoutSet> = {}): WorkoutSet => ({
  reps: 10,
  seconds: null,
  load_kg: 40,
  rir: 2,
  rest_seconds: 90,
  ...changes,
});

const workout = (changes: Partial<CoachingWorkout> = {}) =>
  ({
    workout_id: 'w1',
    revision: 4,
    ward_id: 'anna',
    author_id: 'boris',
    cancelled: false,
    snapshot: [{ sets: [set(), set()] }, { sets: [set({ reps: null, seconds: 45 })] }],
    report: null,
    ...changes,
  }) as CoachingWorkout;

const reported = workout({
  report: {
    revision: 7,
    status: 'partial',
    note: 'Тяжело',
    sets: [
      { ...set({ reps: 8 }), exercise_index: 0, set_index: 1 },
      { ...set({ reps: 99 }), exercise_index: 5, set_index: 0 },
    ],
  },
});

const commandOf = (of: CoachingWorkout, edits: ReportEdits, isSkipped?: boolean) =>
  reportCommand(of, reportFacts(of, edits), 'Готово', 'r1', isSkipped);

test('a done set is reported as planned, over that as reported before, and over both as entered', () => {
  expect(commandOf(reported, { 0: { 0: { isDone: true }, 1: { load_kg: 42.5, rir: null } } })).toEqual({
    kind: 'report',
    request_id: 'r1',
    ward_id: 'anna',
    base_revision: 7,
    workout_id: 'w1',
    workout_revision: 4,
    status: 'partial',
    sets: [
      { ...set(), exercise_index: 0, set_index: 0 },
      { ...set({ reps: 8, load_kg: 42.5, rir: null }), exercise_index: 0, set_index: 1 },
    ],
    note: 'Готово',
  });
});

test('only all sets make it complete, none can be sent, and a skipped one has none', () => {
  const all = { 0: { 0: { isDone: true }, 1: { isDone: true } }, 1: { 0: { isDone: true } } };
  expect(commandOf(workout(), all)).toMatchObject({ status: 'completed', base_revision: 0 });
  expect(() => commandOf(workout(), {})).toThrow('Отметьте выполненные подходы.');
  expect(commandOf(workout(), all, true)).toMatchObject({ status: 'skipped', sets: [], note: 'Готово' });
});

test.each([
  [[set(), set(), set()], '3 × 10 повт. · отдых 1:30'],
  [[set(), set({ reps: 8, rest_seconds: 60 })], '2 × по плану'],
  [[set({ reps: null, seconds: 45, rest_seconds: 0 })], '1 × 45 сек.'],
  [[set({ reps: null, rest_seconds: null }), set({ reps: null })], '2 × — сек. · отдых 1:30'],
])('the plan of an exercise in one line: %#', (sets, line) => {
  expect(exerciseSummary({ sets })).toBe(line);
});

test.each([
  [workout(), 'План тренера · 5/12 подходов'],
  [workout({ author_id: 'anna' }), 'Мой план · 5/12 подходов'],
  [reported, 'Частично выполнена · 5/12 подходов'],
  [{ ...reported, cancelled: true }, 'Отменена · 5/12 подходов'],
])('how far a workout has got: %#', (of, line) => {
  expect(workoutSummary(of, 5, 12)).toBe(line);
});
