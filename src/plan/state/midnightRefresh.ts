import { localToday } from '@/lib/localDay';
import { hydratePlanStore } from '@/lib/planStore/planStore';
import { personalPlanMutationStoreQuery } from '@/lib/planStore/planStoreQuery';
import { watchDay } from '@/lib/watchDay';
import type { FamilyWeekLoader } from './familyWeekLoader';
import type { RefreshPlan } from './planLoader';
import type { ApplyPlan } from './planPainter';
import type { PlanTabStore } from './planTabStore';
import { planStorePayloadForDisplay } from './storedPlan';

/** Turns the tab to the new day, with the plan that the phone holds, and then asks the service for what it says of it. */
export function scheduleMidnightRefresh(
  tab: PlanTabStore,
  refreshPlan: RefreshPlan,
  applyInstantPlanToScreen: ApplyPlan,
  family: FamilyWeekLoader,
) {
  function follow() {
    let isAlive = true;

    async function turnDay() {
      if (tab.get().confirmableYmd === localToday()) return;
      const stored = await hydratePlanStore(personalPlanMutationStoreQuery(tab.get().activePlanUserId));
      if (!isAlive) return;
      tab.set({ confirmableYmd: localToday() });
      await applyInstantPlanToScreen(planStorePayloadForDisplay(stored));
      // A failure is shown on the tab, which tries again.
      await refreshPlan({ background: true, isAlive: () => isAlive }).catch(() => null);
      if (isAlive) void family.loadFamilyWeekPlan({ background: true, compact: true, force: true });
    }

    const stopWatching = watchDay(() => void turnDay());
    return () => {
      isAlive = false;
      stopWatching();
    };
  }

  tab.watch(
    ({ apiPlan, profile }) => [apiPlan?.user_id, profile],
    ({ apiPlan, profile }) => (apiPlan?.user_id && profile ? follow() : undefined),
  );
}
