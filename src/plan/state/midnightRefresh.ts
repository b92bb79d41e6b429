/*
 * Moves the tab on to the new day while it stays open. It waits for the phone's midnight, asks for
 * the plan in the background, and asks again after growing pauses while no answer comes or the
 * service's day stands still. All waits share one timer, so a new one replaces the last. Once the
 * plan is accepted it raises midnightCount, and reloads the family's week if the day has advanced.
 */
import { clock, MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { localToday } from '@/lib/localDay';
import { getPlanStoreState } from '@/lib/planStore/planStore';
import { personalPlanMutationStoreQuery } from '@/lib/planStore/planStoreQuery';
import { appState } from '@/platform/appState';
import type { FamilyWeekLoader } from './familyWeekLoader';
import type { RefreshPlan } from './planLoader';
import type { ApplyPlan } from './planPainter';
import type { PlanTabStore } from './planTabStore';
import { exactServerDayYmd, serverDayAdvanced } from './serverDay';
import { planStorePayloadForDisplay } from './storedPlan';

/**
 * Pauses between checks, not times since midnight: together 231 minutes. After the last one the
 * next midnight is awaited.
 */
const RECHECK_DELAYS_MS = [1, 5, 15, 30, 60, 120].map((minutes) => minutes * MINUTE_MS);

/** Asks for the plan after the phone's midnight, and again until the service, which may lie further west, has a new day. */
export function scheduleMidnightRefresh(
  tab: PlanTabStore,
  refreshPlan: RefreshPlan,
  applyInstantPlanToScreen: ApplyPlan,
  family: FamilyWeekLoader,
) {
  /** Without an answer, the stored plan has the new day too. */
  function showStoredPlan() {
    const query = personalPlanMutationStoreQuery(tab.get().activePlanUserId);
    void applyInstantPlanToScreen(planStorePayloadForDisplay(getPlanStoreState(query)));
  }

  function follow() {
    let isAlive = true;
    let timer: ReturnType<typeof setTimeout>;

    function checkAfter(delayMs: number, ...args: Parameters<typeof check>) {
      clearTimeout(timer);
      timer = setTimeout(() => void check(...args), delayMs);
    }

    const awaitMidnight = () => checkAfter(untilAfterMidnightMs(), 0);

    function scheduleServerDayBoundaryRecheck(rechecksDone: number, notedDay: string) {
      const delayMs = RECHECK_DELAYS_MS[rechecksDone];
      if (delayMs) checkAfter(delayMs, rechecksDone + 1, notedDay);
      else awaitMidnight();
    }

    // The day is noted as the check starts, before the answer can paint a new one. Rechecks pass
    // the first noted day on, so they still compare with the day before midnight.
    async function check(rechecksDone: number, notedDay = exactServerDayYmd(tab.get().confirmableYmd)) {
      const plan = await refreshPlan({ background: true, isAlive: () => isAlive }).catch(() => null);
      if (!isAlive) return;
      if (!plan) showStoredPlan();
      const hasAdvanced = serverDayAdvanced(notedDay, tab.get().confirmableYmd);
      if (!plan || (notedDay && !hasAdvanced))
        return scheduleServerDayBoundaryRecheck(rechecksDone, notedDay);

      awaitMidnight();
      tab.set({ midnightCount: tab.get().midnightCount + 1 });
      if (hasAdvanced) void family.loadFamilyWeekPlan({ background: true, compact: true, force: true });
    }

    awaitMidnight();
    // A phone that sleeps holds its timers back, and would show yesterday as today in the morning.
    const stopListening = appState.subscribe((isActive) => {
      // Dates as YYYY-MM-DD sort as text. An empty date sorts before any day and so asks for the
      // plan too.
      if (isActive && tab.get().confirmableYmd < localToday()) void check(0);
    });
    return () => {
      // Clearing the timer is not enough: a check still awaiting its answer would set another.
      isAlive = false;
      clearTimeout(timer);
      stopListening();
    };
  }

  // Watches the member's id and not the plan itself, so that a fresh plan of the same member does
  // not restart the rechecks.
  tab.watch(
    ({ apiPlan, profile }) => [apiPlan?.user_id, profile],
    ({ apiPlan, profile }) => (apiPlan?.user_id && profile ? follow() : undefined),
  );
}

function untilAfterMidnightMs(): number {
  const now = new Date(clock.now());
  // Local time, two seconds past midnight. Date carries the extra day over, so 31 March gives 1
  // April; at 23:00:00 the wait is 3,602,000 ms.
  const afterMidnight = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1, 0, 0, 2);
  return Math.max(SECOND_MS, afterMidnight.getTime() - now.getTime());
}
