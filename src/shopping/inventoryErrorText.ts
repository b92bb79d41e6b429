import { firstText, readRecord } from '@/lib/read';

const PLAN_CHANGED = 'Рацион уже изменился. Обнови список и повтори удаление.';

/** In order: the first fragment that the failure's code contains gives the text. */
const TEXTS: Record<string, string> = {
  piece_unit_not_supported: 'Для этого продукта укажи вес в граммах или килограммах.',
  inventory_week_preview_stale: 'Запас или рацион изменились. Открой предварительный расчёт ещё раз.',
  inventory_week_preview_contract_unavailable:
    'Расчёт не успел сохраниться. Повтори распределение через несколько секунд.',
  stale_base_revision: 'Запас или рацион уже изменились. Открой предварительный расчёт ещё раз.',
  inventory_week_no_changes: 'Все подходящие продукты уже распределены, новых замен нет.',
  inventory_week_macro_guard:
    'Пока нет изменений, которые можно безопасно применить. Пересчитай распределение и посмотри причины по дням.',
  profile_weight_required: 'Сначала укажи вес в профиле.',
  family_owner_required: 'Общий запас может менять только глава группы.',
  meal_already_confirmed: 'Этот приём уже подтверждён и не может быть изменён.',
  remove_item_would_empty_meal: 'Нельзя удалить единственный продукт из приёма пищи. Сначала замени его.',
  remove_recipe_item_requires_recipe_flow: 'Ингредиент блюда нужно изменить внутри самого блюда.',
  remove_item_changed: PLAN_CHANGED,
  remove_item_not_found: PLAN_CHANGED,
  remove_item_grams_changed: PLAN_CHANGED,
  remove_week_phase_not_editable: 'Эту неделю уже нельзя редактировать.',
};

/** Whether the failure's code, or without one its message, contains the fragment. */
export function failureNames(error: unknown, fragment: string): boolean {
  const { code, message } = readRecord(error);
  return firstText(code, message).includes(fragment);
}

/** What a member reads when a mark, a removal, a change of the stock or its allocation fails. */
export function inventoryErrorText(error: unknown): string {
  const known = Object.entries(TEXTS).find(([fragment]) => failureNames(error, fragment));
  return known?.[1] ?? 'Не удалось выполнить действие. Попробуй ещё раз.';
}
