/** How the load of each kind of exercise is named, typed and written. */
import { formatNumber } from '@/lib/numbers';
import { findStrengthExercise, type StrengthExercise } from '@/lib/strength/strengthExercises';
import type { StrengthLevel } from '@/lib/strength/strengthResolvedState';

/**
 * Taken from the catalogue's own type, so a kind added there makes the LOAD_INPUTS lookups below
 * fail to compile until it has a label and a placeholder.
 */
type ExerciseKind = StrengthExercise['kind'];

const LOAD_INPUTS = {
  dumbbell: { label: 'Вес одной гантели', placeholder: 'например 8' },
  barbell: { label: 'Вес штанги', placeholder: 'например 20' },
  weighted_bodyweight: { label: 'Доп. вес', placeholder: '0' },
  bodyweight: { label: 'Вес', placeholder: '' },
};

/**
 * An id the catalogue does not know counts as a barbell, so the lookups below always find an
 * entry.
 */
export const kindOf = (exerciseId: string): ExerciseKind =>
  findStrengthExercise(exerciseId)?.kind ?? 'barbell';

/**
 * True for 'weighted_bodyweight' as well as 'bodyweight', since both end in the same word.
 */
export const isBodyweightStrengthExercise = (exerciseId: string) => kindOf(exerciseId).endsWith('bodyweight');

export const getLoadInputLabel = (exerciseId: string) => LOAD_INPUTS[kindOf(exerciseId)].label;

export const getLoadPlaceholder = (exerciseId: string) => LOAD_INPUTS[kindOf(exerciseId)].placeholder;

/** A number as it stands in a field. */
export const inputValue = (value: number | null | undefined) => String(value ?? '').replace('.', ',');

/** On the body no extra weight is a load too; a bar or a dumbbell must weigh something. */
export function isLoadEnough(kind: string | null, loadKg: number | null): boolean {
  // Passes even with a null load, as there is nothing to enter.
  if (kind === 'bodyweight') return true;
  // A load of 0 passes for 'weighted_bodyweight' and fails for a barbell; null fails for both.
  return loadKg !== null && (kind === 'weighted_bodyweight' ? loadKg >= 0 : loadKg > 0);
}

/**
 * Null counts as 0, and the margin keeps a rounding remainder such as 0.0004 from being shown as
 * extra weight.
 */
const hasExtra = (extraKg: number | null): extraKg is number => Math.abs(extraKg ?? 0) > 0.001;

const scopeOf = (kind: ExerciseKind) => (kind === 'dumbbell' ? 'на гантель' : 'общий вес');

/**
 * A barbell level of 95 kg and 5 reps gives "95 кг общий вес × 5 повт."; a missing level gives an
 * empty string.
 */
export function getLevelText(
  level: Pick<StrengthLevel, 'weight_kg' | 'extra_weight_kg' | 'reps'> | null | undefined,
  exerciseId: string,
): string {
  if (!level) return '';
  const { weight_kg: kg, extra_weight_kg: extraKg, reps } = level;
  const kind = kindOf(exerciseId);
  // Starts with a space so that it can be appended to a load; missing or zero reps add nothing.
  const times = reps && reps > 0 ? ` × ${Math.round(reps)} повт.` : '';
  if (kind === 'bodyweight') return `свой вес${times}`;
  if (kind === 'weighted_bodyweight') {
    return (hasExtra(extraKg) ? `+${formatNumber(extraKg)} кг` : 'без доп. веса') + times;
  }
  // Without a weight only the reps are left, and the trim takes off their leading space.
  return kg && kg > 0 ? `${formatNumber(kg)} кг ${scopeOf(kind)}${times}` : times.trim();
}

export interface PlannedLoad {
  planned_weight_kg: number | null;
  planned_extra_weight_kg: number | null;
  planned_load_label: string;
}

/**
 * A label that came with the set wins over its figures; they are worded here only when it is
 * empty.
 */
export function getPlannedLoadText(set: PlannedLoad, exerciseId: string): string {
  const { planned_weight_kg: kg, planned_extra_weight_kg: extraKg } = set;
  const kind = kindOf(exerciseId);
  if (set.planned_load_label) return set.planned_load_label;
  if (kind === 'bodyweight') return 'свой вес';
  if (kind === 'weighted_bodyweight') return hasExtra(extraKg) ? `+${extraKg} кг доп. веса` : 'без доп. веса';
  return kg === null ? 'вес подбирается' : `${kg} кг ${scopeOf(kind)}`;
}
