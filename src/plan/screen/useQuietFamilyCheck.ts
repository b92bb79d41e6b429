import { useLasting } from '@/ui/useLasting';
import type { PlanTabState } from '../state/planTabState';

const QUIET_FOR_MS = 1500;

/**
 * Every visit asks again whether the member has a family. While the last answer stands and the new one is not
 * overdue, the screen keeps quiet about it, or a card would push the days down and let them jump back each time.
 */
export function useQuietFamilyCheck(state: PlanTabState): PlanTabState {
  const isRechecking = state.familyStatus?.kind === 'family_check' && state.familyState !== null;
  const isOverdue = useLasting(isRechecking, QUIET_FOR_MS);
  return isRechecking && !isOverdue ? { ...state, familyStatus: null } : state;
}
