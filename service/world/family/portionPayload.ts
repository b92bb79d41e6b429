import type { Member } from '../member';
import { itemPayload } from '../plan/mealPayload';
import { membersOf, type Family } from './family';
import { groupAmountOf, isOwnFood, itemIndexOf, portionOf, type FamilyMeal } from './familyMeal';

/** A member's items in their own amounts, each with what the whole family eats of it. */
export function portionItemsPayload(family: Family, meal: FamilyMeal, member: Member) {
  const portion = portionOf(meal, member);
  return portion.items.map((item) => {
    const group = isOwnFood(meal, item)
      ? { grams: item.grams, count: 1 }
      : groupAmountOf(meal, membersOf(family), item.foodId);
    return {
      ...itemPayload(item),
      item_index: itemIndexOf(meal, portion, item),
      group_total_grams: group.grams,
      group_members_count: group.count,
    };
  });
}
