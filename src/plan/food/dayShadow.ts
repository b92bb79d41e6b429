/** A day's shadow is what the service makes of the rest of that day, with the changes it has ready for it. */
import {
  inventoryRebuildPreviewOf,
  inventoryWarnings,
  isInventoryTodayRebuildContractReady,
} from '@/lib/autoPlan/inventoryRebuild';
import { planMealItems } from '@/lib/autoPlan/mealItems';
import { patchIdOf, targetOf } from '@/lib/autoPlan/patchContract';
import { firstYmd, planDayIndex, planDayMeals, planDayYmd } from '@/lib/plan/planDay';
import {
  firstText,
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readList,
  readPath,
  readRecords,
  readText,
} from '@/lib/read';
import { mealSlotForMeal } from '../mealOrder';

export type RemainingDayShadow = JsonRecord;

/** The first entry with the day's date or its index: a plan's shadow covers one week only. */
export function remainingDayShadowForDay(plan: unknown, day: unknown): RemainingDayShadow | null {
  const ymd = planDayYmd(day);
  const index = planDayIndex(day);
  const isOfDay = (entry: JsonRecord) =>
    (ymd !== '' && firstYmd(entry.ymd) === ymd) ||
    (index !== null && readLenientNumber(entry.day_index) === index);
  return readRecords(readPath(plan, 'remaining_day_plan_shadow.days')).find(isOfDay) ?? null;
}

export function bestRemainingDayShadowForDay(source: {
  personalPlan: unknown;
  familyPlan: unknown;
  useFamilyPlan: boolean;
  day: unknown;
}): RemainingDayShadow | null {
  return remainingDayShadowForDay(source.useFamilyPlan ? source.familyPlan : source.personalPlan, source.day);
}

export function isRemainingMealRebalanceAppliedForDay(day: unknown, contract: unknown): boolean {
  const patchId = patchIdOf(contract);
  const target = targetOf(contract);
  const meal = planDayMeals(day).find(
    (candidate, position) =>
      readLenientNumber(target.meal_index) === position ||
      firstText(target.meal_slot, target.slot) === mealSlotForMeal(candidate, position),
  );
  if (!patchId || !isRecord(meal)) return false;
  return (
    meal.portion_rebalance_patch_applied === true ||
    [meal, ...planMealItems(meal)].some((marked) => readText(marked.portion_rebalance_patch_id) === patchId)
  );
}

/** Those worth handing on. The editor's rule of this name decides which of them can be applied. */
export function inventoryTodayRebuildContractsFromShadow(shadow: unknown): unknown[] {
  return readList(inventoryRebuildPreviewOf(shadow)?.patch_contracts).filter(
    isInventoryTodayRebuildContractReady,
  );
}

export function inventoryTodayRebuildWarningsFromShadow(shadow: unknown) {
  return inventoryWarnings(inventoryRebuildPreviewOf(shadow));
}
