/*
 * Turns the typed text of a level check into what is judged and what is sent. Sets stay text while
 * they are edited; lackOf decides whether one counts and setsAsSent converts them all, both
 * reading numbers through numberOrNull and choosing by kindOfCheck.
 */
import { parseTypedNumber } from '@/lib/numbers';
import type { StrengthAssessment } from '@/lib/strength/strengthAssessment';
import type { StrengthAssessmentSet } from '@/lib/strength/strengthClient';
import { findStrengthExercise } from '@/lib/strength/strengthExercises';
import { DEFAULT_REST_SECONDS } from '../day/strengthRest';
import { isLoadEnough } from '../loads';

export interface SetEntry {
  weight: string;
  reps: string;
  reserve: string;
}

/**
 * The reserve starts at '2', so an untouched row is sent with 0 repetitions and a reserve of 2.
 */
export const blankSets = (count: number): SetEntry[] =>
  Array.from({ length: count }, () => ({ weight: '', reps: '', reserve: '2' }));

/** A check that names no kind has its exercise's: otherwise the typed load would never be sent. */
export const kindOfCheck = (check: StrengthAssessment) =>
  check.exercise_kind ?? findStrengthExercise(check.exercise_id)?.kind ?? null;

/**
 * A rest of 0 takes the default too, not just a missing one.
 */
export const restSecondsOf = (check: StrengthAssessment) => check.rest_seconds || DEFAULT_REST_SECONDS;

export function loadLabelOf(check: StrengthAssessment): string {
  const kind = kindOfCheck(check);
  if (kind === 'weighted_bodyweight') return 'Доп. вес, кг';
  return kind === 'dumbbell' ? 'Вес одной гантели, кг' : 'Общий вес, кг';
}

/**
 * Negative numbers become null like unreadable text; 0 passes.
 */
function numberOrNull(text: string): number | null {
  const number = parseTypedNumber(text);
  return number !== null && number >= 0 ? number : null;
}

/** What a set lacks to count; null when it counts. */
export function lackOf(check: StrengthAssessment, { reps, weight }: SetEntry): 'reps' | 'load' | null {
  // Both null and 0 are falsy here, so a typed '0' lacks repetitions just as a blank does.
  if (!numberOrNull(reps)) return 'reps';
  return isLoadEnough(kindOfCheck(check), numberOrNull(weight)) ? null : 'load';
}

/** Every row of the form, the untouched ones too. */
export function setsAsSent(check: StrengthAssessment, sets: SetEntry[]): StrengthAssessmentSet[] {
  const kind = kindOfCheck(check);
  return sets.map(({ weight, reps, reserve }, at) => ({
    set_number: at + 1,
    actual_weight_kg: kind === 'barbell' || kind === 'dumbbell' ? numberOrNull(weight) : null,
    actual_extra_weight_kg: kind === 'weighted_bodyweight' ? numberOrNull(weight) : null,
    actual_reps: numberOrNull(reps) ?? 0,
    reserve_reps: numberOrNull(reserve),
  }));
}
