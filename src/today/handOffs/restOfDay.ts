/*
 * Reduces the plan's remaining-day shadow to a rebalance contract and a hint object. The day's
 * record is looked up first, the inventory preview is read through it, and the contracts that pass
 * the filter feed the hint's flag, list and titles.
 */
import { contractMealTitles, FAMILY_UNSUPPORTED, inventoryWarnings } from '@/lib/autoPlan/inventoryRebuild';
import { blockersOf, CONTRACT_BLOCKED, CONTRACT_READY } from '@/lib/autoPlan/patchContract';
import { remainingMealRebalanceContractFromShadow } from '@/lib/autoPlan/rebalanceContract';
import { firstYmd } from '@/lib/plan/planDay';
import { INVENTORY_REBUILD_PATCH_KIND } from '@/lib/planMeals/planMealPatch';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { type JsonRecord, readPath, readRecord, readRecords, readText } from '@/lib/read';

const OFFERED_STATUSES = [CONTRACT_READY, CONTRACT_BLOCKED];

/** What the service offers for the rest of a family's day, as the editor takes it. */
export function restOfDay(plan: PlanPayload, ymd: string) {
  const shadow = readRecord(plan.remaining_day_plan_shadow);
  // Without an entry for ymd the shadow's own today is taken, and its date is not compared with
  // ymd.
  const day =
    readRecords(shadow.days).find((entry) => firstYmd(entry.ymd) === ymd) ?? readRecord(shadow.today);
  // The day's value goes before the shadow's; with || a null or an empty string falls through as
  // well.
  const preview = readRecord(day.today_inventory_rebuild_preview || shadow.today_inventory_rebuild_preview);
  const contracts = readRecords(preview.patch_contracts).filter(isOfferedRebuild);
  const backendHint = day.today_inventory_replan_hint || shadow.today_inventory_replan_hint || null;

  return {
    rebalanceContract: remainingMealRebalanceContractFromShadow(day),
    hint: {
      hint: readRecord(backendHint).hint || null,
      action: readText(readPath(day, 'remaining_day_adjustment.decision.action')),
      inventory_rebuild_today: contracts.length > 0 || readRecord(backendHint).should_show === true,
      inventory_rebuild_contract: contracts[0] ?? null,
      inventory_rebuild_contracts: contracts,
      inventory_rebuild_warnings: inventoryWarnings(preview),
      backend_hint: backendHint,
      meal_titles: contractMealTitles(contracts),
      server_today_ymd: firstYmd(shadow.server_today_ymd, plan.server_today_ymd),
    },
  };
}

/**
 * Passes with no blockers, since every() on an empty list is true, and with FAMILY_UNSUPPORTED
 * alone. One other non-blank blocker is enough to drop the contract.
 */
function isOfferedRebuild(contract: JsonRecord): boolean {
  const blockers = blockersOf(contract).map(readText);
  return (
    readText(contract.patch_kind) === INVENTORY_REBUILD_PATCH_KIND &&
    OFFERED_STATUSES.includes(readText(contract.status)) &&
    blockers.every((blocker) => blocker === '' || blocker === FAMILY_UNSUPPORTED)
  );
}
