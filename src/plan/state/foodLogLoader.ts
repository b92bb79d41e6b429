/** The food logs of the days shown, by which the tab marks what has been eaten. */
import { clock } from '@/lib/clock';
import { localToday } from '@/lib/localDay';
import { errorFields, log } from '@/lib/log';
import { createNewestRun } from '@/lib/newestRun';
import { NUTRITION_LOG_SCOPE_PLAN_DAY, type NutritionDayLog } from '@/lib/nutrition/dayLog';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { followDayLogs } from '@/lib/nutrition/heldDayLogs';
import { getNutritionWeekLogs } from '@/lib/nutrition/weekLogs';
import { firstCalendarDay } from '@/lib/plan/planDay';
import { after } from '@/lib/watchedStore';
import type { PlanTabState } from './planTabState';
import type { PlanTabStore } from './planTabStore';
import { logDatesOf } from './weekRows';

const DAY_SETTLE_MS = 250;
const WEEK_SETTLE_MS = 500;

type Reason = 'display_week' | 'screen_focus' | 'screen_refresh';
type Logs = Record<string, NutritionDayLog>;

/** The day whose food log the tab holds. */
export const nutritionYmdOf = ({ selectedYmd, confirmableYmd }: PlanTabState) =>
  firstCalendarDay(selectedYmd, confirmableYmd, localToday());

/** Neither load fails. Their answers go into the held logs, which the tab follows. */
export function createFoodLogLoader(tab: PlanTabStore) {
  const dayLoads = createNewestRun();
  let runningKey = '';
  let loadedKey = '';
  let handledFocus = 0;
  tab.onClear(() => (runningKey = loadedKey = ''));

  function holdMember() {
    const isSameAccount = tab.holdAccount();
    const userId = tab.get().activeUserIdForNutrition;
    return { userId, isCurrent: () => isSameAccount() && tab.get().activePlanUserId === userId };
  }

  async function loadDayLog() {
    const { userId, isCurrent } = holdMember();
    if (!userId) return;
    const ymd = nutritionYmdOf(tab.get());
    const run = dayLoads.begin();
    const dayLog = await getNutritionDayLog(userId, ymd, NUTRITION_LOG_SCOPE_PLAN_DAY).catch(() => null);
    if (dayLog && isCurrent() && run.isCurrent()) tab.set({ dayLog: { ymd, log: dayLog } });
  }

  async function loadNutritionWeekLogs(days: string[], reason: Reason) {
    const { userId, isCurrent } = holdMember();
    const key = `${userId}:${days.join(',')}`;
    if (!userId || days.length === 0 || key === runningKey) return;
    if (reason === 'display_week' && key === loadedKey) return;

    runningKey = key;
    const startedAt = clock.now();
    // Coming back to the tab may be served from the client's short memory, which every write empties.
    const logs: Logs = await getNutritionWeekLogs(userId, days, null, {
      force: reason === 'screen_refresh',
    }).then(
      (week) => week.logs,
      (error: unknown) => {
        log.debug('PLAN_NUTRITION_WEEK_LOG_FALLBACK', { reason, userId, ...errorFields(error) });
        return isCurrent() ? readDayByDay(userId, days) : {};
      },
    );
    if (!isCurrent()) return;

    const loadedAll = days.every((ymd) => logs[ymd]);
    const total_ms = clock.now() - startedAt;
    log.debug('PLAN_NUTRITION_WEEK_LOG_TIMING', {
      reason,
      userId,
      days: days.length,
      total_ms,
      loaded_all: loadedAll,
    });
    if (runningKey === key) runningKey = '';
    if (loadedAll) loadedKey = key;
  }

  tab.watch(
    // The logs are an input too, since starting afresh empties them.
    (state) => [state.activePlanUserId, state.weekLogs],
    ({ activePlanUserId }) => followDayLogs(activePlanUserId, (weekLogs) => tab.set({ weekLogs })),
  );

  // Every focus reads the profile anew, and so brings the day's log up to date.
  tab.watch(
    (state) => [state.selectedYmd, state.confirmableYmd, state.activeUserIdForNutrition, state.profile],
    (state) => (state.selectedYmd || state.confirmableYmd ? after(DAY_SETTLE_MS, loadDayLog) : undefined),
  );

  tab.watch(
    (state) => [state.apiPlan, state.shownRows, state.focusCount],
    ({ apiPlan, shownRows, focusCount }) => {
      const isNewFocus = focusCount !== handledFocus;
      handledFocus = focusCount;
      if (isNewFocus) loadedKey = '';
      const load = () =>
        loadNutritionWeekLogs(logDatesOf(shownRows), isNewFocus ? 'screen_focus' : 'display_week');
      return apiPlan ? after(WEEK_SETTLE_MS, load) : undefined;
    },
  );

  return { loadDayLog, loadNutritionWeekLogs };
}

/** The logs of those days that answered. */
async function readDayByDay(userId: string, days: string[]): Promise<Logs> {
  const logs: Logs = {};
  const failures: object[] = [];
  await Promise.all(
    days.map((ymd) =>
      getNutritionDayLog(userId, ymd).then(
        (dayLog) => (logs[ymd] = dayLog),
        (error: unknown) => failures.push({ ymd, ...errorFields(error) }),
      ),
    ),
  );
  if (failures.length > 0) log.debug('PLAN_NUTRITION_WEEK_LOGS_FAILED', { failures });
  return logs;
}
