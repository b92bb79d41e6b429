/** Which of the three strength screens opens, wherever the member comes from. */
import type { StrengthGoal } from './strengthGoal';
import type { StrengthEntry } from './strengthResolvedState';

type StrengthGoalAction = StrengthEntry['action'];

export interface StrengthGoalQuickAction {
  kind: StrengthGoalAction | 'loading';
  title: string;
  ready: boolean;
}

type FallbackRoute = '/' | '/plan' | '/profile';

interface ClosingRouter {
  canGoBack(): boolean;
  back(): void;
  replace(route: FallbackRoute): void;
}

const ROUTES = {
  setup: '/strength-setup',
  assessment: '/strength-assessment',
  goal: '/plan/strength',
} as const;
const OPEN_ASSESSMENT_STATUSES = ['scheduled', 'in_progress', 'needs_repeat'];
const PLAIN_TITLE = 'Силовая цель';

/** The service decides when it has sent an entry; otherwise the goal's own fields do. */
export function strengthGoalAction(goal: StrengthGoal | null): StrengthGoalAction {
  if (!goal) return 'setup';
  const state = goal.resolved_state;
  if (state?.entry) return state.entry.action;

  const hasTarget = goal.configured && (goal.goal_reps ?? 0) > 0;
  if (goal.status === 'achieved' && hasTarget) return 'goal';
  if (!goal.enabled || goal.status !== 'active') return 'setup';
  if (hasOpenAssessment(goal)) return 'assessment';

  const level = state?.manual_current_level ?? state?.observed_level;
  return hasTarget && (level?.reps ?? 0) > 0 ? 'goal' : 'setup';
}

export function strengthGoalRoute(goal: StrengthGoal | null) {
  return ROUTES[strengthGoalAction(goal)];
}

export function resolveStrengthGoalQuickAction({
  resolved,
  goal,
  activeTitle,
}: {
  /** Whether the read of the goal has ended. */
  resolved: boolean;
  goal: StrengthGoal | null;
  activeTitle?: string | null;
}): StrengthGoalQuickAction {
  if (!resolved) return { kind: 'loading', title: PLAIN_TITLE, ready: false };
  const kind = strengthGoalAction(goal);
  return { kind, title: quickActionTitle(kind, goal, activeTitle || PLAIN_TITLE), ready: true };
}

/** A screen opened by a link has nothing to go back to. */
export function closeStrengthScreen(router: ClosingRouter, fallback: FallbackRoute = '/profile') {
  if (router.canGoBack()) router.back();
  else router.replace(fallback);
}

function hasOpenAssessment({ active_assessment: check, exercise_id }: StrengthGoal): boolean {
  if (!check?.assessment_id) return false;
  return check.exercise_id === exercise_id && OPEN_ASSESSMENT_STATUSES.includes(check.status);
}

function quickActionTitle(kind: StrengthGoalAction, goal: StrengthGoal | null, activeTitle: string): string {
  const entryState = goal?.resolved_state?.entry?.state;
  if (entryState === 'achieved' || goal?.status === 'achieved') return 'Силовая цель достигнута';
  if (kind === 'assessment') return 'Проверочный день';
  if (kind === 'goal') return activeTitle;
  if (entryState === 'paused') return 'Силовая цель приостановлена';
  if (entryState === 'assessment_required') return 'Назначить проверку уровня';
  return 'Настроить силовую цель';
}
