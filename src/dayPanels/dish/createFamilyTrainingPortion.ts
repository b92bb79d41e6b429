/*
 * Applies a proposed portion to the viewer's own share of a family meal. The member is asked
 * first; on consent the request is sent, the family week and the shopping list are loaded again,
 * the meal is opened and the result is told. The posting key in the tab's state names the busy
 * meal and holds off a second request. If the account changes on the way, the work stops at the
 * next check.
 */
import { refusalText } from '@/lib/failureText';
import { applyFamilyTrainingMemberPortion } from '@/lib/family/familyMealClient';
import { invalidateFamilyWeekPlan } from '@/lib/family/familyWeekInvalidation';
import { firstText, readLenientNumber, readRecord, readText } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import type { PanelsPlanTab } from '../planTab';
import { familyPortionQuestion, type FamilyTrainingPortionPreview } from './familyTrainingPortion';

/** Takes the change of the viewer's own share. `reloadShoppingList` is called once the service has taken it. */
export function createFamilyTrainingPortion(tab: PanelsPlanTab, reloadShoppingList: () => Promise<void>) {
  // Day and meal index of the portion being sent, such as `2:1`, or null when nothing is being
  // sent.
  const state = tab.createState<{ postingKey: string | null }>({ postingKey: null });

  /** The viewer's part of the week is waited for; everybody's follows. */
  async function reloadFamilyWeek() {
    await invalidateFamilyWeekPlan();
    await tab.loadFamilyWeekPlan({ compact: true, force: true });
    void tab.loadFamilyWeekPlan({ background: true, force: true });
  }

  async function submit({ day_index, meal_index, meal_slot, ymd }: FamilyTrainingPortionPreview) {
    // The member's own week fields are kept aside in `ownWeek` and serve only where the family's
    // week lacks them.
    const { user_id: userId, plan_id, planner, ...ownWeek } = tab.planRequestFields();
    // The offered days are counted in the family's week, which may have begun on another day than the member's own.
    const familyWeek = readRecord(tab.get().familyWeek);
    const week_key = firstText(familyWeek.week_key, ownWeek.week_key);
    // `??` keeps a family index of 0, which `||` would replace with the member's own.
    const week_index = readLenientNumber(familyWeek.week_index) ?? ownWeek.week_index;
    if (!userId || !week_key)
      return alerts.show('Порция под тренировку', 'Не удалось определить пользователя или неделю.');
    // Nothing is awaited between this check and setting the key below, so two quick confirmations
    // can't both get through.
    if (state.get().postingKey) return;

    const isSameAccount = tab.holdAccount();
    // The order of these fields matters, because their values are joined into the request id. User
    // `u`, week `w` and indexes 0, 2 and 1 give `family_training_member_portion:u:w:0:2:1`, and a
    // repeated attempt for the same meal gets the same id.
    const place = { week_key, week_index, day_index, meal_index };
    state.patch({ postingKey: `${day_index}:${meal_index}` });
    try {
      const portion = {
        request_id: ['family_training_member_portion', userId, ...Object.values(place)].join(':'),
        plan_id,
        ...place,
        planner: readText(planner),
        meal_slot,
        target_user_id: userId,
      };
      await applyFamilyTrainingMemberPortion(portion, { userId });
      if (!isSameAccount()) return;
      await reloadFamilyWeek();
      await reloadShoppingList();
      if (!isSameAccount()) return;
      // A preview without a date is applied all the same; only the meal is not opened.
      if (ymd) tab.openMeal(ymd, meal_slot, meal_index);
      alerts.show(
        'Порция обновлена',
        'Я изменил только твою персональную порцию под тренировочный день. Общий семейный набор продуктов не пересобирал.',
      );
    } catch (error) {
      if (isSameAccount()) await tellFailure(error);
    } finally {
      // After a change of account the state is left alone, as it no longer belongs to this
      // request.
      if (isSameAccount()) state.patch({ postingKey: null });
    }
  }

  // A 403 means that applying is not switched on, and nothing is reloaded. A 409 means that the
  // meal is confirmed or the plan has moved on, so the family week is loaded again after the
  // message is up. Other failures get the refusal's own text, or a plain request to try again.
  async function tellFailure(error: unknown) {
    const { status, code } = readRecord(error);
    if (status === 403 || code === 'family_training_member_portion_apply_not_enabled') {
      alerts.show(
        'Пока тестовый режим',
        'Применение персональной порции под тренировку сейчас включается через rollout-флаг. Предпросмотр остаётся доступен.',
      );
    } else if (status === 409 || code === 'meal_already_confirmed') {
      alerts.show(
        'Приём уже зафиксирован',
        'Этот приём уже подтверждён или план изменился. Я обновлю семейный рацион, после этого можно посмотреть подсказку снова.',
      );
      await reloadFamilyWeek();
    } else {
      alerts.show('Не удалось применить порцию', refusalText(error, 'Попробуй ещё раз.'));
    }
  }

  return {
    postingKey: () => state.get().postingKey,

    // Only asks: nothing is sent until the member presses the confirming button.
    applyFamilyTrainingMemberPortionWithConfirm(preview: FamilyTrainingPortionPreview) {
      alerts.show('Подстроить мою порцию?', familyPortionQuestion(preview), [
        { text: 'Отмена', style: 'cancel' },
        { text: 'Применить', onPress: () => void submit(preview) },
      ]);
    },
  };
}
