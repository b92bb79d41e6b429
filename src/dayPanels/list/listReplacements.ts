import { hasActiveNutritionFamilyFromState } from '@/lib/family/nutritionFamily';
import { readCount } from '@/lib/mutationOutbox/readNumber';
import { firstText, firstTextAt, readPath, readRecords, readText } from '@/lib/read';
import type { ShoppingSource } from '@/lib/shopping/shoppingWeek';
import { confirmedMealSlotsFromLog } from '@/plan/confirmedMeals';
import { logOfDay } from '@/plan/state/dayLogs';
import type { PlanTabState } from '@/plan/state/planTabState';
import { replacementTargetOf } from '@/shopping/edits/replacementTarget';
import type { FoodReplacementPress } from '../planTab';
import type { WeeklyProductRow } from './buildWeeklyProductList';
import type { ShoppingProductRow, ShoppingViewMode } from './weeklyProductsForView';

/** Gives what opens the replacement sheet for a row, or null where this member can't change the product. */
export function listReplacements(state: PlanTabState, viewMode: ShoppingViewMode) {
  const { familyState, confirmableYmd } = state;
  const hasActiveFamily = hasActiveNutritionFamilyFromState(familyState);
  const context = {
    hasActiveFamily,
    isFamilyList: hasActiveFamily && viewMode === 'family',
    isHead: readPath(familyState, 'family.viewer.is_owner') === true,
    viewerId: firstTextAt(familyState, 'family.viewer.user_id'),
  };
  const eatenSlots = new Map<string, Set<string>>();

  /** What has been eaten stays in the plan, and one such place would end the change of all others. */
  function isStillAhead({ ymd, meal_slot }: ShoppingSource): boolean {
    const day = readText(ymd);
    const eaten = eatenSlots.get(day) ?? confirmedMealSlotsFromLog(logOfDay(state, day));
    eatenSlots.set(day, eaten);
    return day >= confirmableYmd && !eaten.has(readText(meal_slot));
  }

  return (row: WeeklyProductRow, { raw }: ShoppingProductRow): FoodReplacementPress | null => {
    // The menu's rows tell boiled from fried rice, which the list buys as one.
    const isOfRow = ({ plan_food_id, food_id }: ShoppingSource) =>
      'raw' in row || firstText(plan_food_id, food_id) === row.id;
    const sources = readRecords(raw.sources).filter((source) => isOfRow(source) && isStillAhead(source));
    const part = replacementTargetOf({ ...raw, sources }, false, { context, isRemovalBlocked: false });
    if ('title' in part) return null;
    const { mode, positions, oldFoodId, oldGrams, removalOnly, familyEditableGrams, familyLockedGrams } =
      part;
    const [first] = positions;
    // The sheet takes nothing out of the member's part of a family's menu.
    if (!first || (removalOnly && mode === 'my_family_restriction')) return null;
    return {
      mode,
      day: { day_index: first.day_index, ymd: first.ymd },
      meal: { title: first.meal_title },
      mealIndex: readCount(first.meal_index) ?? 0,
      itemIndex: readCount(first.item_index) ?? 0,
      item: {
        food_id: firstText(first.plan_food_id, oldFoodId),
        name: row.name,
        grams: first.plan_grams ?? oldGrams,
      },
      familySourcesToReplace: positions,
      familyEditableGrams,
      familyLockedGrams,
      removalOnly,
    };
  };
}
