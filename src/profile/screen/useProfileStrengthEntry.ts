import { router } from 'expo-router';
import { useState } from 'react';
import { createNewestRun } from '@/lib/newestRun';
import { strengthGoalRoute } from '@/lib/strength/strengthEntry';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import { getStrengthGoal } from '@/lib/strength/strengthGoalStore';
import { useLatest } from '@/ui/useLatest';

export function useProfileStrengthEntry() {
  const [goal, setGoal] = useState<StrengthGoal | null>(null);
  const [loads] = useState(createNewestRun);

  const refreshStrengthGoalStatus = useLatest(async () => {
    const run = loads.begin();
    const loaded = await getStrengthGoal().catch(() => null);
    if (run.isCurrent()) setGoal(loaded);
  });

  return {
    /** Null while it is unknown. */
    strengthGoalConfigured: goal && goal.configured,
    refreshStrengthGoalStatus,
    openStrengthSettings: useLatest(() => router.push(strengthGoalRoute(goal))),
  };
}
