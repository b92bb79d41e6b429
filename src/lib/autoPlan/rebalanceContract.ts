import { isRecord, type JsonRecord, readPath } from '../read';

/** The offer of other portions in a day's shadow, whatever its status: the editor decides whether it can be offered. */
export function remainingMealRebalanceContractFromShadow(shadow: unknown): JsonRecord | null {
  const contract = readPath(shadow, 'remaining_meal_portion_rebalance_preview.patch_contract');
  return isRecord(contract) ? contract : null;
}
