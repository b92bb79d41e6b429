/*
 * Reads the route parameters of the meal screen into checked values with defaults, since an
 * address may lack them or hold nonsense. The result tells the meal's source which day, list and
 * slot to look up, and carries the snapshot and the calorie targets.
 */
import {
  type Address,
  addressChoice,
  addressDay,
  addressId,
  addressNumber,
  addressText,
  addressWholeNumber,
} from '@/lib/addressValues';
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from '@/lib/nutrition/dayLog';
import { LOG_LISTS } from '@/lib/nutrition/dayLogLists';
import type { MealDetailRouteParams } from '@/lib/plan/planRouteParams';
import { parseSnapshot } from './mealItems';

const MAX_KCAL = 100_000;
const MAX_POSITION = 1000;

export type MealAddress = ReturnType<typeof readMealAddress>;

/**
 * In kcal. A slot that is not one of the three main meals gets 300.
 */
function defaultMealTarget(slot: string): number {
  if (slot === 'lunch') return 750;
  return slot === 'breakfast' || slot === 'dinner' ? 650 : 300;
}

/**
 * A meal target of 0 gives way to the slot's default, while a day target of 0 is kept. Without a
 * slot the meal is a breakfast, so its target is 650.
 */
export function readMealAddress(route: Address<MealDetailRouteParams>) {
  const slot = addressId(route.meal_slot) || 'breakfast';
  return {
    userId: addressId(route.user_id),
    draftId: addressId(route.draft_id),
    ymd: addressDay(route.ymd) ?? '',
    listScope: addressChoice(route.list_scope, LOG_LISTS) ?? NUTRITION_LOG_SCOPE_PLAN_DAY,
    slot,
    title: addressText(route.meal_title) || 'Приём пищи',
    source: addressId(route.source),
    snapshot: parseSnapshot(route.items_snapshot),
    mealTargetKcal: addressNumber(route.meal_target_kcal, MAX_KCAL) || defaultMealTarget(slot),
    /** 0 when the day has none. */
    dayTargetKcal: addressNumber(route.day_target_kcal, MAX_KCAL) ?? 0,
    initialFoodKey: addressText(route.initial_food_key),
    initialItemIndex: addressWholeNumber(route.initial_item_index, MAX_POSITION),
  };
}
