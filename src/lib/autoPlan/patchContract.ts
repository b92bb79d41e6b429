/** A contract is a change of one meal that the service has prepared. It may come from a link, so it is read. */
import { firstText, readList, readPath, readRecord, readText } from '../read';

export const CONTRACT_READY = 'patch_contract_ready_shadow';
/** Something still speaks against it, though perhaps nothing that concerns this member. */
export const CONTRACT_BLOCKED = 'patch_contract_blocked_shadow';

export const patchIdOf = (contract: unknown) => readText(readRecord(contract).patch_id);
export const targetOf = (contract: unknown) => readRecord(readRecord(contract).target);
export const blockersOf = (contract: unknown) => readList(readPath(contract, 'apply_gate.blockers'));

export const patchExpectedFingerprint = (contract: unknown) =>
  readText(readPath(contract, 'expected_before.fingerprint'));

/** The meal's slot, or else whatever names the meal. */
export function targetMealOf(contract: unknown): string {
  const { meal_slot, slot, meal_id, meal_title, title } = targetOf(contract);
  return firstText(meal_slot, slot, meal_id, meal_title, title);
}
