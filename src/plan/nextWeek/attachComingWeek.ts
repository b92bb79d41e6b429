/** The week after the current one, the member's own or the family's, as the tab shows it. */
import { memoize } from '@/lib/memoize';
import { attachFutureFamilyWeek } from '../futureFamilyWeek/attachFutureFamilyWeek';
import type { ApplyPlan } from '../state/planPainter';
import { type ComingWeek, type DayRow, NO_COMING_WEEK } from '../state/planTabState';
import type { PlanTabStore } from '../state/planTabStore';
import { attachNextWeekLoader, nextWeekKeyOf } from './nextWeekLoader';
import { nextWeekRowsOf } from './nextWeekRows';

export function attachComingWeek(tab: PlanTabStore, applyInstantPlanToScreen: ApplyPlan) {
  const ownRowsOf = memoize(nextWeekRowsOf);
  const comingWeekOf = memoize(
    (rows: DayRow[], isPromoted: boolean, currentWeekAcknowledged: boolean): ComingWeek => ({
      rows,
      isPromoted,
      currentWeekAcknowledged,
    }),
  );
  let lastShown: { key: string; nextWeek: unknown } | null = null;

  function ownRows(): DayRow[] {
    const state = tab.get();
    const { apiPlan } = state;
    const key = nextWeekKeyOf(apiPlan);
    // A newer plan comes without the next week. The days stay where they are while it is loaded again.
    const nextWeek = apiPlan?.next_week_plan ?? (lastShown?.key === key ? lastShown.nextWeek : null);
    lastShown = { key, nextWeek };
    if (!nextWeek || state.isFamilyView) return NO_COMING_WEEK.rows;
    return ownRowsOf(nextWeek, apiPlan?.week_index, state.familyState === null);
  }

  function show() {
    const { rows, status, currentWeekAcknowledged } = familyWeek();
    const isPromoted = status === 'promoted_display_pending_current';
    tab.set({
      comingWeek: comingWeekOf(status === 'disabled' ? ownRows() : rows, isPromoted, currentWeekAcknowledged),
    });
  }

  const familyWeek = attachFutureFamilyWeek(tab, show);
  attachNextWeekLoader(tab, applyInstantPlanToScreen);
  tab.watch((state) => [state.apiPlan, state.familyState], show);
}
