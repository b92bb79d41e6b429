import type { LocalDay } from '@/lib/localDay';
import type { Member } from '../member';
import { loadField, strengthOf } from '../strength';
import { type Checkin, journalOf, ownCheckin } from '../strengthJournal';
import { saveCheckin } from '../strengthProgress';
import { planDateOf } from './planCalendar';
import { hasPlan } from './planWeeks';
import { recordResult, trainingLogOf, workoutOf } from './trainingLog';

interface LoggedExercise {
  exercise_id: string;
  sets: { set_number: number; actual_reps?: number; weight_kg?: number }[];
}

/** The goal's exercise, logged in the workout, is the day's check-in until the member saves one of their own. */
export function checkInFromWorkout(member: Member, day: LocalDay, logged: LoggedExercise) {
  const { goal } = strengthOf(member);
  const date = planDateOf(member, day);
  const focus = date && workoutOf(member, date).strength_focus;
  // Only the app's own check-ins have a title.
  const hasOwn = journalOf(member).get(day)?.completion_title !== undefined;
  if (!goal || hasOwn || !focus?.work_sets || focus.exercise_id !== logged.exercise_id) return;

  const load = loadField(goal.exercise_id);
  const sets = logged.sets.map(({ set_number, actual_reps, weight_kg }) => {
    const planned = focus.work_sets?.[set_number - 1];
    return {
      set_number,
      planned_weight_kg: planned?.weight_kg ?? null,
      planned_extra_weight_kg: planned?.extra_weight_kg ?? null,
      planned_reps: planned?.reps ?? null,
      actual_weight_kg: load === 'weight_kg' ? (weight_kg ?? planned?.weight_kg ?? null) : null,
      actual_extra_weight_kg: load === 'weight_kg' ? null : (weight_kg ?? 0),
      actual_reps: actual_reps ?? null,
    };
  });
  if (sets.length > 0) saveCheckin(member, ownCheckin(member, day, goal.exercise_id, { sets }));
}

/** The other way round: a check-in is the exercise's result in the workout until the member logs sets there. */
export function resultFromCheckin(member: Member, { day_ymd: day, exercise_id, done, sets }: Checkin) {
  const record = trainingLogOf(member).get(day);
  if (record) record.results = record.results.filter(({ source }) => source !== 'strength_checkin');
  const date = hasPlan(member) ? planDateOf(member, day) : null;
  const items = date ? workoutOf(member, date).items : [];
  const at = items.findIndex((item) => item.exercise_id === exercise_id);
  const item = items[at];
  if (!done || !item || record?.results.some((result) => result.exercise_index === at)) return;

  const plannedSets = item.sets ?? sets.length;
  const result = {
    source: 'strength_checkin' as const,
    exercise_index: at,
    exercise_id,
    exercise_name: item.name,
    exercise_instance_id: item.exercise_instance_id,
    planned_sets: plannedSets,
    planned_reps: item.reps ?? '',
    target_rir: item.rir ?? '',
    measurement_type: 'repetitions',
    sets: sets.map((set) => ({
      set_number: set.set_number,
      set_scope: set.set_number > plannedSets ? 'unplanned' : 'planned',
      actual_reps: set.actual_reps ?? undefined,
      weight_kg: set.actual_weight_kg ?? set.actual_extra_weight_kg ?? undefined,
    })),
  };
  recordResult(member, day, result);
}
