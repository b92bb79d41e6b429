/*
 * Turns a plan day and its nutrition log into the rows, texts and actions of a compact food
 * window. Each meal is resolved to a slot, and log items are matched to it by slot equivalence, so
 * renamed meals still find their entries. The check for a fully eaten day goes its own way,
 * through the set of confirmed slots. The options also carry values that the window itself does
 * not read but that are needed to hand a meal to the editor.
 */
import type { RemainingRebalanceApplyContext } from '@/lib/autoPlan/applyContext';
import { planMealItems } from '@/lib/autoPlan/mealItems';
import { isConfirmedNutritionLogItem, type NutritionDayLog } from '@/lib/nutrition/dayLog';
import { mealKcal, todayActualNutritionTotals } from '@/lib/nutrition/foodTotals';
import { mealSlotsEquivalent } from '@/lib/nutrition/mealSchedule';
import type { Macros } from '@/lib/nutrition/per100';
import { planDayMeals } from '@/lib/plan/planDay';
import { firstText, type JsonRecord, readRecord, readRecords, readText } from '@/lib/read';
import { confirmedMealSlotsFromLog } from '../confirmedMeals';
import { mealSlotForMeal } from '../mealOrder';
import type { RemainingDayShadow } from './dayShadow';

/**
 * Limits the rows alone: a sixth meal is not shown, yet it must still be eaten for the day to
 * count as fully confirmed.
 */
const MAX_ROWS = 5;

export interface DayFoodWindowOptions {
  /** A day of the coming week. */
  readOnly: boolean;
  /** The member is in a family, whose meals no personal ones may stand in for. */
  requireFamilyMealSnapshot: boolean;
  /**
   * While this holds, the automatic plan stays disabled, even if meals are already listed.
   */
  familyNutritionPending: boolean;
  familyNutritionError: string;
  /** Of this very day. */
  actualNutritionLog: NutritionDayLog | null;
  /**
   * This field and those below do not affect the window; `handedMealOf` reads them when a meal
   * goes to the editor.
   */
  dayTargets: Macros | null;
  remainingDayShadow: RemainingDayShadow | null;
  focusMealSlot: string | null;
  focusMealIndex: number | null;
  remainingRebalanceApplyContext: RemainingRebalanceApplyContext | null;
}

export interface MealRow {
  slot: string;
  title: string;
  isDone: boolean;
  /**
   * Whole kilocalories with their unit, or a dash when the sum is zero.
   */
  kcalText: string;
}

interface FoodWindow {
  title: string;
  subtitle: string;
  rows: MealRow[];
  /** Both texts are empty on a day that has meals. */
  emptyText: string;
  errorText: string;
  /**
   * Null on a read-only day, and on a day without meals unless the family's are still awaited.
   */
  actions: { autoPlanLabel: string; isAutoPlanEnabled: boolean } | null;
}

/** What the compact food window of a day shows. */
export function foodWindowOf(day: JsonRecord, options: DayFoodWindowOptions): FoodWindow {
  const isPending = options.familyNutritionPending;
  const rows = planDayMeals(day)
    .slice(0, MAX_ROWS)
    .map((meal, position) => mealRow(readRecord(meal), position, options.actualNutritionLog));
  // Waiting for the family does not hide meals that are there: the empty and error texts depend on
  // this first.
  const hasMeals = rows.length > 0;
  const withoutMeals = isPending
    ? 'Семейная еда ещё не загрузилась. Личный план вместо неё не показывается.'
    : 'Питание пока не собрано.';

  return {
    title: 'Питание',
    subtitle: subtitleOf(day, options),
    rows,
    emptyText: hasMeals ? '' : withoutMeals,
    errorText: isPending && !hasMeals ? options.familyNutritionError : '',
    actions:
      !options.readOnly && (hasMeals || isPending)
        ? { autoPlanLabel: isPending ? 'AI ждёт рацион' : 'AI план', isAutoPlanEnabled: !isPending }
        : null,
  };
}

export function isPlanDayFoodFullyConfirmed(day: unknown, dayLog: unknown): boolean {
  const confirmed = confirmedMealSlotsFromLog(dayLog);
  const slots = planDayMeals(day).map(mealSlotForMeal);
  // The length check is needed because `every` is true for an empty list, which would make a day
  // without meals count as eaten.
  return slots.length > 0 && slots.every((slot) => confirmed.has(slot));
}

function subtitleOf(day: JsonRecord, { familyNutritionPending, readOnly }: DayFoodWindowOptions): string {
  // Waiting takes precedence over the read-only texts.
  if (familyNutritionPending) return 'семейный рацион временно недоступен';
  if (!readOnly) return 'приёмы и факт по дню';
  return day.conservative_strategy_preview === true ? 'предпросмотр дня' : 'план следующей недели';
}

/** An eaten meal shows what was eaten; an open one the plan with what the member has added to it. */
function mealRow(meal: JsonRecord, position: number, dayLog: unknown): MealRow {
  const slot = mealSlotForMeal(meal, position);
  const logged = mealLogItemsForSlot(dayLog, slot);
  // One confirmed item is enough to make the meal done; from then on the planned food and
  // unconfirmed entries no longer count towards its energy.
  const eaten = logged.filter(isConfirmedNutritionLogItem);
  const isDone = eaten.length > 0;
  // Logged items that came from the plan are left out of an open meal, since its planned items are
  // already in the sum.
  const kcal = isDone
    ? Math.round(todayActualNutritionTotals({ items: eaten }).kcal)
    : mealKcal([...planMealItems(meal), ...logged.filter(isOwnAddition)]);
  return {
    slot,
    title: firstText(meal.title, meal.name, `Приём ${position + 1}`),
    isDone,
    kcalText: kcal > 0 ? `${kcal} ккал` : '—',
  };
}

export function mealLogItemsForSlot(dayLog: unknown, slot: string): JsonRecord[] {
  // The slot confirmed at eating goes before the planned one. An item with neither is filed under
  // `extra`, so it does not slip into an ordinary meal.
  return readRecords(readRecord(dayLog).items).filter((item) =>
    mealSlotsEquivalent(firstText(item.confirmation_meal_slot, item.meal_slot, 'extra'), slot),
  );
}

/**
 * An item that names no source counts as the member's own.
 */
export function isOwnAddition(logItem: JsonRecord): boolean {
  return readText(logItem.source) !== 'plan_day_snapshot';
}
