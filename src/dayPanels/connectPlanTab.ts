/*
 * Wraps the plan tab's tools into the single object the panels work with. Panel states live in
 * stores of their own, but their changes are funnelled into one counter, so a subscriber hears of
 * the tab and of the panels alike. On top of that sit watch, which reruns an effect when its
 * inputs change, and the loading and showing of day logs. Requests that write to the tab hold the
 * account first and drop their result if it has changed meanwhile.
 */
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { sameInputs } from '@/lib/memoize';
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from '@/lib/nutrition/dayLog';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { isPlanDayItem } from '@/lib/nutrition/loggedItems';
import { firstText, isRecord, readLenientNumber, readRecord, readRecords } from '@/lib/read';
import type { Stop } from '@/lib/watchedStore';
import { memberPlanFields } from '@/plan/food/memberPlanFields';
import type { createPlanTab } from '@/plan/state/createPlanTab';
import { nutritionYmdOf } from '@/plan/state/foodLogLoader';
import type { FoodLogWork, PanelsPlanTab, PanelState } from './planTab';

const IDLE: FoodLogWork = {
  nutritionPosting: false,
  nutritionLogLoading: false,
  nutritionLogErr: '',
  nutritionConfirmingMealKey: null,
};

/** Call once for a tab: the panels' states live as long as it does. */
export function connectPlanTab({ tools }: Pick<ReturnType<typeof createPlanTab>, 'tools'>): PanelsPlanTab {
  const { tab, refreshPlan, applyInstantPlanToScreen, loadFamilyState, loadFamilyWeekPlan } = tools;
  // The number means nothing by itself; raising it is what wakes the subscribers.
  const panelChanges = createStore(0);

  // A state made here returns to its initial value when the tab is cleared, so nothing of one
  // account's work stays for the next.
  function createState<State extends object>(initial: State): PanelState<State> {
    const state = createStore(initial);
    const reset = () => state.set(initial);
    state.subscribe(() => panelChanges.set(panelChanges.get() + 1));
    tab.onClear(reset);
    return { get: state.get, patch: state.patch, reset };
  }
  const foodLogWork = createState(IDLE);

  function subscribe(listener: () => void): Stop {
    const stops = [tab.subscribe(listener), panelChanges.subscribe(listener)];
    return () => stops.forEach((stop) => stop());
  }

  // Runs the effect once at the start and again when the inputs differ from the last ones. The
  // inputs are computed from the tab's state, but looked at after panel changes too, so inputsOf
  // may also read a panel's state.
  const watch: PanelsPlanTab['watch'] = (inputsOf, effect) => {
    let inputs: readonly unknown[] | undefined;
    let stopEffect: Stop | void;
    function look() {
      const next = inputsOf(tab.get());
      if (sameInputs(next, inputs)) return;
      // Stored before the effect runs: an effect that sets state can lead straight back into look,
      // which must then find these inputs unchanged and stop.
      inputs = next;
      // The old effect is ended before the new one starts, so the two never overlap.
      stopEffect?.();
      stopEffect = effect();
    }
    const stop = subscribe(look);
    look();
    return () => {
      stop();
      stopEffect?.();
    };
  };

  const activeYmdForNutrition = () => nutritionYmdOf(tab.get());

  // Fields that tell the service which member and week a request is about. The week key is cut to
  // ten characters, so '2026-03-09T00:00' becomes '2026-03-09'; a missing week index becomes 0.
  function planRequestFields() {
    const { week_key, week_start_ymd, week_index } = readRecord(tab.get().apiPlan);
    return {
      user_id: tab.get().activeUserIdForNutrition,
      week_key: firstText(week_key, week_start_ymd).slice(0, 10),
      week_index: readLenientNumber(week_index) ?? 0,
      ...memberPlanFields(tab.get()),
    };
  }

  /** The member may have chosen another day while the log was on its way. */
  function showPlanDayLog(ymd: string, dayLog: unknown) {
    if (!isRecord(dayLog) || ymd !== activeYmdForNutrition()) return;
    // Other entries of the day are left out, so a log of the whole day can be passed in as well as
    // one of the plan's scope.
    const items = readRecords(dayLog.items).filter(isPlanDayItem);
    tab.set({ dayLog: { ymd, log: { ...dayLog, items } } });
  }

  async function reloadPlanDayLog() {
    const isSameAccount = tab.holdAccount();
    // Fixed before the request, so that showPlanDayLog can compare the date asked for with the
    // date active when the answer arrives.
    const ymd = activeYmdForNutrition();
    foodLogWork.patch({ nutritionLogLoading: true, nutritionLogErr: '' });
    try {
      const userId = tab.get().activeUserIdForNutrition;
      const dayLog = await getNutritionDayLog(userId, ymd, NUTRITION_LOG_SCOPE_PLAN_DAY);
      if (isSameAccount()) showPlanDayLog(ymd, dayLog);
    } catch (error) {
      const nutritionLogErr = failureText(error, 'Не удалось загрузить добавленные продукты.');
      if (isSameAccount()) foodLogWork.patch({ nutritionLogErr });
    }
    // Reached after success and failure alike, since the catch does not rethrow.
    if (isSameAccount()) foodLogWork.patch({ nutritionLogLoading: false });
  }

  /** The tab follows the logs held by the client, which every answer goes into. */
  async function reloadDayFoodLogs(days: readonly string[]) {
    // Without a user nothing is requested.
    const userId = tab.get().activeUserIdForNutrition;
    // Each day catches its own failure, so one that cannot be read neither rejects the whole nor
    // hides the others.
    const readDay = (ymd: string) =>
      getNutritionDayLog(userId, ymd).catch((error: unknown) =>
        log.debug('PLAN_NUTRITION_DAY_LOG_FAILED', { ymd, ...errorFields(error) }),
      );
    if (userId) await Promise.all(days.map(readDay));
  }

  return {
    get: tab.get,
    set: tab.set,
    subscribe,
    watch,
    holdAccount: tab.holdAccount,
    createState,
    foodLogWork,
    activeYmdForNutrition,
    planRequestFields,
    refreshPlan,
    applyInstantPlanToScreen,
    loadFamilyState,
    loadFamilyWeekPlan,
    reloadPlanDayLog,
    reloadDayFoodLogs,
    showPlanDayLog,

    // All four fields go in with one set, so no subscriber sees the day open without its focus or
    // its scroll request.
    openMeal(ymd, focusMealSlot, focusMealIndex) {
      tab.set({
        selectedYmd: ymd,
        isDayChosen: true,
        openDay: { ymd, mode: 'food', focusMealSlot, focusMealIndex },
        scrollRequest: { ymd, cause: 'cell' },
      });
    },
  };
}
