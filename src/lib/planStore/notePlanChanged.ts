import { invalidateFamilyWeekPlan } from '../family/familyWeekInvalidation';
import { noteConfirmedChange } from './confirmedChanges';
import { invalidatePlanStoreMutationContracts } from './planReceipts';
import { refreshPlanSnapshotAnew } from './planRefresh';
import { hydratePlanStore } from './planStore';
import type { PlanStoreQuery } from './planStoreQuery';

/**
 * For a write that has changed the member's meals, or may have, without saying how. No held plan passes for fresh
 * afterwards, and the new one is fetched while there still is a connection. Never fails.
 */
export async function notePlanChanged(query: PlanStoreQuery, code?: string): Promise<void> {
  noteConfirmedChange();
  await Promise.allSettled([hydratePlanStore(query), invalidateFamilyWeekPlan()]);
  if (invalidatePlanStoreMutationContracts(query, code).plan) void refreshPlanSnapshotAnew(query);
}
