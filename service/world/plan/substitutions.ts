import type { LocalDay } from '@/lib/localDay';
import type { Exercise } from '../exercises/exercises';
import { memberPart, type Member } from '../member';
import { dayAt, type PlanDate } from './planCalendar';
import { settingsOf } from './planWeeks';
import { exerciseItem } from './sessions';
import type { Workout } from './workout';

interface TrainingPatch {
  id: string;
  day: LocalDay;
  exerciseIndex: number;
  /** The patch holds only while the plan has this exercise in that place. */
  plannedId: string;
  candidate: Exercise;
  /** A deleted patch is remembered, so that a repeated deletion gets the same answer. */
  isActive: boolean;
}

export const trainingPatchesOf = memberPart('trainingPatches', (): TrainingPatch[] => []);

export const activePatchesOn = (member: Member, day: LocalDay) =>
  trainingPatchesOf(member).filter((patch) => patch.isActive && patch.day === day);

export function withSubstitutions(member: Member, date: PlanDate, workout: Workout): Workout {
  const patches = activePatchesOn(member, dayAt(member, date));
  const items = workout.items.map((item, at) => {
    const patch = patches.find(
      ({ exerciseIndex, plannedId }) => exerciseIndex === at && plannedId === item.exercise_id,
    );
    if (!patch || item.source === 'strength_focus') return item;
    return {
      ...exerciseItem(patch.candidate, settingsOf(member), date.weekIndex),
      exercise_instance_id: item.exercise_instance_id,
      training_plan_patch_id: patch.id,
      replaced_from_exercise_id: item.exercise_id,
      replaced_from_name: item.name,
    };
  });
  return { ...workout, items };
}

/** The patches for which the week's workouts have no place any more. */
export function trainingPatchesPayload(
  member: Member,
  days: { ymd: LocalDay; day_index: number; workout: Workout }[],
) {
  const skipped = days.flatMap(({ ymd, day_index, workout: { items } }) =>
    activePatchesOn(member, ymd)
      .filter(({ id }) => !items.some((item) => item.training_plan_patch_id === id))
      .map(({ id, exerciseIndex }) => ({
        day_index,
        patch_id: id,
        reason: items[exerciseIndex] ? 'expected_exercise_mismatch' : 'exercise_index_not_found',
      })),
  );
  return { skipped };
}
