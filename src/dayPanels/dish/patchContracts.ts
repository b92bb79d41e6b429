/** Which of the changes that the service has prepared can be made. What has blockers is not for the member yet. */
import { planMealItems } from '@/lib/autoPlan/mealItems';
import {
  blockersOf,
  CONTRACT_READY,
  patchExpectedFingerprint,
  patchIdOf,
  targetMealOf,
  targetOf,
} from '@/lib/autoPlan/patchContract';
import { mealSlotFromMeal } from '@/lib/nutrition/mealSchedule';
import { firstYmd, planDayIndex, planDayYmd } from '@/lib/plan/planDay';
import { REBALANCE_PATCH_KIND } from '@/lib/planMeals/planMealPatch';
import { type JsonRecord, readLenientNumber, readPath, readRecord, readRecords, readText } from '@/lib/read';

/**
 * The id and the expected fingerprint are required along with the ready status. A contract that
 * lacks one of them, or has even one blocker, is treated as not ready.
 */
export function isRecipePatchContractReady(contract: unknown): boolean {
  return (
    readText(readRecord(contract).status) === CONTRACT_READY &&
    patchIdOf(contract) !== '' &&
    patchExpectedFingerprint(contract) !== '' &&
    blockersOf(contract).length === 0
  );
}

/**
 * Being ready is not enough here, since contracts of other kinds pass the same checks: the one
 * with patch_kind "recipe" must give false.
 */
export function isRemainingMealRebalanceContractReady(contract: unknown): boolean {
  return (
    isRecipePatchContractReady(contract) && readText(readRecord(contract).patch_kind) === REBALANCE_PATCH_KIND
  );
}

/** Whether the meal that would change has been eaten. `confirmedSlots` are those of the contract's day. */
export function remainingMealRebalanceTargetConfirmed(
  contract: unknown,
  confirmedSlots: ReadonlySet<string>,
): boolean {
  // The slot is worked out from the target's title, so "Ужин" is looked up as "dinner". A contract
  // that names no meal counts as not eaten.
  const named = targetMealOf(contract);
  return named !== '' && confirmedSlots.has(mealSlotFromMeal({ title: named }, 0));
}

const recipePatchIdsOf = (meal: unknown) =>
  planMealItems(meal)
    .map((item) => readText(item.recipe_patch_id))
    .filter(Boolean);

/** A dish has been built into the meal. */
export function isMealRecipePatchApplied(meal: unknown): boolean {
  // Either flag on the meal is enough, and so is a patch id on one of its foods, which covers a
  // meal that carries no flag itself.
  const { recipe_patch_applied, applied_to_real_plan } = readRecord(meal);
  return recipe_patch_applied === true || applied_to_real_plan === true || recipePatchIdsOf(meal).length > 0;
}

/**
 * Asks about this very contract, unlike the check above. The empty id is ruled out first, since a
 * meal without a patch id reads as an empty text and would match it.
 */
export function isRecipePatchContractAppliedToMeal(contract: unknown, meal: unknown): boolean {
  const patchId = patchIdOf(contract);
  return (
    patchId !== '' &&
    [readText(readRecord(meal).recipe_patch_id), ...recipePatchIdsOf(meal)].includes(patchId)
  );
}

export function findRecipePatchContractForMeal(
  plan: unknown,
  day: unknown,
  mealIndex: number,
): JsonRecord | null {
  const dayIndex = planDayIndex(day);
  const ymd = planDayYmd(day);
  // The day may match by index or by date, each only where the day has one, but the meal index
  // must match as well.
  const isOfMeal = (contract: JsonRecord) => {
    const target = targetOf(contract);
    const isOfDay =
      (dayIndex !== null && readLenientNumber(target.day_index) === dayIndex) ||
      (ymd !== '' && firstYmd(target.ymd) === ymd);
    return isOfDay && readLenientNumber(target.meal_index) === mealIndex;
  };
  const contracts = readRecords(
    readPath(plan, 'chef_bound_recipe_plan_patch_contract_shadow.patch_contracts'),
  );
  // The first ready contract in the service's order wins; one that is not ready is passed over
  // even if it is for this meal.
  return contracts.find((contract) => isRecipePatchContractReady(contract) && isOfMeal(contract)) ?? null;
}
