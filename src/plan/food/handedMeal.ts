/*
 * Picks one meal of a day and packs it, with the day's other meals, targets and any offer, for the
 * meal editor. Meals are first normalised and filtered, then one is chosen by focus, and its items
 * supply the macros. Numbers leave as text where the fields are route values, while snapshots,
 * contract and context stay structured.
 */
import { type HandedMeal, macroTexts } from '@/lib/autoPlan/handOff';
import { planMealItems } from '@/lib/autoPlan/mealItems';
import { remainingMealRebalanceContractFromShadow } from '@/lib/autoPlan/rebalanceContract';
import { macrosBy, numFood, sumMacros } from '@/lib/nutrition/macros';
import { planDayMeals, planDayYmd } from '@/lib/plan/planDay';
import { firstText, type JsonRecord, readPath, readRecord, readText } from '@/lib/read';
import { mealKcal } from '@/lib/nutrition/foodTotals';
import { mealSlotForMeal } from '../mealOrder';
import type { DayFoodWindowOptions } from './foodWindow';
import { mealItemsSnapshot } from './mealItemsSnapshot';
import { remainingDayHintOf } from './remainingDayHint';

/** The meal in focus with its whole day, as the editor gets it. Null when the day has no meal to edit. */
export function handedMealOf(day: JsonRecord, options: DayFoodWindowOptions): HandedMeal | null {
  const isFamily = options.requireFamilyMealSnapshot;
  // Positions are given before filtering, so they still count from the day's full list as
  // `focusMealIndex` does. With an empty first meal, index 1 still means the second meal of the
  // day. Meals without items are dropped, and in a family so are personal templates, which must
  // not replace the family's food.
  const meals = planDayMeals(day)
    .map((meal, position) => readMeal(readRecord(meal), position))
    .filter((meal) => meal.items.length > 0 && !(isFamily && meal.isPersonalTemplate));
  // The slot goes before the index, and a focus that matches nothing left after filtering falls
  // back to the first remaining meal.
  const chosen =
    meals.find(({ slot }) => slot === readText(options.focusMealSlot)) ??
    meals.find(({ position }) => position === options.focusMealIndex) ??
    meals[0];
  if (!chosen) return null;

  // Protein, fat and carbs are used from this sum; its energy is replaced by the meal's own
  // figure, or by the target when that is zero.
  const totals = sumMacros(chosen.items.map(({ macros }) => macros));
  // Missing targets are passed on as zeros.
  const dayTargets = macroTexts(options.dayTargets ?? macrosBy(() => 0));
  return {
    ymd: planDayYmd(day),
    day: readText(day.day_index ?? day.day),
    meal_slot: chosen.slot,
    meal_title: chosen.title,
    require_snapshot: isFamily ? '1' : '0',
    meal_target_kcal: String(chosen.target_kcal),
    day_target_kcal: dayTargets.kcal,
    day_target_protein: dayTargets.protein,
    day_target_fat: dayTargets.fat,
    day_target_carbs: dayTargets.carbs,
    day_meals_snapshot: meals.map(({ slot, title, target_kcal, items }) => ({
      slot,
      title,
      target_kcal,
      items,
    })),
    remaining_rebalance_contract: remainingMealRebalanceContractFromShadow(options.remainingDayShadow),
    remaining_rebalance_context: options.remainingRebalanceApplyContext,
    remaining_day_hint: remainingDayHintOf(day, options.remainingDayShadow, options.actualNutritionLog),
    ...macroTexts({ ...totals, kcal: chosen.kcal || chosen.target_kcal }),
    items_snapshot: chosen.items,
  };
}

function readMeal(meal: JsonRecord, position: number) {
  const slot = mealSlotForMeal(meal, position);
  const items = planMealItems(meal);
  // The first target that is not zero wins, so a meal with `target_kcal` 0 and `kcal_target` 520
  // gets 520. With none stated, the energy of its items serves as the target.
  const statedTarget = [meal.target_kcal, meal.kcal_target, readPath(meal, 'targets.kcal')]
    .map(numFood)
    .find(Boolean);
  const kcal = mealKcal(items);
  return {
    position,
    slot,
    title: firstText(meal.title, meal.name, slot),
    kcal,
    target_kcal: Math.round(statedTarget ?? kcal),
    items: mealItemsSnapshot(items, meal),
    isPersonalTemplate:
      meal.family_personal_structure_only === true &&
      readText(meal.family_meal_projection_contract) !== 'family_member_meal_projection.v1',
  };
}
