import type { FutureFamilyWeekIdentity } from './futureWeekIdentity';

export type FutureWeekLoadTrigger =
  'tab_focus' | 'store_hydration' | 'weekly_checkin_applied' | 'manual_refresh' | 'current_week_transition';

export interface LoadQuestion {
  trigger: FutureWeekLoadTrigger;
  isLastCurrentDay: boolean;
  hasCompatibleSnapshot: boolean;
  requestInFlight: boolean;
  activeIdentity: FutureFamilyWeekIdentity | null;
}

/** The service is asked on the week's last day only, and for a week already held only with a cause. */
export function shouldStartFutureFamilyNetworkLoad(question: LoadQuestion): boolean {
  const { trigger } = question;
  if (trigger === 'tab_focus' || trigger === 'store_hydration') return false;
  if (!question.isLastCurrentDay || !question.activeIdentity || question.requestInFlight) return false;
  return trigger !== 'current_week_transition' || !question.hasCompatibleSnapshot;
}
