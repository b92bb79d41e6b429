/** The member's next week, as it is kept inside the plan of the current one under `next_week_plan`. */
import { firstYmd, type PlanDay, todayGetWeek } from './planDay';
import { readList, readPath, readRecord, readText, readWholeNumber } from '../read';

const ADAPTIVE = 'adaptive_from_weekly_checkin';
/** The current strategy carries on until a weekly check-in says otherwise, so the week is only a preview. */
const CONSERVATIVE = 'conservative_continuation';

type NextWeekStrategyMode = typeof ADAPTIVE | typeof CONSERVATIVE;

export type ScheduledNextWeekPlan = {
  week_index: number;
  week_start_ymd: string;
  week_plan: PlanDay[];
  state: 'scheduled';
  canonical: true;
  readonly: false;
  confirmable_from_ymd: string;
  strategy_mode: NextWeekStrategyMode;
  plan_revision_id: string | null;
  source: 'canonical_target_week_plan';
  reason_codes: unknown[];
};

/** What the service says of the week after this plan's. */
export function nextWeekTransitionOf(plan: unknown): unknown {
  return readPath(plan, 'week_transition.next_week_plan');
}

/** Of a next week, of a transition, or of the mode's own text. */
export function nextWeekPlanStrategyMode(value: unknown): NextWeekStrategyMode {
  const mode = typeof value === 'string' ? value : readRecord(value).strategy_mode;
  return readText(mode) === ADAPTIVE ? ADAPTIVE : CONSERVATIVE;
}

export function hasDaysInMode(nextWeek: unknown, mode: NextWeekStrategyMode): boolean {
  return readList(readRecord(nextWeek).week_plan).length > 0 && nextWeekPlanStrategyMode(nextWeek) === mode;
}

export function isConservativeNextWeekPlan(nextWeek: unknown): boolean {
  return readRecord(nextWeek).canonical === true && hasDaysInMode(nextWeek, CONSERVATIVE);
}

/** Throws when the service's plan of that week has no days, or names no week. */
export function buildScheduledNextWeekPlan(loaded: {
  targetPlan: unknown;
  transition?: unknown;
  requestedWeekIndex?: number;
}): ScheduledNextWeekPlan {
  const target = readRecord(loaded.targetPlan);
  const transition = readRecord(loaded.transition);
  const days = todayGetWeek(target);
  if (days.length === 0) throw new Error('canonical_next_week_plan_empty');
  const weekIndex = readWholeNumber(target.week_index ?? loaded.requestedWeekIndex ?? transition.week_index);
  if (weekIndex === null) throw new Error('canonical_next_week_index_invalid');

  const weekStart = firstYmd(target.week_start_ymd, transition.week_start_ymd);
  return {
    week_index: weekIndex,
    week_start_ymd: weekStart,
    week_plan: days,
    state: 'scheduled',
    canonical: true,
    readonly: false,
    confirmable_from_ymd: weekStart,
    strategy_mode: nextWeekPlanStrategyMode(transition),
    plan_revision_id: readText(readPath(target, 'plan_revision.id')) || null,
    source: 'canonical_target_week_plan',
    reason_codes: [...readList(transition.reason_codes), 'canonical_target_week_loaded'],
  };
}
