/**
 * The plan tab without its screen: one record, and the loaders that fill it and watch one another through it.
 *
 *   focus ─▶ stored plan ─▶ snapshot or GET /plan ─▶ painter (queued edits over it) ─▶ apiPlan ─┐
 *         └▶ family state ─▶ family week ───────────────────────────────────────────────────────┴▶ rows ─▶ food logs, open day
 */
import { clock } from '@/lib/clock';
import { errorFields, log } from '@/lib/log';
import { attachComingWeek } from '../nextWeek/attachComingWeek';
import { createDaySelection } from './daySelection';
import { followEditOutcomes } from './editOutcomes';
import { createFamilyStateLoader } from './familyStateLoader';
import { createFamilyWeekLoader } from './familyWeekLoader';
import { startPlanFocusLoad } from './focusLoad';
import { createFoodLogLoader } from './foodLogLoader';
import { scheduleMidnightRefresh } from './midnightRefresh';
import { watchFamilyWeekInvalidation } from './outdatedFamilyWeek';
import { createPlanLoader } from './planLoader';
import { paintPlans } from './planPainter';
import { ensurePlanStartYmd } from './planStartDate';
import type { PlanTabActions } from './planTabState';
import { createPlanTabStore } from './planTabStore';
import { createTrainingActions } from './trainingActions';
import { logDatesOf, personalRowsOf } from './weekRows';

/** Does nothing until it is opened. */
export function createPlanTab() {
  const tab = createPlanTabStore();
  const applyInstantPlanToScreen = paintPlans(tab);
  const refreshPlan = createPlanLoader(tab, applyInstantPlanToScreen);
  const { recallFamilyState, loadFamilyState } = createFamilyStateLoader(tab);
  const family = createFamilyWeekLoader(tab);
  const foodLogs = createFoodLogLoader(tab);
  watchFamilyWeekInvalidation(tab, family);
  followEditOutcomes(tab, refreshPlan);
  scheduleMidnightRefresh(tab, refreshPlan, applyInstantPlanToScreen, family);
  attachComingWeek(tab, applyInstantPlanToScreen);
  const { followLink, leaveEndedDay, ...dayActions } = createDaySelection(tab);
  let cancelFocusLoad: (() => void) | undefined;

  async function reloadEverything(isSameAccount: () => boolean) {
    const plan = await refreshPlan();
    const steps = [
      loadFamilyState,
      () => family.loadFamilyWeekPlan({ compact: true, force: true }),
      () => void family.loadFamilyWeekPlan({ background: true, force: true }),
      foodLogs.loadDayLog,
      () => foodLogs.loadNutritionWeekLogs(logDatesOf(personalRowsOf(plan)), 'screen_refresh'),
    ];
    for (const step of steps) if (isSameAccount()) await step();
  }

  async function refreshCurrentScreen() {
    if (tab.get().isRefreshing) return;
    const isSameAccount = tab.holdAccount();
    const lastPullStartedAt = clock.now();
    tab.set({ isRefreshing: true });
    await reloadEverything(isSameAccount).catch((error: unknown) =>
      log.warn('refreshCurrentScreen failed:', errorFields(error)),
    );
    if (isSameAccount()) tab.set({ isRefreshing: false, lastPullStartedAt });
  }

  async function retryFamily() {
    if (tab.get().familyStatus?.kind === 'family_check') await loadFamilyState();
    else await family.loadFamilyWeekPlan({ compact: true, force: true });
  }

  function blur() {
    cancelFocusLoad?.();
  }

  const actions: PlanTabActions = {
    refreshCurrentScreen,
    retryFamily,
    ...dayActions,
    ...createTrainingActions(tab, refreshPlan),
  };

  return {
    get: tab.get,
    subscribe: tab.subscribe,
    actions,
    /** For what works on the open tab from outside. */
    tools: { tab, refreshPlan, applyInstantPlanToScreen, loadFamilyState, ...family },
    followLink,
    leaveEndedDay,
    blur,

    focus() {
      blur();
      cancelFocusLoad = startPlanFocusLoad({
        tab,
        applyInstantPlanToScreen,
        refreshPlan,
        recallFamilyState,
        loadFamilyState,
      });
    },

    /** Gives the function that closes the tab, with all its timers and subscriptions. */
    open(): () => void {
      const close = tab.open();
      const isSameAccount = tab.holdAccount();
      ensurePlanStartYmd().then(
        (planStartYmd) => isSameAccount() && tab.set({ planStartYmd }),
        () => {},
      );
      return () => {
        blur();
        close();
      };
    },
  };
}
