import { z } from 'zod';
import type { LocalDay } from '@/lib/localDay';
import { iso } from '../frame/fields';
import { memberPart } from './member';

export const STRENGTH_EXERCISES = {
  bench_barbell: { title: 'Жим штанги лёжа', kind: 'barbell' },
  bench_dumbbell: { title: 'Жим гантелей лёжа', kind: 'dumbbell' },
  pullup: { title: 'Подтягивания', kind: 'bodyweight' },
  weighted_pullup: { title: 'Подтягивания с весом', kind: 'weighted_bodyweight' },
  weighted_dip: { title: 'Брусья с весом', kind: 'weighted_bodyweight' },
  squat_barbell: { title: 'Присед со штангой', kind: 'barbell' },
  deadlift_barbell: { title: 'Становая тяга', kind: 'barbell' },
  overhead_press_barbell: { title: 'Жим штанги стоя', kind: 'barbell' },
} as const;

export type StrengthExerciseId = keyof typeof STRENGTH_EXERCISES;

const amount = z.number().nullable();

export const goalInputSchema = z.object({
  enabled: z.boolean(),
  exercise_id: z.enum(Object.keys(STRENGTH_EXERCISES) as StrengthExerciseId[]),
  knows_current_level: z.boolean(),
  current_weight_kg: amount,
  current_extra_weight_kg: amount,
  current_reps: amount,
  goal_weight_kg: amount,
  goal_extra_weight_kg: amount,
  goal_reps: amount,
  updated_at: iso,
});

export type GoalInput = z.output<typeof goalInputSchema>;

export interface Level {
  weight_kg: number | null;
  extra_weight_kg: number | null;
  reps: number | null;
}

export interface Goal extends GoalInput {
  /** What the last confirmed level check showed. */
  verified: { level: Level; bodyWeightKg: number | null; at: string; day: LocalDay } | null;
  /** When a check-in reached the target. */
  reachedAt?: string;
}

export interface Assessment {
  id: string;
  exerciseId: StrengthExerciseId;
  scheduledDay: LocalDay;
  status: 'scheduled' | 'needs_repeat' | 'completed';
}

interface Strength {
  goal: Goal | null;
  /** The level check that is still to be passed. */
  assessment: Assessment | null;
  /** Check-ins saved before this moment say nothing of the goal's level. */
  startedAt: string;
}

/** Only the trainer begins with a goal; everybody else can try the set-up. */
export const strengthOf = memberPart('strength', ({ role, createdAt }): Strength => {
  const goal: Goal = {
    ...blankGoal(createdAt),
    enabled: true,
    knows_current_level: true,
    current_weight_kg: 100,
    current_reps: 5,
    goal_weight_kg: 120,
    goal_reps: 5,
  };
  return { goal: role === 'trainer' ? goal : null, assessment: null, startedAt: '' };
});

export function blankGoal(updatedAt: string): Goal {
  return {
    enabled: false,
    exercise_id: 'bench_barbell',
    knows_current_level: false,
    current_weight_kg: null,
    current_extra_weight_kg: null,
    current_reps: null,
    goal_weight_kg: null,
    goal_extra_weight_kg: null,
    goal_reps: null,
    updated_at: updatedAt,
    verified: null,
  };
}

/** The level that the member named themselves. */
export function manualLevel(goal: GoalInput): Level | null {
  if (!goal.knows_current_level) return null;
  return {
    weight_kg: goal.current_weight_kg,
    extra_weight_kg: goal.current_extra_weight_kg,
    reps: goal.current_reps,
  };
}

/** What training is planned from; null while nobody knows. */
export function workingLevel(goal: Goal): Level | null {
  return goal.verified?.level ?? manualLevel(goal);
}

/** The field that holds the exercise's load; plain pull-ups have none. */
export function loadField(exerciseId: StrengthExerciseId): 'weight_kg' | 'extra_weight_kg' | null {
  const { kind } = STRENGTH_EXERCISES[exerciseId];
  if (kind === 'bodyweight') return null;
  return kind === 'weighted_bodyweight' ? 'extra_weight_kg' : 'weight_kg';
}

export const REST_DAYS_AFTER_CHECK = 2;

/** A goal counts as reached only on a level that was shown, not on one that the member named. */
export const isAchieved = (goal: Goal) => !!goal.reachedAt || reachesGoal(goal, goal.verified?.level);

export function reachesGoal(goal: Goal, level: Level | undefined): boolean {
  const load = loadField(goal.exercise_id);
  if (!level || goal[load ? (`goal_${load}` as const) : 'goal_reps'] === null) return false;
  const liftsEnough = !load || (level[load] ?? 0) >= (goal[`goal_${load}`] ?? 0);
  return liftsEnough && (level.reps ?? 0) >= (goal.goal_reps ?? 1);
}
