/**
 * The last plan received for each scope: held in memory, with the newest few on the disk, so that screens can
 * draw at once. `planRefresh` brings it up to date and `planReceipts` takes confirmed changes into it.
 */
import { isRecord, readText } from '../read';
import { ownIdentity } from '../session/authSession';
import { forgetPlansOf, heldScope } from './heldPlans';
import { hydrate } from './planHydration';
import {
  answeredPersonalRevision,
  metadataForPlan,
  reachesRevision,
  safeRevision,
  type PlanSource,
  type SnapshotResponse,
} from './planSnapshotMetadata';
import { holdAndPersist, removeStoredPlansOf } from './planStorage';
import { normalizeQuery, type PlanStoreQuery } from './planStoreQuery';
import { emptyState, readyState, type PlanStoreState } from './planStoreState';

/** The same object until the scope changes. */
export function getPlanStoreState(query: PlanStoreQuery): PlanStoreState {
  return heldScope(normalizeQuery(query)).state;
}

export function subscribePlanStore(query: PlanStoreQuery, listener: () => void): () => void {
  const { listeners } = heldScope(normalizeQuery(query));
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export async function hydratePlanStore(query: PlanStoreQuery): Promise<PlanStoreState> {
  const scope = normalizeQuery(query);
  return scope.userId ? hydrate(heldScope(scope)) : emptyState();
}

export async function hydrateActiveAccountPlanStore(
  query: Omit<PlanStoreQuery, 'userId'> = {},
): Promise<{ userId: string; state: PlanStoreState }> {
  const userId = await ownIdentity();
  return { userId, state: await hydratePlanStore({ ...query, userId }) };
}

interface PlanPublication {
  query: PlanStoreQuery;
  plan: unknown;
  source?: PlanSource;
  response?: SnapshotResponse | null;
  /** The plan is shown, but does not spare the next refresh. */
  needsRevalidation?: boolean;
}

/** Null when refused: no user, no plan, or a snapshot older than a change known to be applied. */
export function publishPlanStoreSnapshot({
  query,
  plan,
  source = 'legacy_plan',
  response,
  needsRevalidation = false,
}: PlanPublication): PlanStoreState | null {
  const scope = normalizeQuery(query);
  if (!scope.userId || !isRecord(plan)) return null;

  const held = heldScope(scope);
  const previous = held.state.metadata;
  // Screens publish what they draw and draw what is published; this ends the circle.
  if (source === 'legacy_plan' && held.state.plan === plan) return held.state;
  if (
    source === 'snapshot_endpoint' &&
    !reachesRevision(answeredPersonalRevision(response), previous?.minimumPersonalRevision)
  )
    return null;

  const metadata = metadataForPlan(scope, { plan, source, previous, response });
  return holdAndPersist(
    held,
    readyState(plan, needsRevalidation ? { ...metadata, validatedAt: 0 } : metadata),
  );
}

type PlanMutationCapability =
  { enabled: true; baseRevision: number } | { enabled: false; baseRevision: null };

/** Whether the member's own plan may be changed now, and on which revision. Does not consult the disk. */
export function getPersonalPlanMutationCapability(query: PlanStoreQuery): PlanMutationCapability {
  const { metadata } = getPlanStoreState(query);
  const baseRevision = safeRevision(metadata?.personalRevision);
  const enabled =
    metadata?.scope === 'personal' &&
    metadata.mutationContractVersion === 1 &&
    baseRevision !== null &&
    reachesRevision(baseRevision, metadata.minimumPersonalRevision);
  return enabled ? { enabled, baseRevision } : { enabled, baseRevision: null };
}

export { clearAllPlanStoreSnapshots } from './planStorage';

/** As `clearAllPlanStoreSnapshots`, for one member. */
export async function clearPlanStoreForUser(userId: string): Promise<void> {
  const owner = readText(userId);
  if (!owner) return;
  const removal = removeStoredPlansOf(owner);
  forgetPlansOf(owner);
  await removal;
}
