import { refusalText } from '@/lib/failureText';
import { invalidateFamilyWeekPlan } from '@/lib/family/familyWeekInvalidation';
import { sendConfirmation } from '@/lib/nutrition/confirmedMealWrites';
import { confirmationRefusal } from '@/lib/planMeals/confirmationRefusal';
import { alerts } from '@/platform/alerts';
import { showMealConfirmationEvents } from '@/ui/showMealConfirmationEvents';
import { draftItemsSnapshot } from '../draft/snapshotItems';
import { distrustStoredOffers } from '../offers/storeQueries';
import { carryOn } from '../state/carryOn';
import type { EditorCore } from '../state/editorCore';

const CONFIRMED_ELSEWHERE =
  'Этот приём пищи уже подтверждён в ручной сборке. Оставь один источник факта еды: AI планер или ручную сборку.';

export async function confirmDraft(editor: EditorCore) {
  const { slotConfirmed, saving, activeItems, ymd, selectedSlot: slot } = editor.get();
  if (slotConfirmed || saving) return;
  if (activeItems.length === 0)
    return alerts.show('Пока нечего подтверждать', 'В этом приёме пищи нет продуктов.');
  if (!ymd) return alerts.show('Не удалось подтвердить', 'Не найдена дата приёма.');

  editor.set({ saving: true });
  try {
    const userId = await editor.activeUserId();
    if (!userId) return alerts.show('Не удалось подтвердить', 'Не найден пользователь профиля.');
    const answer = await sendConfirmation({ userId, ymd, slot }, draftItemsSnapshot(activeItems));
    if (!(await editor.activeUserId())) return;

    // The draft goes once the log holds all of it: an earlier confirmation may be the one that has arrived.
    editor.showDayLog();
    reloadOutdatedPlan(editor, userId);
    showMealConfirmationEvents({
      secretRoomEvent: answer.secret_room_event,
      nextDayInventoryEvent: answer.next_day_inventory_event,
    });
  } catch (error) {
    // It may be confirmed elsewhere, and what is changed next must then go into the log.
    editor.reloadDayLog().catch(carryOn);
    alerts.show(...confirmationFailure(error));
  } finally {
    editor.set({ saving: false });
  }
}

/** More has been eaten, so the offers in every held copy of the plan are out of date. */
export function reloadOutdatedPlan(editor: EditorCore, userId: string) {
  editor.clearLiveRemainingDayActions();
  distrustStoredOffers(userId, editor.get());
  if (editor.get().familyPlan) void invalidateFamilyWeekPlan();
  editor.loadPlanDay({ forceFresh: true }).catch(carryOn);
}

const confirmationFailure = (error: unknown): [title: string, message: string] =>
  confirmationRefusal(error, CONFIRMED_ELSEWHERE) ?? [
    'Не удалось подтвердить приём',
    refusalText(error, 'Попробуй ещё раз.'),
  ];
