import type { LocalDay } from '@/lib/localDay';
import { memberPart, type Member } from '../member';
import { dayAt, DAY_INDICES, planDateOf, type PlanDate } from './planCalendar';
import { withSubstitutions } from './substitutions';
import type { Workout } from './workout';
import { plannedWorkout, withGoalMarks } from './workouts';

/** Kept as it was sent. */
interface ExerciseResult {
  exercise_index: number;
  exercise_id: string;
  /** Of a result that the service made itself. */
  source?: 'strength_checkin';
}

interface TrainingRecord {
  isTickedOff: boolean;
  /** Ascending by `exercise_index`. */
  results: ExerciseResult[];
  /** What was trained no longer follows the profile; besides, results point into it by position. */
  workout?: Workout;
}

export const trainingLogOf = memberPart('trainingLog', () => new Map<LocalDay, TrainingRecord>());

function recordOf(member: Member, day: LocalDay): TrainingRecord {
  const date = planDateOf(member, day);
  const record = trainingLogOf(member).get(day) ?? { isTickedOff: false, results: [] };
  if (date) record.workout ??= plannedWorkout(member, date);
  trainingLogOf(member).set(day, record);
  return record;
}

export function workoutOf(member: Member, date: PlanDate): Workout {
  const kept = trainingLogOf(member).get(dayAt(member, date))?.workout;
  return withGoalMarks(member, withSubstitutions(member, date, kept ?? plannedWorkout(member, date)));
}

export function tickOffDay(member: Member, day: LocalDay) {
  recordOf(member, day).isTickedOff = true;
}

/** Whether both are of one exercise: its place may have had another's sets before a substitution came or went. */
export const isOfExercise = (one: ExerciseResult, other: ExerciseResult) =>
  one.exercise_index === other.exercise_index && one.exercise_id === other.exercise_id;

/** Replaces the result of that exercise and leaves the day's others alone. */
export function recordResult(member: Member, day: LocalDay, result: ExerciseResult) {
  if (!planDateOf(member, day)) return;
  const record = recordOf(member, day);
  record.results = record.results
    .filter((other) => !isOfExercise(other, result))
    .concat(result)
    .sort((a, b) => a.exercise_index - b.exercise_index);
}

function isDone({ isTickedOff, results, workout }: TrainingRecord): boolean {
  const exerciseIndices = workout?.items.flatMap((item, at) => (item.exercise_id ? [at] : [])) ?? [];
  const hasResult = (at: number) => results.some((result) => result.exercise_index === at);
  return isTickedOff || (exerciseIndices.length > 0 && exerciseIndices.every(hasResult));
}

export function trainingStatePayload(member: Member, weekIndex: number) {
  const days = DAY_INDICES.flatMap((dayIndex) => {
    const day = dayAt(member, { weekIndex, dayIndex });
    const record = trainingLogOf(member).get(day);
    // Before the world began, its members never missed a workout.
    const isHistory =
      day < member.world.firstDay && workoutOf(member, { weekIndex, dayIndex }).items.length > 0;
    if (!record && !isHistory) return [];
    return { dayIndex, day, results: record?.results ?? [], done: isHistory || (record && isDone(record)) };
  });
  const completed = days.filter(({ done }) => done);
  return {
    completed_days: completed.map(({ dayIndex }) => dayIndex),
    completed_meta: Object.fromEntries(
      days.map(({ dayIndex, day, results }) => [dayIndex, { ymd: day, exercise_results: results }]),
    ),
    completed_map: Object.fromEntries(completed.map(({ day }) => [day, true])),
    last_completed_ymd: completed.at(-1)?.day,
  };
}
