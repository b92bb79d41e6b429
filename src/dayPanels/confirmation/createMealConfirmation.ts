/*
 * Confirms a planned meal as eaten and opens a meal's detail page, working on the tab it is given.
 * A confirmation takes a snapshot of the foods, sends it, shows the day log from the answer, then
 * reads the whole day to find which meal to focus next. The running confirmation is marked in the
 * shared foodLogWork state, which also blocks a second one. After each wait the account is checked
 * again, and the result is dropped if it has changed.
 */
import { router } from 'expo-router';
import { failureText } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { sendConfirmation } from '@/lib/nutrition/confirmedMealWrites';
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from '@/lib/nutrition/dayLog';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { planDayYmd } from '@/lib/plan/planDay';
import type { MealDetailRouteParams } from '@/lib/plan/planRouteParams';
import { getPlanMealDraft } from '@/lib/planMeals/drafts/planMealDraftStore';
import { type JsonRecord, readLenientNumber, readPath } from '@/lib/read';
import { mealFocusForNextOpenSlot } from '@/plan/confirmedMeals';
import { mealItemsSnapshot } from '@/plan/food/mealItemsSnapshot';
import { mealKcal } from '@/lib/nutrition/foodTotals';
import { confirmationRefusal } from '@/lib/planMeals/confirmationRefusal';
import { alerts } from '@/platform/alerts';
import { showMealConfirmationEvents } from '@/ui/showMealConfirmationEvents';
import type { ConfirmationOptions, MealWithItems, PanelsPlanTab } from '../planTab';

const CONFIRMED_ELSEWHERE =
  'Этот приём пищи уже подтверждён в другом рационе. Оставь один источник факта еды: автоплан или «Собери рацион».';

type OpenedMeal = MealWithItems & { initialFoodKey?: string; initialItemIndex?: number };

export function createMealConfirmation(tab: PanelsPlanTab): Required<ConfirmationOptions> {
  const work = tab.foodLogWork;
  // The date the day itself carries comes first; the tab's active date stands in when there is
  // none.
  const dateOf = ({ day }: MealWithItems) => planDayYmd(day) || tab.activeYmdForNutrition();

  async function confirmPlanMeal(place: MealWithItems) {
    const { day, meal, mealIndex, mealSlot: slot, items } = place;
    const userId = tab.get().activeUserIdForNutrition;
    const ymd = dateOf(place);
    const snapshot = mealItemsSnapshot(items, meal);
    // One confirmation at a time for the whole tab, whichever meal it is for. A further press ends
    // here silently. Nothing is awaited between this check and the patch that sets the key, so two
    // presses cannot both get through.
    if (work.get().nutritionConfirmingMealKey) return;
    if (!userId || !ymd) return alerts.show('Ошибка', 'Не удалось определить пользователя или дату.');
    if (snapshot.length === 0)
      return alerts.show('Пока нечего подтверждать', 'В этом приёме пищи нет продуктов.');

    // Taken before the first wait, so that it stands for the account that pressed the button.
    const isSameAccount = tab.holdAccount();
    work.patch({
      nutritionConfirmingMealKey: `${NUTRITION_LOG_SCOPE_PLAN_DAY}:${slot}`,
      nutritionLogErr: '',
    });
    tab.set({ selectedYmd: ymd });
    try {
      const answer = await sendConfirmation({ userId, ymd, slot }, snapshot);
      if (!isSameAccount()) return;
      // The answer's log goes on screen before the second request, so a slow or failed read does
      // not delay it.
      tab.showPlanDayLog(ymd, answer.day_log);
      const dayLog = await readWholeDay(userId, ymd);
      if (!isSameAccount()) return;
      // Without the whole day, the next meal is chosen from the log that came with the
      // confirmation.
      const next = mealFocusForNextOpenSlot(day, dayLog ?? answer.day_log, mealIndex);
      tab.openMeal(ymd, next.mealSlot, next.mealIndex);
      showMealConfirmationEvents({
        secretRoomEvent: answer.secret_room_event,
        nextDayInventoryEvent: answer.next_day_inventory_event,
      });
    } catch (error) {
      if (isSameAccount()) alerts.show(...confirmationFailure(error));
    } finally {
      // Runs after success and failure alike; otherwise the key would block later confirmations.
      // After a change of account the state is left alone, as it may already serve the next one.
      if (isSameAccount()) work.patch({ nutritionConfirmingMealKey: null });
    }
  }

  /** The meal is eaten whatever becomes of this. */
  async function readWholeDay(userId: string, ymd: string) {
    // A failure ends here as null. If it reached confirmPlanMeal, its catch would report a meal
    // that was already accepted as not confirmed.
    try {
      return await getNutritionDayLog(userId, ymd);
    } catch (error) {
      log.warn('The day log was not read after a confirmation', errorFields(error));
      // Not awaited, so the focus moves on without it.
      void tab.reloadDayFoodLogs([ymd]);
      return null;
    }
  }

  function openPlanMealDetail(place: OpenedMeal) {
    const { day, meal, mealSlot, mealTitle, items, initialFoodKey = '', initialItemIndex } = place;
    const userId = tab.get().activeUserIdForNutrition;
    const ymd = dateOf(place);
    // The draft is looked up by the same user, date, scope and slot that go into the route;
    // without one, draft_id is empty.
    const draft = getPlanMealDraft({ userId, ymd, listScope: NUTRITION_LOG_SCOPE_PLAN_DAY, mealSlot });
    const params: MealDetailRouteParams = {
      user_id: userId,
      draft_id: draft?.draft_id ?? '',
      ymd,
      list_scope: NUTRITION_LOG_SCOPE_PLAN_DAY,
      meal_slot: mealSlot,
      meal_title: mealTitle,
      source: 'plan',
      meal_target_kcal: String(Math.round(targetKcal(meal) || mealKcal(items))),
      day_target_kcal: String(Math.round(targetKcal(day))),
      items_snapshot: JSON.stringify(mealItemsSnapshot(items, meal)),
      initial_food_key: initialFoodKey,
      initial_item_index: Number.isFinite(initialItemIndex) ? String(initialItemIndex) : '',
    };
    router.push({ pathname: '/plan/meal-detail', params });
  }

  return {
    // The caller gets no promise: the outcome shows in the alerts and in the tab's state.
    onConfirmMeal: (meal) => void confirmPlanMeal(meal),
    onOpenMealDetail: openPlanMealDetail,
  };
}

/** Of a day or a meal; 0 when it has none. */
function targetKcal(record: JsonRecord): number {
  const stated = [record.target_kcal, record.kcal_target, readPath(record, 'targets.kcal')];
  // Takes the first number that is not 0, so a target of 0 counts as none: 0, then 650, gives 650.
  return stated.map(readLenientNumber).find(Boolean) ?? 0;
}

const confirmationFailure = (error: unknown): [title: string, message: string] =>
  confirmationRefusal(error, CONFIRMED_ELSEWHERE) ?? [
    'Не удалось подтвердить приём',
    failureText(error, 'Попробуй ещё раз.'),
  ];
