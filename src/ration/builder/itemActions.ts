/** What can be done with a meal and with the food that is in it. */
import { refusalText } from '@/lib/failureText';
import { nutritionMacrosForItem } from '@/lib/nutrition/foodTotals';
import { per100Of } from '@/lib/nutrition/per100';
import { firstText, type JsonRecord, readPath, readRecord, readText } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { showMealConfirmationEvents } from '@/ui/showMealConfirmationEvents';
import { keepEditedItemOrder } from '../diary/dayLogChanges';
import type { RationReply, RationTransport } from '../diary/rationTransport';
import { displayAmount, steppedGrams } from '../values/amounts';
import { macroLine, normalizePer100 } from '../values/foodValues';
import { idOf, itemsOf, rationItemsOf } from '../values/mealSlots';
import type { RationDayLoader } from './rationDay';
import type { RationStore } from './rationState';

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
  const canChange = (item: JsonRecord) => !!store.get().userId && !!idOf(item) && !store.get().busy;

  async function removeItem(item: JsonRecord) {
    if (!canChange(item)) return;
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
      `За порцию: ${macroLine(nutritionMacrosForItem(item))}`,
      '',
      `На 100 г: ${macroLine(normalizePer100(per100Of(item)))}`,
    ];
    alerts.show(firstText(item.name, 'Продукт'), lines.join('\n'), [
      { text: 'Редактировать', onPress: () => startEditItem(item) },
      { text: 'Удалить', style: 'destructive', onPress: () => confirmRemoveItem(item) },
      { text: 'Закрыть', style: 'cancel' },
    ]);
  }

  /** Quick taps add up: what is tapped during a save shows at once, and is saved after it. */
  async function changeItemAmount(item: JsonRecord, direction: 1 | -1) {
    const { newPortions, meal } = store.get();
    const isSaving = newPortions.length > 0;
    if (!isSaving && !canChange(item)) return;
    const others = newPortions.filter((portion) => idOf(portion.item) !== idOf(item));
    store.set({ newPortions: [...others, { item, grams: steppedGrams(item, direction), slot: meal.slot }] });
    if (isSaving) return;
    const isSaved = await day.write(saveNewPortions, 'Не удалось изменить количество.');
    if (!isSaved && !store.get().coached) await day.load({ keepError: true });
  }

  async function saveNewPortions() {
    let rows = itemsOf(store.get().rationLog);
    const shownIds = rows.map(idOf);
    const savedGrams = new Map<string, number>();
    let reply: RationReply = {};
    const nextUnsaved = () =>
      store.get().newPortions.find(({ item, grams }) => savedGrams.get(idOf(item)) !== grams);

    for (let next = nextUnsaved(); next; next = nextUnsaved()) {
      const { item, grams, slot } = next;
      const request = {
        ...day.place(),
        food_id: readText(item.food_id) || null,
        name: readText(item.name),
        grams,
        source: firstText(item.source, 'manual_adjusted'),
        meal_slot: slot,
        note: readText(item.note) || null,
        per100_override: normalizePer100(per100Of(item)),
      };
      // Every save gives the row a new id, and leaves it in its place.
      const row = rows[shownIds.indexOf(idOf(item))] ?? item;
      reply = await transport.saveNutritionItem(request, idOf(row)).catch((error: unknown) => {
        // What was saved before it stays.
        if (reply.day_log) day.refreshActualDayLog(reply);
        throw error;
      });
      rows = keepEditedItemOrder(rationItemsOf(reply.day_log), rows);
      savedGrams.set(idOf(item), grams);
    }
    return reply;
  }

  async function confirmRationMeal() {
    const { userId, meal, coached, confirmingSlot } = store.get();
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
      return day.refreshActualDayLog();
    }

    store.set({ confirmingSlot: meal.slot, error: null });
    try {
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
    if (store.get().confirmingSlot === meal.slot) store.set({ confirmingSlot: null });
  }

  return { showItemMenu, changeItemAmount, confirmRationMeal };
}
