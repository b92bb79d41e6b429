import { type JsonRecord, readLenientNumber, readRecord, readText } from '../read';
import { dayOrNull, recordOrNull, textOrNull } from './nullableFields';
import { findStrengthExercise, type StrengthExerciseId } from './strengthExercises';

/** A level check: a day of a few working sets from which the service confirms the member's level. */
export interface StrengthAssessment {
  assessment_id: string;
  exercise_id: StrengthExerciseId;
  exercise_title: string | null;
  exercise_kind: string | null;
  scheduled_ymd: string;
  basis: string;
  status: string;
  required_sets: number;
  min_valid_sets: number;
  target_reps: number | null;
  rest_seconds: number | null;
  hint: string | null;
  safety: string | null;
  load_help: string | null;
  result: JsonRecord | null;
  completed_ymd: string | null;
}

/** Null without an id, a known exercise or a day. */
export function normalizeStrengthAssessment(value: unknown): StrengthAssessment | null {
  const input = readRecord(value);
  const id = readText(input.assessment_id);
  const exercise = findStrengthExercise(input.exercise_id);
  const day = readText(input.scheduled_ymd).slice(0, 10);
  if (!id || !exercise || !day) return null;

  return {
    assessment_id: id,
    exercise_id: exercise.id,
    exercise_title: textOrNull(input.exercise_title),
    exercise_kind: textOrNull(input.exercise_kind),
    scheduled_ymd: day,
    basis: textOrNull(input.basis) ?? '',
    status: textOrNull(input.status) ?? 'scheduled',
    required_sets: readSetCount(input.required_sets),
    min_valid_sets: readSetCount(input.min_valid_sets),
    target_reps: readLenientNumber(input.target_reps),
    rest_seconds: readLenientNumber(input.rest_seconds),
    hint: textOrNull(input.hint),
    safety: textOrNull(input.safety),
    load_help: textOrNull(input.load_help),
    result: recordOrNull(input.result),
    completed_ymd: dayOrNull(input.completed_ymd),
  };
}

function readSetCount(value: unknown): number {
  return Math.max(1, Number(value) || 1);
}
