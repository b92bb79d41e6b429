/*
 * Sends the draft of the selected meal to the service as eaten and brings the editor in line with
 * the answer. On success the draft gives way to the day's log and the plan is loaded again. When
 * no clear answer comes, the log decides whether the meal was confirmed after all. The saving flag
 * in the shared editor state spans the whole course and keeps a second confirmation out.
 */
import { pause, SECOND_MS } from '@/lib/clock';
import { isRefusal, refusalText } from '@/lib/failureText';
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

/** How long a member without an answer waits for the log to say whether the meal is confirmed. */
const LOG_WAIT_MS = 5 * SECOND_MS;

export async function confirmDraft(editor: EditorCore) {
  const { slotConfirmed, saving, activeItems, ymd, selectedSlot: slot } = editor.get();
  if (slotConfirmed || saving) return;
  if (activeItems.length === 0)
    return alerts.show('Пока нечего подтверждать', 'В этом приёме пищи нет продуктов.');
  if (!ymd) return alerts.show('Не удалось подтвердить', 'Не найдена дата приёма.');

  // Set before the first await, so a second tap already meets the guard above. The finally block
  // releases it on the early returns as well.
  editor.set({ saving: true });
  try {
    const userId = await editor.activeUserId();
    if (!userId) return alerts.show('Не удалось подтвердить', 'Не найден пользователь профиля.');
    const answer = await sendConfirmation({ userId, ymd, slot }, draftItemsSnapshot(activeItems));
    // The account is asked for again after the request. If there is none by now, the answer is not
    // applied to the editor.
    if (!(await editor.activeUserId())) return;

    editor.dropDraft(slot);
    editor.showDayLog();
    // The items return to the slot as planned and without beforeName, so the marks of adding and
    // replacing end with the confirmation.
    editor.showSlotDrafts([
      [slot, activeItems.map(({ beforeName, ...item }) => ({ ...item, state: 'planned' }))],
    ]);
    reloadOutdatedPlan(editor, userId);
    showMealConfirmationEvents({
      secretRoomEvent: answer.secret_room_event,
      nextDayInventoryEvent: answer.next_day_inventory_event,
    });
  } catch (error) {
    // It may be confirmed all the same, and what is changed next must then go into the log.
    const logLoaded = editor.reloadDayLog().catch(carryOn);
    // A refusal is a definite answer and needs no wait. Otherwise the log gets five seconds, and a
    // slower load simply goes on in the background.
    if (!isRefusal(error)) await Promise.race([logLoaded, pause(LOG_WAIT_MS)]);
    // Read afresh, because the member may have moved to another meal during the wait. The
    // confirmed flag describes the selected slot, so it proves nothing about this meal once the
    // selection has changed.
    const { selectedSlot, slotConfirmed: isConfirmedNow, currentUserId } = editor.get();
    if (isRefusal(error) || selectedSlot !== slot || !isConfirmedNow)
      alerts.show(...confirmationFailure(error));
    else reloadOutdatedPlan(editor, currentUserId);
  } finally {
    editor.set({ saving: false });
  }
}

/** More has been eaten, so the offers in every held copy of the plan are out of date. */
export function reloadOutdatedPlan(editor: EditorCore, userId: string) {
  editor.clearLiveRemainingDayActions();
  distrustStoredOffers(userId, editor.get());
  if (editor.get().familyPlan) void invalidateFamilyWeekPlan();
  // Not awaited: the confirmation stands even if this load fails.
  editor.loadPlanDay({ forceFresh: true }).catch(carryOn);
}

/**
 * A refusal with a wording of its own comes first; the general title covers the rest.
 */
const confirmationFailure = (error: unknown): [title: string, message: string] =>
  confirmationRefusal(error, CONFIRMED_ELSEWHERE) ?? [
    'Не удалось подтвердить приём',
    refusalText(error, 'Попробуй ещё раз.'),
  ];
