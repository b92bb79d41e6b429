import { useEffect, useState } from 'react';
import type { PlanTabState } from '../state/planTabState';

const QUIET_FOR_MS = 1500;

/**
 * Every visit asks again whether the member has a family. While the last answer stands and the new one is not
 * overdue, the screen keeps quiet about it, or a card would push the days down and let them jump back each time.
 */
export function useQuietFamilyCheck(state: PlanTabState): PlanTabState {
  const isRechecking = state.familyStatus?.kind === 'family_check' && state.familyState !== null;
  const [isOverdue, setOverdue] = useState(false);

  useEffect(() => {
    if (!isRechecking) return;
    const timer = setTimeout(() => setOverdue(true), QUIET_FOR_MS);
    return () => {
      clearTimeout(timer);
      setOverdue(false);
    };
  }, [isRechecking]);

  return isRechecking && !isOverdue ? { ...state, familyStatus: null } : state;
}
