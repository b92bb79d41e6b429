/** The goal as it is typed, in the set-up and in the editor. */
import { parseTypedNumber } from '@/lib/numbers';
import type { StrengthExerciseId } from '@/lib/strength/strengthExercises';
import type { StrengthGoal, StrengthGoalFields } from '@/lib/strength/strengthGoal';
import { inputValue, isLoadEnough, kindOf } from '../loads';

/**
 * Numbers stay as typed text, so a half-written value survives until fieldsOfForm parses it. A
 * plain and an extra weight have separate keys, and a change of exercise does not mix them.
 */
export interface GoalForm {
  enabled: boolean;
  exerciseId: StrengthExerciseId;
  knowsLevel: boolean;
  currentWeight: string;
  currentExtraWeight: string;
  currentReps: string;
  goalWeight: string;
  goalExtraWeight: string;
  goalReps: string;
}

/**
 * Fills the form from a saved goal; fieldsOfForm leads back, but leaves out what the chosen
 * exercise does not use.
 */
export function formOfGoal(goal: StrengthGoal): GoalForm {
  return {
    enabled: goal.enabled,
    exerciseId: goal.exercise_id,
    knowsLevel: goal.knows_current_level,
    currentWeight: inputValue(goal.current_weight_kg),
    currentExtraWeight: inputValue(goal.current_extra_weight_kg),
    currentReps: inputValue(goal.current_reps),
    goalWeight: inputValue(goal.goal_weight_kg),
    goalExtraWeight: inputValue(goal.goal_extra_weight_kg),
    goalReps: inputValue(goal.goal_reps),
  };
}

/** Only what the exercise and the chosen way to the level have a use for. */
export function fieldsOfForm(form: GoalForm): StrengthGoalFields {
  // With weighted_bodyweight and a known level, the extra weights and the repetitions are read
  // while both plain weights become null. With an unknown level, all three current values are
  // null.
  const kind = kindOf(form.exerciseId);
  const isWeighted = kind === 'weighted_bodyweight';
  const isLifted = !isWeighted && kind !== 'bodyweight';
  // An unused field gives null without being parsed, so text left in a hidden input does not reach
  // the goal.
  const read = (isUsed: boolean, text: string) => (isUsed ? parseTypedNumber(text) : null);
  return {
    enabled: form.enabled,
    exercise_id: form.exerciseId,
    knows_current_level: form.knowsLevel,
    current_weight_kg: read(form.knowsLevel && isLifted, form.currentWeight),
    current_extra_weight_kg: read(form.knowsLevel && isWeighted, form.currentExtraWeight),
    current_reps: read(form.knowsLevel, form.currentReps),
    goal_weight_kg: read(isLifted, form.goalWeight),
    goal_extra_weight_kg: read(isWeighted, form.goalExtraWeight),
    goal_reps: read(true, form.goalReps),
  };
}

/** Whether a level misses its load or repetitions. Zero is as good as nothing, except for an extra weight. */
export function isLacking(fields: StrengthGoalFields, level: 'current' | 'goal'): boolean {
  // fieldsOfForm fills at most one of the two weights, so the first that is not null is the load.
  // The ?? keeps a typed 0, where || would skip it. Missing repetitions count as 0 and so as
  // lacking.
  const loadKg = fields[`${level}_weight_kg`] ?? fields[`${level}_extra_weight_kg`];
  return (fields[`${level}_reps`] ?? 0) <= 0 || !isLoadEnough(kindOf(fields.exercise_id), loadKg);
}

const LIFTED = { current: 'Укажи текущий вес и повторы.', goal: 'Укажи цель: вес и повторы.' };
const OBJECTIONS = {
  barbell: LIFTED,
  dumbbell: LIFTED,
  bodyweight: { current: 'Укажи текущие повторы.', goal: 'Укажи цель по повторам.' },
  weighted_bodyweight: {
    current: 'Укажи текущий дополнительный вес и повторы.',
    goal: 'Укажи цель: дополнительный вес и повторы.',
  },
};

/**
 * Gives the first objection, or null when there is none. A goal switched off passes whatever its
 * fields hold, and the present level is checked only if the member claims to know it. With an
 * unknown level and no target repetitions, the answer is therefore the target's objection.
 */
export function editorObjection(fields: StrengthGoalFields): string | null {
  const objections = OBJECTIONS[kindOf(fields.exercise_id)];
  if (!fields.enabled) return null;
  if (fields.knows_current_level && isLacking(fields, 'current')) return objections.current;
  return isLacking(fields, 'goal') ? objections.goal : null;
}
