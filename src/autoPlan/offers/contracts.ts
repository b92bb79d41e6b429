/** Which of the changes that the service has prepared the editor can offer. */
import { inventoryRebuildPreviewOf } from '@/lib/autoPlan/inventoryRebuild';
import {
  blockersOf,
  CONTRACT_BLOCKED,
  CONTRACT_READY,
  patchExpectedFingerprint,
  patchIdOf,
  targetMealOf,
} from '@/lib/autoPlan/patchContract';
import { normalizeMealSlot } from '@/lib/autoPlan/routeValues';
import { INVENTORY_REBUILD_PATCH_KIND, REBALANCE_PATCH_KIND } from '@/lib/planMeals/planMealPatch';
import { type JsonRecord, readList, readRecord, readRecords, readText } from '@/lib/read';

export const contractTargetSlot = (contract: unknown) => normalizeMealSlot(targetMealOf(contract));

function isComplete(contract: unknown, patchKind: string, statuses: string[]): boolean {
  const { status, patch_kind } = readRecord(contract);
  return (
    statuses.includes(readText(status)) &&
    readText(patch_kind) === patchKind &&
    patchIdOf(contract) !== '' &&
    patchExpectedFingerprint(contract) !== ''
  );
}

/** For a member alone any blocker counts, an empty one too. */
const readyAlone = (patchKind: string) => (contract: unknown) =>
  isComplete(contract, patchKind, [CONTRACT_READY]) && blockersOf(contract).length === 0;

/** The tolerated blocker only closes the personal address; a family has one of its own. */
const readyInFamily = (patchKind: string, tolerated: string) => (contract: unknown) =>
  isComplete(contract, patchKind, [CONTRACT_READY, CONTRACT_BLOCKED]) &&
  blockersOf(contract).every((blocker) => ['', tolerated].includes(readText(blocker)));

export const isRemainingRebalanceReady = readyAlone(REBALANCE_PATCH_KIND);
export const isRemainingRebalanceFamilyApplyReady = readyInFamily(
  REBALANCE_PATCH_KIND,
  'family_member_portion_patch_store_required',
);

export const isInventoryTodayRebuildReady = readyAlone(INVENTORY_REBUILD_PATCH_KIND);
export const isInventoryTodayRebuildFamilyApplyReady = readyInFamily(
  INVENTORY_REBUILD_PATCH_KIND,
  'family_inventory_rebuild_apply_not_supported',
);

export function isInventoryTodayRebuildCandidate(contract: unknown): boolean {
  return isInventoryTodayRebuildReady(contract) || isInventoryTodayRebuildFamilyApplyReady(contract);
}

/** Those that the editor can apply. The plan tab's rule of this name only picks what to hand on. */
export function inventoryTodayRebuildContractsFromShadow(dayShadow: unknown): JsonRecord[] {
  return readRecords(inventoryRebuildPreviewOf(dayShadow)?.patch_contracts).filter(
    isInventoryTodayRebuildCandidate,
  );
}

/** The list usually repeats the single contract. Every candidate has a patch id to tell a repeat by. */
export function inventoryTodayRebuildContractsFromHint(hint: unknown): JsonRecord[] {
  const { inventory_rebuild_contract: lead, inventory_rebuild_contracts: listed } = readRecord(hint);
  const candidates = readRecords([lead, ...readList(listed)]).filter(isInventoryTodayRebuildCandidate);
  const patchIds = candidates.map(patchIdOf);
  return candidates.filter((contract, position) => patchIds.indexOf(patchIdOf(contract)) === position);
}
