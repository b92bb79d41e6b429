import { isRecord, type JsonRecord, readLenientNumber, readRecord } from '../read';
import { filledTextOrNull, recordOrNull } from './nullableFields';

const ENTRY_VERSION = 'strength_entry_v1';

const ENTRIES = [
  { state: 'setup_required', action: 'setup' },
  { state: 'assessment_required', action: 'setup' },
  { state: 'assessment_active', action: 'assessment' },
  { state: 'ready', action: 'goal' },
  { state: 'paused', action: 'setup' },
  { state: 'disabled', action: 'setup' },
  { state: 'achieved', action: 'goal' },
] as const;

/** The service's word on which strength screen comes next. */
export type StrengthEntry = { version: typeof ENTRY_VERSION } & (typeof ENTRIES)[number];

export interface StrengthLevel {
  load_scope: string | null;
  weight_kg: number | null;
  extra_weight_kg: number | null;
  reps: number | null;
  planned_reps: number | null;
  source: string | null;
}

/** The service's reading of a goal: what to show and do next. */
export interface StrengthResolvedState {
  entry: StrengthEntry | null;
  version: string | null;
  exercise_id: string | null;
  exercise_title: string | null;
  state_source: string | null;
  manual_current_level: StrengthLevel | null;
  observed_level: StrengthLevel | null;
  recommended_next_level: StrengthLevel | null;
  latest_checkin: JsonRecord | null;
  progress_interpretation: JsonRecord | null;
  strategy: JsonRecord | null;
  explanation_ru: string | null;
}

export function normalizeStrengthResolvedState(input: unknown): StrengthResolvedState | null {
  if (!isRecord(input)) return null;
  return {
    entry: readEntry(input.entry),
    version: filledTextOrNull(input.version),
    exercise_id: filledTextOrNull(input.exercise_id),
    exercise_title: filledTextOrNull(input.exercise_title),
    state_source: filledTextOrNull(input.state_source),
    manual_current_level: readLevel(input.manual_current_level),
    observed_level: readLevel(input.observed_level),
    recommended_next_level: readLevel(input.recommended_next_level),
    latest_checkin: recordOrNull(input.latest_checkin),
    progress_interpretation: recordOrNull(input.progress_interpretation),
    strategy: recordOrNull(input.strategy),
    explanation_ru: filledTextOrNull(input.explanation_ru),
  };
}

function readEntry(value: unknown): StrengthEntry | null {
  const { version, state, action } = readRecord(value);
  const pair = ENTRIES.find((entry) => entry.state === state && entry.action === action);
  return pair && version === ENTRY_VERSION ? { version, ...pair } : null;
}

export function readLevel(value: unknown): StrengthLevel | null {
  const input = readRecord(value);
  const level = {
    load_scope: filledTextOrNull(input.load_scope),
    weight_kg: readLenientNumber(input.weight_kg),
    extra_weight_kg: readLenientNumber(input.extra_weight_kg),
    reps: readLenientNumber(input.reps),
    planned_reps: readLenientNumber(input.planned_reps),
    source: filledTextOrNull(input.source),
  };
  return (level.reps ?? level.weight_kg ?? level.extra_weight_kg) === null ? null : level;
}
