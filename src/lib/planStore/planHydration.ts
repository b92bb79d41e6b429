/*
 * Brings a scope's state into memory from the disk the first time it is asked for, and answers
 * from memory after that. A first call reads the stored text and accepts it only if it names
 * exactly this scope; when nothing is stored, it tries the older single copy. Whatever was read
 * goes through the expiry check before it is held. A clear or a publish that happens during the
 * read wins over what the disk gave.
 */
import { isRecord, parseJson, readRecord, readText, type JsonRecord } from '../read';
import { replaceState, watchForClear, type HeldScope } from './heldPlans';
import { planOwnerId, type PlanPayload } from './planPayload';
import {
  effectiveWeekIndex,
  metadataForPlan,
  mutationContractVersion,
  PLAN_STORE_SCHEMA_VERSION,
  snapshotHardExpired,
  type PlanSnapshotMetadata,
} from './planSnapshotMetadata';
import { dropPlan, holdAndPersist, readAfterClears } from './planStorage';
import { legacyLatestCopyKey, storageKey } from './planStorageKeys';
import { normalizeWeekIndex, type PlanScope } from './planStoreQuery';
import {
  emptyState,
  hardExpiredState,
  holdsExpiredPlan,
  readyState,
  stateWithoutPlan,
  type PlanStoreState,
  type StateWithPlan,
} from './planStoreState';

/**
 * Compared as text, one by one. The week index and the automatic flag are normalized first, so
 * they are compared apart from these.
 */
const TEXT_SCOPE_FIELDS = ['userId', 'scope', 'familyId', 'planner', 'view'] as const;

/** The scope's state, from the disk if it has not been consulted yet, and never with an expired plan. */
export async function hydrate(held: HeldScope): Promise<PlanStoreState> {
  if (held.state.hydrated) return dropIfExpired(held);
  // Calls that arrive during the first read share its promise. A clear removes it, so the next
  // call starts a read of its own.
  held.load ??= load(held);
  return held.load;
}

/**
 * Memory is checked again on each call, because a plan that was good when it was read can expire
 * while it is held.
 */
function dropIfExpired(held: HeldScope): PlanStoreState {
  return holdsExpiredPlan(held.state) ? dropPlan(held, hardExpiredState()) : held.state;
}

async function load(held: HeldScope): Promise<PlanStoreState> {
  const wasCleared = watchForClear(held.scope.userId);
  const stored = await readStoredState(held.scope);
  // The text just read belongs to plans that have been forgotten, so it is discarded. `held.load`
  // is left alone here: the clear has already reset it, and a newer read may have taken its place.
  if (wasCleared()) return held.state;

  held.load = undefined;
  // Whatever was published while the disk was being read is newer.
  if (held.state.hydrated) return dropIfExpired(held);
  if (holdsExpiredPlan(stored)) return dropPlan(held, hardExpiredState());
  // A migrated plan is stored under the scope's own key, so that the next start finds it there.
  // One read from that key has the source 'persisted' and needs no second write.
  const isMigrated = stored.plan && stored.metadata.source === 'legacy_plan';
  return isMigrated ? holdAndPersist(held, stored) : replaceState(held, stored);
}

/**
 * A failed read or broken JSON becomes an error state here, so it does not reject the promise that
 * several callers may share.
 */
async function readStoredState(scope: PlanScope): Promise<PlanStoreState> {
  try {
    const text = await readAfterClears(storageKey(scope));
    if (!text) return (await migrateLegacyPlanSnapshot(scope)) ?? emptyState();

    const snapshot: unknown = JSON.parse(text);
    return compatiblePersistedSnapshot(snapshot, scope)
      ? readyState(snapshot.plan, readStoredMetadata(snapshot, scope))
      : stateWithoutPlan('incompatible', 'plan_snapshot_incompatible');
  } catch {
    return stateWithoutPlan('error', 'plan_snapshot_hydration_failed');
  }
}

interface PlanStoreSnapshot {
  plan: PlanPayload;
  metadata: JsonRecord;
}

/**
 * A version kept as text passes, since it goes through `Number`. A missing `autoWeek` counts as
 * false and so matches only a scope that names its week.
 */
function compatiblePersistedSnapshot(snapshot: unknown, scope: PlanScope): snapshot is PlanStoreSnapshot {
  const { schema_version, plan, metadata } = readRecord(snapshot);
  return (
    Number(schema_version) === PLAN_STORE_SCHEMA_VERSION &&
    isRecord(plan) &&
    isRecord(metadata) &&
    TEXT_SCOPE_FIELDS.every((field) => readText(metadata[field]) === scope[field]) &&
    normalizeWeekIndex(metadata.requestedWeekIndex) === scope.requestedWeekIndex &&
    Boolean(metadata.autoWeek) === scope.autoWeek
  );
}

/**
 * Only known fields are carried over, and unreadable times become 0. The effective week is worked
 * out from the plan, not taken from the stored metadata.
 */
function readStoredMetadata({ plan, metadata }: PlanStoreSnapshot, scope: PlanScope): PlanSnapshotMetadata {
  return {
    schemaVersion: PLAN_STORE_SCHEMA_VERSION,
    payloadSchemaVersion: readText(metadata.payloadSchemaVersion),
    mutationContractVersion: mutationContractVersion(metadata.mutationContractVersion),
    snapshotRevision: readText(metadata.snapshotRevision),
    dependencyRevision: readText(metadata.dependencyRevision),
    personalRevision: readText(metadata.personalRevision),
    minimumPersonalRevision: readText(metadata.minimumPersonalRevision),
    snapshotId: readText(metadata.snapshotId),
    ...scope,
    effectiveWeekIndex: effectiveWeekIndex(plan),
    weekKey: readText(metadata.weekKey),
    etag: readText(metadata.etag),
    generatedAt: Number(metadata.generatedAt) || 0,
    storedAt: Number(metadata.storedAt) || 0,
    validatedAt: Number(metadata.validatedAt) || 0,
    source: 'persisted',
  };
}

/** The current week's plan as an earlier version of the app left it, dated as it was then. */
async function migrateLegacyPlanSnapshot(scope: PlanScope): Promise<StateWithPlan | null> {
  if (scope.scope !== 'personal' || scope.requestedWeekIndex !== 0 || !scope.autoWeek) return null;

  // A failed read counts as no copy. Without this catch it would end as a hydration error instead
  // of an empty state.
  const text = await readAfterClears(legacyLatestCopyKey(scope)).catch(() => null);
  const { ts, data: plan } = readRecord(parseJson(text));
  if (!isRecord(plan)) return null;

  const metadata = metadataForPlan(scope, { plan, source: 'legacy_plan', now: Number(ts) });
  // An owner or view that the plan does not state is accepted; one that it states must be the
  // scope's.
  const isForThisScope =
    ['', scope.userId].includes(planOwnerId(plan)) && ['', scope.view].includes(readText(plan.response_view));
  return isForThisScope && !snapshotHardExpired(metadata) ? readyState(plan, metadata) : null;
}
