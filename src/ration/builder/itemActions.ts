/** What can be done with a meal and with the food that is in it. */
import { refusalText } from '@/lib/failureText';
import { per100Of } from '@/lib/nutrition/per100';
import { firstText, type JsonRecord, readPath, readRecord, readText } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { showMealConfirmationEvents } from '@/ui/showMealConfirmationEvents';
import type { RationTransport } from '../diary/rationTransport';
import { displayAmount, steppedGrams } from '../values/amounts';
import { macroForItem, macroLine, normalizePer100 } from '../values/foodValues';
import { idOf } from '../values/mealSlots';
import type { RationDayLoader } from './rationDay';
import type { RationStore } from './rationState';

/**
 * Either sign is enough for the choice between two sources: status 409 with any code, or the code
 * under any status. The code is looked for on the error first and then in its `detail`.
 */
function showConfirmationFailure(error: unknown, isCoached: boolean) {
  const { status, code } = readRecord(error);
  if (
    status !== 409 &&
    firstText(code, readPath(error, 'detail.code')) !== 'meal_already_confirmed_elsewhere'
  ) {
    return alerts.show('Не удалось подтвердить приём', refusalText(error, 'Попробуй ещё раз.'));
  }
  alerts.show(
    'Нужно выбрать один вариант',
    isCoached
      ? 'Состояние питания изменилось. Обновите экран и проверьте сохранённые записи.'
      : 'Этот приём пищи уже подтверждён в автоплане. Оставь один источник факта еды: автоплан или «Собери рацион».',
  );
}

export function createItemActions(
  store: RationStore,
  transport: RationTransport,
  day: RationDayLoader,
  startEditItem: (item: JsonRecord) => void,
) {
  // Without a member or a row id there is nothing to address, and while the state is busy a press
  // is dropped silently, not queued.
  const canChange = (item: JsonRecord) => !!store.get().userId && !!idOf(item) && !store.get().busy;

  async function removeItem(item: JsonRecord) {
    if (!canChange(item)) return;
    // Built before `day.write`, so the deletion names the day and row of the press even if the
    // write starts later.
    const deletion = { ...day.place(), item_id: idOf(item) };
    await day.write(() => transport.deleteNutritionLogItem(deletion), 'Не удалось удалить продукт.');
  }

  function confirmRemoveItem(item: JsonRecord) {
    alerts.show('Удалить продукт?', `Удалить «${firstText(item.name, 'продукт')}» из рациона?`, [
      { text: 'Отмена', style: 'cancel' },
      { text: 'Удалить', style: 'destructive', onPress: () => void removeItem(item) },
    ]);
  }

  function showItemMenu(item: JsonRecord) {
    const lines = [
      `Порция: ${displayAmount(item)}`,
      `За порцию: ${macroLine(macroForItem(item))}`,
      '',
      `На 100 г: ${macroLine(normalizePer100(per100Of(item)))}`,
    ];
    alerts.show(firstText(item.name, 'Продукт'), lines.join('\n'), [
      { text: 'Редактировать', onPress: () => startEditItem(item) },
      { text: 'Удалить', style: 'destructive', onPress: () => confirmRemoveItem(item) },
      { text: 'Закрыть', style: 'cancel' },
    ]);
  }

  // Sends the whole row again with the new grams, along with the id of the row that it replaces. A
  // "+" on two eggs of 110 g in all gives 165 g, on 60 g of oats 70 g.
  async function changeItemAmount(item: JsonRecord, direction: 1 | -1) {
    if (!canChange(item)) return;
    const grams = steppedGrams(item, direction);
    const request = {
      ...day.place(),
      food_id: readText(item.food_id) || null,
      name: readText(item.name),
      grams,
      source: firstText(item.source, 'manual_adjusted'),
      meal_slot: store.get().meal.slot,
      note: readText(item.note) || null,
      per100_override: normalizePer100(per100Of(item)),
    };
    // Set before the write, so that the new amount and the day's totals show while the request is
    // still under way.
    store.set({ newPortion: { item, grams } });
    const isSaved = await day.write(
      () => transport.saveNutritionItem(request, idOf(item)),
      'Не удалось изменить количество.',
    );
    // A failed save may have gone part of the way, so the day is read again to learn what is
    // stored. `keepError` lets the message outlast that read.
    if (!isSaved && !store.get().coached) await day.load({ keepError: true });
  }

  async function confirmRationMeal() {
    const { userId, meal, coached, confirmingSlot } = store.get();
    // Ignores a second press for the same meal while its confirmation runs; another meal can still
    // be confirmed meanwhile.
    if (confirmingSlot === meal.slot) return;
    if (!userId) return alerts.show('Ошибка', 'Не удалось определить пользователя или дату.');
    if (meal.items.length === 0) {
      return alerts.show(
        'Пока нечего подтверждать',
        'Добавь продукты в приём пищи, а потом отметь его как съеденный.',
      );
    }
    if (meal.isConfirmed) {
      alerts.show(
        'Уже подтверждено',
        'Этот приём пищи уже зафиксирован. Повторно подтверждать его не нужно.',
      );
      // The log of eaten food is read again, although no confirmation is sent.
      return day.refreshActualDayLog();
    }

    store.set({ confirmingSlot: meal.slot, error: null });
    try {
      // Takes its turn among the day's writes, so a "+" pressed right after it waits and finds the
      // meal already confirmed. The slot is the one at the press, whereas `day.place()` is read
      // when the turn comes.
      const reply = await day.inTurn(async () => {
        const answer = await transport.confirmNutritionMeal({ ...day.place(), meal_slot: meal.slot });
        day.refreshActualDayLog(answer);
        return answer;
      });
      showMealConfirmationEvents({
        secretRoomEvent: reply.secret_room_event,
        nextDayInventoryEvent: reply.next_day_inventory_event,
      });
    } catch (error) {
      showConfirmationFailure(error, !!coached);
      // The meal may have been confirmed all the same, here or in the plan.
      if (!coached) day.refreshActualDayLog();
    }
    // Clears its own mark only. If lunch was pressed while breakfast was under way, the mark names
    // lunch by now and must stay.
    if (store.get().confirmingSlot === meal.slot) store.set({ confirmingSlot: null });
  }

  return { showItemMenu, changeItemAmount, confirmRationMeal };
}
