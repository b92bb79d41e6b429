/** START, and the "✓" of a training day. One of each at a time, from the tap until the new plan is here. */
import { failureText } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { firstText, readLenientNumber } from '@/lib/read';
import type { RefreshPlan } from './planLoader';
import type { DayRow } from './planTabState';
import type { PlanTabStore } from './planTabStore';
import { postManualCompletion, postPlanStart } from './trainingClient';
import { trainingDayIndexOf } from './weekRows';

/**
 * Both actions follow one pattern: test the busy flag, hold the account, raise the flag before the
 * first await, and lower it only if the account is still the same. Raising it synchronously is
 * what stops a second tap in the same tick.
 */
export function createTrainingActions(tab: PlanTabStore, refreshPlan: RefreshPlan) {
  async function startPlanWeek() {
    const { isStarting, activeUserIdForNutrition: userId, apiPlan } = tab.get();
    if (isStarting) return;
    const isSameAccount = tab.holdAccount();
    tab.set({ isStarting: true });
    try {
      // Thrown inside the try, so a missing user is logged and isStarting still comes down.
      if (!userId) throw new Error('Нет user_id профиля для старта плана.');
      // A missing or unreadable week gives NaN, which becomes week 0.
      await postPlanStart(userId, Number(apiPlan?.week_index) || 0);
      if (isSameAccount()) await refreshPlan({ afterWrite: true });
    } catch (error) {
      log.warn('startPlanWeek failed:', errorFields(error));
    }
    if (isSameAccount()) tab.set({ isStarting: false });
  }

  // Throws on missing data or a refused request, and completeDay turns that into planError. A
  // failed reload is only logged, because the training is already marked and the member must not
  // be told otherwise.
  async function completeTrainingDay(dayIndex: number | null, ymd: string, isSameAccount: () => boolean) {
    const { activeUserIdForNutrition: user_id, apiPlan } = tab.get();
    if (dayIndex === null) throw new Error('No day_index for training complete');
    if (!ymd) throw new Error('No ymd for training complete');
    if (!user_id) throw new Error('Нет user_id профиля для завершения тренировки.');

    const day = { user_id, week_index: apiPlan?.week_index ?? 0, day_index: dayIndex, ymd };
    const { training_state } = await postManualCompletion(day);
    if (!isSameAccount()) return;
    // The plan is read again because it may have been replaced during the request; only its
    // training_state is changed.
    const shown = tab.get().apiPlan;
    if (shown && training_state) tab.set({ apiPlan: { ...shown, training_state } });
    await refreshPlan({ afterWrite: true }).catch((error: unknown) => {
      log.warn('refreshPlan after complete failed:', errorFields(error));
    });
  }

  async function completeDay(row: DayRow, cellYmd: string) {
    if (tab.get().isCompletingTraining) return;
    const isSameAccount = tab.holdAccount();
    tab.set({ isCompletingTraining: true, planError: '' });
    try {
      await completeTrainingDay(
        readLenientNumber(trainingDayIndexOf(tab.get().apiPlan, row)),
        firstText(row.ymd, cellYmd).slice(0, 10),
        isSameAccount,
      );
      // The training is marked by now, so a failure here is the plan's, and the loader tells it.
      if (isSameAccount()) await refreshPlan().catch(() => {});
    } catch (error) {
      if (isSameAccount())
        tab.set({ planError: failureText(error, 'Не удалось отметить тренировку. Попробуй ещё раз.') });
    }
    // Reached after success and failure alike, once both reloads have ended.
    if (isSameAccount()) tab.set({ isCompletingTraining: false });
  }

  return { startPlanWeek, completeDay };
}
