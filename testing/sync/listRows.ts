/*
 * Builds, from a shown list and one of its rows, the payloads that the outbox queues for a
 * replacement or a removal. Both take the week's place and the base revision from the list and
 * their targets from the row, so the row must come from that same list.
 */
import type { QueuedRemoval, QueuedReplacement } from '@/lib/family/familyMutations';
import { readRecords, readText } from '@/lib/read';
import { shoppingItemKey, type FamilyShoppingWeek, type ShoppingItem } from '@/lib/shopping/shoppingWeek';
import type { ListMode } from '@/shopping/list/listState';

export function placeOf({ family_id, week_key, week_index }: FamilyShoppingWeek) {
  return { family_id: readText(family_id), week_key: readText(week_key), week_index: Number(week_index) };
}

/** The row's plan positions that the viewer may change from this list, each once. */
export function editableSources(row: ShoppingItem) {
  const sources = readRecords(row.sources).filter((source) => source.can_replace_by_viewer === true);
  const positions = sources.map((source) => ({
    day_index: Number(source.day_index),
    meal_index: Number(source.meal_index),
    item_index: Number(source.item_index),
    food_id: readText(source.plan_food_id),
  }));
  // Equal positions give the same JSON text, since each is built with its fields in one order, so
  // the Map keeps one of them.
  return [...new Map(positions.map((position) => [JSON.stringify(position), position])).values()];
}

export function replacementOf(
  list: FamilyShoppingWeek,
  row: ShoppingItem,
  newFoodId: string,
): QueuedReplacement {
  const foodId = readText(row.food_id);
  // The top level names the row's food, while each target carries the food id of its own plan
  // position, read from a different field.
  return {
    ...placeOf(list),
    base_revision: Number(list.family_plan_revision),
    target_item_key: shoppingItemKey(row),
    old_food_id: foodId,
    old_visible_food_id: foodId,
    new_food_id: newFoodId,
    targets: editableSources(row).map((source) => ({ ...source, old_food_id: source.food_id })),
  };
}

/** From the member's own list it removes their own restriction food, on the member stream. */
export function removalOf(list: FamilyShoppingWeek, mode: ListMode, row: ShoppingItem): QueuedRemoval {
  // The mode settles scope, user and base revision together: a removal from the member's own list
  // is based on the member projection, not on the family plan.
  const isOwn = mode === 'mine';
  return {
    ...placeOf(list),
    base_revision: Number(isOwn ? list.member_projection_revision : list.family_plan_revision),
    target_scope: isOwn ? 'member_restriction' : 'family_base',
    target_user_id: isOwn ? readText(list.user_id) : null,
    target_item_key: shoppingItemKey(row),
    food_id: readText(row.food_id),
    removed_visible_grams: Number(row.total_grams),
    remaining_total_grams: 0,
    targets: editableSources(row),
  };
}
