import { getPersonalPlanMutationCapability, hydratePlanStore } from './planStore';
import { personalPlanMutationStoreQuery } from './planStoreQuery';

/** The revision on which a change may wait in the outbox; null when it has to be sent at once. */
export async function grantedBaseRevision(userId: string, planner: string): Promise<number | null> {
  const query = personalPlanMutationStoreQuery(userId);
  await hydratePlanStore(query);
  return planner === query.planner ? getPersonalPlanMutationCapability(query).baseRevision : null;
}
