/*
 * Shows the details of the open meal: a coached member gets an alert with the figures, others go
 * to the meal page with the member, day, slot and kcal targets as route parameters. It reads a
 * given state and changes nothing in it. Numbers are turned into text, as route parameters are
 * strings.
 */
import { router } from 'expo-router';
import { NUTRITION_LOG_SCOPE_RATION_BUILDER } from '@/lib/nutrition/dayLog';
import type { MealDetailRouteParams } from '@/lib/plan/planRouteParams';
import { firstText, type JsonRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { fmt, macroLine, macroSnapshot, sumItems } from '../values/foodValues';
import { mealTargetShare } from '../values/mealSlots';
import type { RationState } from './rationState';

/**
 * Takes the first of these fields that has text, the food's id before the row's own. A row with
 * none of them at index 2 gets `item_2`.
 */
const mealItemDetailKey = (item: JsonRecord, index = 0) =>
  firstText(item.food_id, item.id, item.item_id, item.name, `item_${index}`);

/** Of the open meal, at the item with that place in it if one is given. A coached member gets the figures only. */
export function openMealDetail({ coached, userId, ymd, day, meal }: RationState, index?: number) {
  // An index beyond the list gives undefined too, and so the whole meal.
  const item = index === undefined ? undefined : meal.items[index];
  if (coached) {
    return alerts.show(
      firstText(item?.name, meal.title),
      macroLine(item ? macroSnapshot(item.macros) : sumItems(meal.items)),
    );
  }
  const share = mealTargetShare(
    meal.slot,
    day.meals.map(({ slot }) => slot),
  );
  const params: Partial<MealDetailRouteParams> = {
    user_id: userId,
    ymd,
    list_scope: NUTRITION_LOG_SCOPE_RATION_BUILDER,
    meal_slot: meal.slot,
    meal_title: meal.title,
    source: 'ration_builder',
    meal_target_kcal: String(fmt(day.targets.kcal * share)),
    day_target_kcal: String(fmt(day.targets.kcal)),
    ...(item && {
      initial_food_key: mealItemDetailKey(item, index),
      initial_item_index: String(index),
    }),
  };
  router.push({ pathname: '/plan/meal-detail', params });
}
