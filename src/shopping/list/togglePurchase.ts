/*
 * Handles a tap on a row's check, from the first look at the state to the queued mark. The tap is
 * turned away while amounts are awaited; then unticking asks for consent, and ticking a row
 * without a weight leads to the restock sheet. Only after that are the rights and ids checked and
 * the mark handed to the list. The state is read once at the start, and compared with the current
 * one after the wait.
 */
import { clock } from '@/lib/clock';
import { enqueueFamilyNutritionShoppingListItemPurchased } from '@/lib/family/familyMutations';
import { readText } from '@/lib/read';
import { enqueueNutritionShoppingListItemPurchased } from '@/lib/shopping/shoppingMutations';
import { type ShoppingItem, shoppingItemKey } from '@/lib/shopping/shoppingWeek';
import { alerts } from '@/platform/alerts';
import { inventoryErrorText } from '../inventoryErrorText';
import type { ShoppingList } from './createShoppingList';
import type { ListContext, ListState } from './listState';

type Parts = {
  list: ShoppingList;
  stock: { openInventorySheet: (mode: 'restock', item: ShoppingItem) => unknown };
};

/**
 * Names whose list and which week is shown, such as "family|f1|w1" or "personal|u1|w1". The
 * leading word keeps a family and a user with equal ids apart.
 */
const scopeKeyOf = ({ isFamilyList, familyId, userId, weekKey }: ListContext) =>
  `${isFamilyList ? `family|${familyId}` : `personal|${userId}`}|${weekKey}`;

/**
 * Turns the dialog's two buttons into one promise, so that togglePurchase can simply await the
 * answer.
 */
function confirmTakingBack(item: ShoppingItem): Promise<boolean> {
  const text = `Остаток «${readText(item.name) || 'продукта'}» станет нулевым. История покупок и уже подтверждённые приёмы сохранятся.`;
  return new Promise((resolve) =>
    alerts.show('Убрать из доступного запаса?', text, [
      { text: 'Отмена', style: 'cancel', onPress: () => resolve(false) },
      { text: 'Убрать', style: 'destructive', onPress: () => resolve(true) },
    ]),
  );
}

/**
 * Gives the text to show, or an empty string when the mark may be queued. The role is checked
 * before the family id, so a member who isn't the head hears about that first.
 */
function obstacleOf(itemKey: string, context: ListContext): string {
  if (!itemKey || !context.weekKey) return 'Не удалось сохранить отметку. Обнови список и попробуй ещё раз.';
  if (!context.isFamilyList) {
    return context.userId ? '' : 'Не удалось определить пользователя. Обнови список и попробуй ещё раз.';
  }
  if (!context.isHead) return 'Семейную закупку может отмечать только глава группы.';
  return context.familyId ? '' : 'Не удалось определить семью. Обнови список и попробуй ещё раз.';
}

function enqueueMark({ list, context }: ListState, item: ShoppingItem, isPurchased: boolean) {
  const { isFamilyList, weekKey } = context;
  const itemKey = shoppingItemKey(item);
  const prefix = isFamilyList ? 'family_shopping_item' : 'personal_shopping_item';
  // A planned weight that is missing, zero or unreadable goes out as null, and an unreadable week
  // index as 0. The request id ends in the time, so ticking the same row again later gets a new
  // one: "personal_shopping_item:w1:k1:1:1000" for item k1 ticked at 1000.
  const mark = {
    week_key: weekKey,
    week_index: Number(list?.week_index ?? context.routeWeekIndex) || 0,
    item_key: itemKey,
    food_id: readText(item.food_id),
    is_purchased: isPurchased,
    planned_grams: Number(item.total_grams) > 0 ? Number(item.total_grams) : null,
    request_id: [prefix, weekKey, itemKey, Number(isPurchased), clock.now()].join(':'),
  };
  return isFamilyList
    ? enqueueFamilyNutritionShoppingListItemPurchased({ ...mark, family_id: context.familyId })
    : enqueueNutritionShoppingListItemPurchased({ ...mark, user_id: context.userId });
}

/** What a row's check does. Resolves once the mark is on the disk, or the member has been told why not. */
export async function togglePurchase({ list, stock }: Parts, item: ShoppingItem): Promise<void> {
  const state = list.get();
  const itemKey = shoppingItemKey(item);
  const isPurchased = !item.is_purchased;
  if (state.isAwaitingAmounts) {
    return alerts.show('Список обновляется', 'Отметка покупки будет доступна после обновления количества.');
  }
  if (!isPurchased && !(await confirmTakingBack(item))) return;
  // The negated comparison also catches NaN, which a missing weight turns into. No mark is queued
  // on this path.
  if (isPurchased && !(Number(item.total_grams) > 0)) return void stock.openInventorySheet('restock', item);

  const obstacle = obstacleOf(itemKey, state.context);
  if (obstacle) return alerts.show('Закупка', obstacle);
  // Another list may have come while the question was open.
  if (scopeKeyOf(list.get().context) !== scopeKeyOf(state.context)) return;

  try {
    // The enqueueing is passed as a function, so the list decides when it runs; a rejection ends
    // in the alert below.
    await list.queueMark({ itemKey, isPurchased }, () => enqueueMark(state, item, isPurchased));
  } catch (error) {
    alerts.show('Закупка', inventoryErrorText(error));
  }
}
