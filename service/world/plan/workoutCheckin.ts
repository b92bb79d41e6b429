import type { LocalDay } from '@/lib/localDay';
import type { Member } from '../member';
import { loadField, strengthOf } from '../strength';
import { journalOf, ownCheckin } from '../strengthJournal';
import { saveCheckin } from '../strengthProgress';
import { planDateOf } from './planCalendar';
import { workoutOf } from './trainingLog';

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
