/** On the last day of a personal week, loads the next one into the plan: once, and again when a newer plan lacks it. */
import { API_BASE } from '@/lib/api/apiAccess';
import { errorFields, log } from '@/lib/log';
import { hasDaysInMode, nextWeekPlanStrategyMode, nextWeekTransitionOf } from '@/lib/plan/nextWeekPlan';
import { prefetchCanonicalNextWeekPlan } from '@/lib/plan/nextWeekPrefetch';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { readPath, readRecord, readText } from '@/lib/read';
import type { ApplyPlan } from '../state/planPainter';
import type { PlanTabStore } from '../state/planTabStore';

/** Names the next week that this plan calls for. */
export function nextWeekKeyOf(plan: PlanPayload | null): string {
  const { week_end_ymd, has_current_weekly_unlock } = readRecord(plan?.week_transition);
  const mode = nextWeekPlanStrategyMode(nextWeekTransitionOf(plan));
  return [plan?.user_id, plan?.week_index, week_end_ymd, mode, has_current_weekly_unlock === true].join('|');
}

export function attachNextWeekLoader(tab: PlanTabStore, applyInstantPlanToScreen: ApplyPlan) {
  let startedKey = '';
  let isLoading = false;
  /** Nothing is shown of it. It stops further loads until the strategy, the week or the day changes. */
  let hasFailed = false;

  function startOver() {
    startedKey = '';
    hasFailed = false;
  }

  function loadIfDue() {
    const state = tab.get();
    const { apiPlan: plan } = state;
    if (!plan) return;
    if (hasDaysInMode(plan.next_week_plan, nextWeekPlanStrategyMode(nextWeekTransitionOf(plan)))) {
      // The service sends its plans without the next week, so the next one to arrive needs it loaded again.
      startedKey = '';
      return;
    }

    const eatsAlone = state.familyState !== null && !state.isFamilyView;
    const isDue = eatsAlone && state.profile && readPath(plan, 'week_transition.is_last_day') === true;
    if (!isDue || isLoading || hasFailed || startedKey === nextWeekKeyOf(plan)) return;
    startedKey = nextWeekKeyOf(plan);
    void loadNextWeekPlan(plan);
  }

  async function loadNextWeekPlan(plan: PlanPayload) {
    const isSameAccount = tab.holdAccount();
    const { profile, strengthGoal } = tab.get();
    const transition = nextWeekTransitionOf(plan);
    isLoading = true;
    try {
      const withNextWeek = await prefetchCanonicalNextWeekPlan({
        baseUrl: API_BASE,
        profile,
        userId: readText(plan.user_id),
        targetWeekIndex: readRecord(transition).week_index ?? Number(plan.week_index ?? 0) + 1,
        transition,
        strengthGoal,
      });
      if (withNextWeek && isSameAccount()) await show(withNextWeek);
    } catch (error) {
      log.warn('The next week was not loaded', errorFields(error));
      // The failure of a load for a strategy that is gone must not hold back the load for the new one.
      if (isSameAccount()) hasFailed = startedKey !== '';
    }
    if (!isSameAccount()) return;
    isLoading = false;
    loadIfDue();
  }

  async function show(withNextWeek: PlanPayload) {
    const before = tab.get().apiPlan;
    await applyInstantPlanToScreen(withNextWeek);
    // A newer plan may have overtaken this one on its way to the screen, and then lacks the week in its turn.
    if (tab.get().apiPlan !== before) startedKey = '';
  }

  tab.onClear(() => {
    startOver();
    isLoading = false;
  });

  tab.watch(({ apiPlan, midnightCount }) => {
    const { strategy_mode, week_index } = readRecord(nextWeekTransitionOf(apiPlan));
    return [strategy_mode, week_index, midnightCount];
  }, startOver);

  tab.watch((state) => [state.apiPlan, state.profile, state.familyState, state.midnightCount], loadIfDue);
}
