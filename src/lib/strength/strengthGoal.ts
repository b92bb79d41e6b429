import { clock } from '../clock';
import { type JsonRecord, readLenientNumber, readRecord } from '../read';
import { dayOrNull, filledTextOrNull, textOrNull } from './nullableFields';
import { normalizeStrengthAssessment, type StrengthAssessment } from './strengthAssessment';
import { findStrengthExercise, STRENGTH_EXERCISES, type StrengthExerciseId } from './strengthExercises';
import { normalizeStrengthResolvedState, type StrengthResolvedState } from './strengthResolvedState';

const GOAL_TYPES = ['max_strength', 'repetition_endurance'] as const;
const METRIC_TYPES = ['load_reps', 'single_set_clean_reps'] as const;
const STATUSES = ['active', 'achieved', 'paused', 'disabled'] as const;
const ENDURANCE_FROM_REPS = 15;

/** What the member decides; the service derives the rest of a goal. */
export interface StrengthGoalFields {
  enabled: boolean;
  exercise_id: StrengthExerciseId;
  knows_current_level: boolean;
  current_weight_kg: number | null;
  current_extra_weight_kg: number | null;
  current_reps: number | null;
  goal_weight_kg: number | null;
  goal_extra_weight_kg: number | null;
  goal_reps: number | null;
}

export interface StrengthGoal extends StrengthGoalFields {
  configured: boolean;
  goal_type: (typeof GOAL_TYPES)[number];
  metric_type: (typeof METRIC_TYPES)[number];
  status: (typeof STATUSES)[number];
  strategy_version: string | null;
  achieved_at: string | null;
  verified_weight_kg: number | null;
  verified_extra_weight_kg: number | null;
  verified_reps: number | null;
  verified_body_weight_kg: number | null;
  verified_at: string | null;
  verified_source: string | null;
  verified_checkin_day_ymd: string | null;
  updated_at: string;
  resolved_state_version: string | null;
  resolved_state: StrengthResolvedState | null;
  active_assessment: StrengthAssessment | null;
}

export function defaultStrengthGoal(): StrengthGoal {
  return normalizeStrengthGoal({});
}

export function normalizeStrengthGoal(value: unknown): StrengthGoal {
  const input = readRecord(value);
  const fields = readGoalFields(input);
  const hasReps = (readLenientNumber(input.goal_reps) ?? readLenientNumber(input.current_reps)) !== null;
  const goalType = oneOf(GOAL_TYPES, input.goal_type) ?? impliedGoalType(fields);

  return {
    configured: input.configured === true || input.exists === true || fields.enabled || hasReps,
    ...fields,
    goal_type: goalType,
    metric_type:
      oneOf(METRIC_TYPES, input.metric_type) ??
      (goalType === 'repetition_endurance' ? 'single_set_clean_reps' : 'load_reps'),
    status: oneOf(STATUSES, input.status) ?? (fields.enabled ? 'active' : 'disabled'),
    strategy_version: textOrNull(input.strategy_version),
    achieved_at: textOrNull(input.achieved_at),
    verified_weight_kg: readLenientNumber(input.verified_weight_kg),
    verified_extra_weight_kg: readLenientNumber(input.verified_extra_weight_kg),
    verified_reps: readLenientNumber(input.verified_reps),
    verified_body_weight_kg: readLenientNumber(input.verified_body_weight_kg),
    verified_at: textOrNull(input.verified_at),
    verified_source: textOrNull(input.verified_source),
    verified_checkin_day_ymd: dayOrNull(input.verified_checkin_day_ymd),
    updated_at: filledTextOrNull(input.updated_at) ?? clock.nowIso(),
    resolved_state_version: filledTextOrNull(input.resolved_state_version),
    resolved_state: normalizeStrengthResolvedState(input.resolved_state),
    active_assessment: normalizeStrengthAssessment(input.active_assessment),
  };
}

/** Whether the member has entered anything, so that the goal is worth sending to the service. */
export function isMeaningfulStrengthGoal(goal: StrengthGoal): boolean {
  // An enabled goal and one with repetitions count as configured already.
  const loads = [
    goal.current_weight_kg,
    goal.current_extra_weight_kg,
    goal.goal_weight_kg,
    goal.goal_extra_weight_kg,
  ];
  return goal.configured || loads.some((load) => load !== null);
}

function readGoalFields(input: JsonRecord): StrengthGoalFields {
  const enabled = input.enabled === true;
  const exercise = findStrengthExercise(input.exercise_id) ?? STRENGTH_EXERCISES[0];
  const statesKnowledge = typeof input.knows_current_level === 'boolean';
  const isPlaceholder =
    !statesKnowledge && !enabled && exercise.id === 'bench_barbell' && hasSampleLevels(input);
  const level = (name: string) => (isPlaceholder ? null : readLenientNumber(input[name]));

  const hasLoad = (level('current_weight_kg') ?? level('current_extra_weight_kg')) !== null;
  const knowsLevel = statesKnowledge
    ? input.knows_current_level === true
    : level('current_reps') !== null && (exercise.kind === 'bodyweight' || hasLoad);
  const currentLevel = (name: string) => (knowsLevel ? level(name) : null);

  return {
    enabled,
    exercise_id: exercise.id,
    knows_current_level: knowsLevel,
    current_weight_kg: currentLevel('current_weight_kg'),
    current_extra_weight_kg: currentLevel('current_extra_weight_kg'),
    current_reps: currentLevel('current_reps'),
    goal_weight_kg: level('goal_weight_kg'),
    goal_extra_weight_kg: level('goal_extra_weight_kg'),
    goal_reps: level('goal_reps'),
  };
}

/** From 60 kg × 5 to 100 kg × 10: the figures of a goal that nobody has filled in, not the member's own. */
function hasSampleLevels(input: JsonRecord): boolean {
  const sample = { current_weight_kg: 60, current_reps: 5, goal_weight_kg: 100, goal_reps: 10 };
  return Object.entries(sample).every(([name, figure]) => readLenientNumber(input[name]) === figure);
}

function impliedGoalType({ exercise_id, goal_reps }: StrengthGoalFields): StrengthGoal['goal_type'] {
  const isEndurance = exercise_id === 'pullup' && (goal_reps ?? 0) >= ENDURANCE_FROM_REPS;
  return isEndurance ? 'repetition_endurance' : 'max_strength';
}

function oneOf<Choice>(choices: readonly Choice[], value: unknown): Choice | undefined {
  return choices.find((choice) => choice === value);
}
