/*
 * Deletes a hand-added food on the server and brings the shown log into line with the answer. A
 * shared `nutritionPosting` flag admits one change at a time, and after each wait the account is
 * checked before the tab is touched.
 */
import { refusalText } from '@/lib/failureText';
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from '@/lib/nutrition/dayLog';
import { deleteNutritionLogItem } from '@/lib/nutrition/dayLogClient';
import { readRecords, readText } from '@/lib/read';
import { dayLogOf } from '@/plan/state/dayLogs';
import type { PanelsPlanTab } from '../planTab';

/** Gives `removeNutritionItem`, which takes a food that was added by hand out of the selected day. */
export function createFoodRemoval(tab: PanelsPlanTab) {
  const { get, patch } = tab.foodLogWork;

  return async function removeNutritionItem(itemId: string) {
    const userId = tab.get().activeUserIdForNutrition;
    const ymd = tab.activeYmdForNutrition();
    if (!userId || !ymd || !itemId || get().nutritionPosting) return;

    // Has to be taken before the first `await`, to tell later whether the account has changed
    // meanwhile.
    const isSameAccount = tab.holdAccount();
    patch({ nutritionPosting: true, nutritionLogErr: '' });
    try {
      const { day_log } = await deleteNutritionLogItem({
        user_id: userId,
        ymd,
        item_id: itemId,
        list_scope: NUTRITION_LOG_SCOPE_PLAN_DAY,
      });
      if (isSameAccount()) tab.showPlanDayLog(ymd, day_log);
    } catch (error) {
      // The food may be gone although the answer was lost.
      if (isSameAccount()) await tab.reloadPlanDayLog();
      // Looked up after the reload: a food no longer listed counts as removed, and no error is
      // shown.
      const isLeft = readRecords(dayLogOf(tab.get(), ymd)?.items).some(({ id }) => readText(id) === itemId);
      if (isSameAccount() && isLeft)
        patch({ nutritionLogErr: refusalText(error, 'Не удалось удалить продукт. Попробуй ещё раз.') });
    }
    // After a change of account the flag is left alone, as it may belong to the new account's
    // work.
    if (!isSameAccount()) return;
    void tab.reloadDayFoodLogs([ymd]);
    patch({ nutritionPosting: false });
  };
}
