import type { PlanTabStore } from '../state/planTabStore';
import { createFutureFamilyWeek, type FutureFamilyWeekDisplay } from './futureFamilyWeek';
import { type FamilyContext, familyContextOf, isLastCurrentDay, strategyOfPlan } from './futureWeekInputs';

/** Feeds the family's coming week from the tab. Gives the function that reads what it has to show. */
export function attachFutureFamilyWeek(
  tab: PlanTabStore,
  onChange: () => void,
): () => FutureFamilyWeekDisplay {
  const future = createFutureFamilyWeek();
  let family: FamilyContext | null = null;
  let notedPullStartedAt = 0;
  let manualRefreshRequestedAt = 0;

  tab.onClear(() => {
    family = null;
    manualRefreshRequestedAt = 0;
  });

  tab.watch(
    () => [],
    () => {
      const unsubscribe = future.subscribe(onChange);
      return () => {
        unsubscribe();
        future.stop();
      };
    },
  );

  tab.watch(
    (state) => [state.apiPlan, state.familyState, state.familyWeek, state.lastPullStartedAt],
    (state) => {
      // A check that failed says nothing about the family, and it fails when the stored week is needed most.
      if (state.familyState) family = familyContextOf(state);
      const { confirmableYmd: todayYmd, lastPullStartedAt } = state;
      // Nor does a plan that is missing for a moment say which day it is.
      if (!family || !todayYmd) return future.stop();

      if (lastPullStartedAt !== notedPullStartedAt && isLastCurrentDay(family, todayYmd))
        manualRefreshRequestedAt = lastPullStartedAt;
      notedPullStartedAt = lastPullStartedAt;

      const causes = { ...strategyOfPlan(state.apiPlan), manualRefreshRequestedAt };
      future.update({ ...family, ...causes, todayYmd, currentFamilyPlan: state.familyWeek });
    },
  );

  return future.get;
}
