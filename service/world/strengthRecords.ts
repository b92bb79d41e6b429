/*
 * Turns a member's strength goal, running assessment and latest progress into the flat records
 * that answers carry. goalAnswer joins goalRecord, the goal itself, with resolvedState, what the
 * app should show next; assessmentRecord describes a scheduled check on its own. entryState picks
 * one state, and ENTRIES gives the action and the Russian text that go with it. Nothing here
 * assigns to the goal or the assessment.
 */
import type { Member } from './member';
import {
  blankGoal,
  isAchieved,
  loadField,
  manualLevel,
  STRENGTH_EXERCISES,
  strengthOf,
  workingLevel,
  type Assessment,
  type Goal,
} from './strength';
import { latestProgress } from './strengthProgress';

const RESOLVED_STATE_VERSION = 'strength_resolved_state_v1';
/**
 * Compared with the goal's reps for pull-ups alone: a goal of 15 counts as endurance, one of 14 as
 * strength.
 */
const ENDURANCE_FROM_REPS = 15;
export const MIN_VALID_SETS = 2;

const ENTRIES = {
  setup_required: ['setup', 'Выберите упражнение и цель.'],
  disabled: ['setup', 'Силовая цель выключена.'],
  assessment_required: ['setup', 'Сначала определим ваш уровень.'],
  assessment_active: ['assessment', 'Проверка уровня назначена. По ней подберём рабочую нагрузку.'],
  ready: ['goal', 'Рабочие подходы рассчитаны от вашего уровня.'],
  achieved: ['goal', 'Цель достигнута. Можно поставить новую.'],
} as const;

const LOAD_HELP = {
  barbell: 'Указывайте вес вместе с грифом.',
  dumbbell: 'Указывайте вес одной гантели.',
  bodyweight: null,
  weighted_bodyweight: 'Указывайте только вес отягощения.',
};

/**
 * The order of the checks decides. A disabled goal hides a running assessment, and a running
 * assessment hides a level that is already known. Only a goal that is enabled, has a working level
 * and has no assessment can be ready or achieved.
 */
function entryState(member: Member): keyof typeof ENTRIES {
  const { goal, assessment } = strengthOf(member);
  if (!goal) return 'setup_required';
  if (!goal.enabled) return 'disabled';
  if (assessment) return 'assessment_active';
  if (!workingLevel(goal)) return 'assessment_required';
  return isAchieved(goal) ? 'achieved' : 'ready';
}

/**
 * A member without a goal still gets a full record, built from a blank goal and marked by
 * `configured: false`.
 */
export function goalRecord(member: Member) {
  const saved = strengthOf(member).goal;
  const goal = saved ?? blankGoal(member.createdAt);
  // These two are taken out so that the spread below does not pass them on as they are; their
  // contents return as the flat `verified_` fields and `achieved_at`.
  const { verified, reachedAt, ...input } = goal;
  const isEndurance = goal.exercise_id === 'pullup' && (goal.goal_reps ?? 0) >= ENDURANCE_FROM_REPS;
  // Being disabled outweighs being achieved in `status`, but `achieved_at` is filled in either
  // way.
  const statusWhenEnabled = isAchieved(goal) ? 'achieved' : 'active';
  return {
    ...input,
    configured: saved !== null,
    goal_type: isEndurance ? 'repetition_endurance' : 'max_strength',
    metric_type: isEndurance ? 'single_set_clean_reps' : 'load_reps',
    status: goal.enabled ? statusWhenEnabled : 'disabled',
    strategy_version: saved && 'strength_strategy_v1',
    achieved_at: isAchieved(goal) ? (reachedAt ?? verified?.at) : null,
    verified_weight_kg: verified?.level.weight_kg ?? null,
    verified_extra_weight_kg: verified?.level.extra_weight_kg ?? null,
    verified_reps: verified?.level.reps ?? null,
    verified_body_weight_kg: verified?.bodyWeightKg ?? null,
    verified_at: verified?.at ?? null,
    verified_source: verified && 'strength_assessment',
    verified_checkin_day_ymd: verified?.day ?? null,
  };
}

/**
 * Used only when there is no check-in to name. A verified level comes before one the member has
 * stated.
 */
function stateSource(goal: Goal) {
  if (goal.verified) return 'latest_checkin';
  return goal.knows_current_level ? 'manual_goal' : 'unknown';
}

export function resolvedState(member: Member) {
  const goal = strengthOf(member).goal ?? blankGoal(member.createdAt);
  const state = entryState(member);
  const [action, explanation] = ENTRIES[state];
  // Without progress both names are undefined, and each field below falls back by itself: the
  // observed level to the verified one, the recommended level to the working level.
  const { checkin, interpretation } = latestProgress(member) ?? {};
  return {
    entry: { version: 'strength_entry_v1', state, action },
    version: RESOLVED_STATE_VERSION,
    exercise_id: goal.exercise_id,
    exercise_title: STRENGTH_EXERCISES[goal.exercise_id].title,
    state_source: checkin ? 'latest_checkin' : stateSource(goal),
    manual_current_level: manualLevel(goal),
    observed_level: interpretation?.inferred_level ?? goal.verified?.level ?? null,
    recommended_next_level: interpretation?.next_level ?? workingLevel(goal),
    latest_checkin: checkin ?? null,
    progress_interpretation: interpretation ?? null,
    strategy: null,
    explanation_ru: explanation,
  };
}

export function assessmentRecord(assessment: Assessment | null) {
  if (!assessment) return null;
  const { title, kind } = STRENGTH_EXERCISES[assessment.exerciseId];
  // Decides both basis and target: an exercise with a load field is checked at five reps, one
  // without it by clean reps and no target.
  const hasLoad = loadField(assessment.exerciseId) !== null;
  return {
    assessment_id: assessment.id,
    exercise_id: assessment.exerciseId,
    exercise_title: title,
    exercise_kind: kind,
    scheduled_ymd: assessment.scheduledDay,
    status: assessment.status,
    basis: hasLoad ? 'load_reps' : 'clean_reps',
    required_sets: 3,
    min_valid_sets: MIN_VALID_SETS,
    target_reps: hasLoad ? 5 : null,
    rest_seconds: 180,
    hint: 'Разомнитесь и сделайте три ровных подхода с запасом в 1–2 повторения.',
    safety: 'Не работайте до отказа. При боли остановитесь.',
    load_help: LOAD_HELP[kind],
    result: null,
    completed_ymd: null,
  };
}

/** What every answer about the goal begins with. */
export function goalAnswer(member: Member) {
  return {
    ok: true,
    goal: goalRecord(member),
    resolved_state_version: RESOLVED_STATE_VERSION,
    resolved_state: resolvedState(member),
  };
}
