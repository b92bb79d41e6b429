/** What the detailed panel shows of a day, worked out from the day and its options. */
import type { HintTexts } from '@/lib/autoPlan/handOff';
import { planMealItems } from '@/lib/autoPlan/mealItems';
import { patchIdOf, targetOf } from '@/lib/autoPlan/patchContract';
import { remainingMealRebalanceContractFromShadow } from '@/lib/autoPlan/rebalanceContract';
import { isConfirmedNutritionLogItem, NUTRITION_LOG_SCOPE_PLAN_DAY } from '@/lib/nutrition/dayLog';
import { firstYmd, planDayMeals, planDayYmd } from '@/lib/plan/planDay';
import { firstText, type JsonRecord, readLenientNumber, readPath, readRecord, readText } from '@/lib/read';
import { confirmedMealSlotsFromLog } from '@/plan/confirmedMeals';
import { isOwnAddition, mealLogItemsForSlot } from '@/plan/food/foodWindow';
import { openHintOf } from '@/plan/food/remainingDayHint';
import { mealKcal } from '@/lib/nutrition/foodTotals';
import { mealSlotForMeal } from '@/plan/mealOrder';
import type { DayRow } from '@/plan/state/planTabState';
import {
  isMealRecipePatchApplied,
  isRecipePatchContractAppliedToMeal,
  isRecipePatchContractReady,
  isRemainingMealRebalanceContractReady,
  remainingMealRebalanceTargetConfirmed,
} from '../dish/patchContracts';
import type { ExpandedFoodPanelOptions, MealWithItems } from '../planTab';

type Options = ExpandedFoodPanelOptions;

export interface PanelMeal extends MealWithItems {
  /** Not from the plan: what the member has added to the meal. */
  handAdded: JsonRecord[];
  /**
   * True as soon as one logged row of the meal is confirmed.
   */
  isConfirmed: boolean;
  kcal: number;
  adviceKey: string;
}

/** In the order of the day. */
export function panelMealsOf(
  day: DayRow,
  { nutritionLog, actualNutritionLog }: Pick<Options, 'nutritionLog' | 'actualNutritionLog'>,
): PanelMeal[] {
  return planDayMeals(day).map((value, mealIndex) => {
    const meal = readRecord(value);
    const mealSlot = mealSlotForMeal(meal, mealIndex);
    const items = planMealItems(meal);
    // Rows that are not the member's own are left out, or the planned foods would be counted a
    // second time in `kcal`.
    const handAdded = mealLogItemsForSlot(nutritionLog, mealSlot).filter(isOwnAddition);
    // The actual log, when given, replaces the other for this check, while hand-added foods still
    // come from `nutritionLog`.
    const eaten = mealLogItemsForSlot(actualNutritionLog ?? nutritionLog, mealSlot);
    return {
      day,
      meal,
      mealIndex,
      mealSlot,
      mealTitle: firstText(meal.title, meal.name, `Приём ${mealIndex + 1}`),
      items,
      handAdded,
      isConfirmed: eaten.some(isConfirmedNutritionLogItem),
      kcal: mealKcal([...items, ...handAdded]),
      adviceKey: mealDishAdviceKey(day, mealSlot, mealIndex),
    };
  });
}

/**
 * Has to match the keys of `mealDishAdviceByKey`. Breakfast on 2026-03-11 gives
 * `2026-03-11:breakfast`; without a date and a slot the second meal gives `day:meal_1`.
 */
function mealDishAdviceKey({ ymd, date, day_key }: DayRow, mealSlot: string, mealIndex: number): string {
  return `${firstYmd(ymd, date, day_key) || 'day'}:${mealSlot || `meal_${mealIndex}`}`;
}

export function mealInFocus(
  meals: readonly PanelMeal[],
  { focusMealSlot, focusMealIndex }: Pick<Options, 'focusMealSlot' | 'focusMealIndex'>,
): PanelMeal | undefined {
  // An empty slot is not searched for, since a meal without a slot could match it.
  const slot = readText(focusMealSlot);
  return (
    (slot ? meals.find(({ mealSlot }) => mealSlot === slot) : undefined) ??
    meals[focusMealIndex ?? 0] ??
    meals[0]
  );
}

/** Unlike the meal that is open for want of a better one. */
export function isMealInFocus(
  { focusMealSlot, focusMealIndex }: Pick<Options, 'focusMealSlot' | 'focusMealIndex'>,
  { mealSlot, mealIndex }: Pick<PanelMeal, 'mealSlot' | 'mealIndex'>,
): boolean {
  // Either match is enough. With both unset no meal is in focus, though `mealInFocus` would still
  // return the first.
  return focusMealSlot === mealSlot || focusMealIndex === mealIndex;
}

interface ConfirmButton {
  label: string;
  isBusy: boolean;
  isDone: boolean;
  isDisabled: boolean;
}

/**
 * The order of the checks decides the label: this meal's own save, then eaten, then the wrong day.
 * What is left is a button that can be pressed unless another write is running or the plan has no
 * foods for the meal.
 */
export function confirmButtonOf(meal: PanelMeal, options: Options): ConfirmButton {
  const { confirmableYmd, nutritionConfirmingMealKey, nutritionPosting } = options;
  const idle = { isBusy: false, isDone: false, isDisabled: true };
  if (nutritionConfirmingMealKey === `${NUTRITION_LOG_SCOPE_PLAN_DAY}:${meal.mealSlot}`)
    return { ...idle, label: 'Сохраняю…', isBusy: true };
  if (meal.isConfirmed) return { ...idle, label: 'Съедено', isDone: true };
  // The first ten characters are the date, so a value with a time after it compares as well. An
  // empty value sets no limit.
  if (confirmableYmd && confirmableYmd.slice(0, 10) !== planDayYmd(meal.day))
    return { ...idle, label: 'Только сегодня' };
  const isWriting = nutritionPosting || !!nutritionConfirmingMealKey;
  // `items` leaves out hand-added foods, so a meal made up of those alone cannot be confirmed
  // here.
  return { ...idle, label: 'Подтвердить', isDisabled: isWriting || meal.items.length === 0 };
}

/** Null when a dish makes no sense for the meal any more. */
export function dishAdviceOf(meal: PanelMeal, options: Options) {
  if (options.readOnly || meal.isConfirmed) return null;
  const offered = options.recipePatchContractForMeal?.(meal) ?? null;
  // Applied means that the meal already carries the offered patch, or that it carries one and no
  // ready contract is offered. A ready contract for another dish therefore remains open.
  const isApplied =
    isRecipePatchContractAppliedToMeal(offered, meal.meal) ||
    (isMealRecipePatchApplied(meal.meal) && !isRecipePatchContractReady(offered));
  const contract = isApplied ? null : offered;
  return {
    advice: options.mealDishAdviceByKey[meal.adviceKey] ?? null,
    contract,
    isApplying: contract !== null && options.recipePatchPostingId === patchIdOf(contract),
    isApplied,
  };
}

export function familyPortionOf(meal: PanelMeal, options: Options) {
  if (options.readOnly || meal.isConfirmed) return null;
  const preview = options.familyTrainingMemberPortionPreviewForMeal?.(meal);
  if (!preview) return null;
  const { day_index, day } = meal.day;
  // The preview's own index wins, then the row's. Day 2 and the first meal give `2:0`, the form in
  // which the posting key is compared.
  const dayIndex = readLenientNumber(preview.day_index ?? day_index ?? day) ?? 0;
  const isApplying = options.familyTrainingMemberPortionPostingKey === `${dayIndex}:${meal.mealIndex}`;
  return { preview, isApplying };
}

export interface RemainingDayCard extends HintTexts {
  action:
    { kind: 'rebalance'; contract: JsonRecord; label: string; isBusy: boolean } | { kind: 'rebuild' } | null;
}

export function remainingDayCardOf(day: DayRow, options: Options): RemainingDayCard | null {
  const { remainingDayShadow: shadow, readOnly } = options;
  const dayLog = options.actualNutritionLog ?? options.nutritionLog;
  const hint = readOnly ? null : openHintOf(day, shadow, dayLog);
  if (!hint) return null;

  const strategy = readPath(shadow, 'remaining_day_adjustment.decision.recommended_strategy');
  // Decided before the contract is looked at, so a shadow that has both leads to the builder.
  if (readText(strategy) === 'rebuild_remaining_meal') return { ...hint, action: { kind: 'rebuild' } };

  const contract = remainingMealRebalanceContractFromShadow(shadow);
  // A contract alone is not enough: it has to be ready, and its target meal must not be confirmed
  // in the log.
  const isOffered =
    contract !== null &&
    isRemainingMealRebalanceContractReady(contract) &&
    !remainingMealRebalanceTargetConfirmed(contract, confirmedMealSlotsFromLog(dayLog));
  // The card keeps its texts and loses its button.
  if (!isOffered) return { ...hint, action: null };

  const { meal_title, meal_slot } = targetOf(contract);
  const isBusy = options.remainingMealRebalancePostingId === patchIdOf(contract);
  // The title goes into the middle of a phrase, so `Обед` ends up as `Подстроить обед`.
  const title = firstText(meal_title, meal_slot, 'остаток дня').toLowerCase();
  const label = isBusy ? 'Подстраиваю…' : `Подстроить ${title}`;
  return { ...hint, action: { kind: 'rebalance', contract, label, isBusy } };
}
