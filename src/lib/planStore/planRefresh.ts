import { isAbortError, isTimeoutError, withDeadline } from '../api/deadline';
import { clock, MINUTE_MS } from '../clock';
import { firstText, isRecord, readRecord } from '../read';
import { heldScope, replaceState, watchForClear, type HeldScope } from './heldPlans';
import { hydrate } from './planHydration';
import { requestPlanSnapshot, type SnapshotAnswer } from './planSnapshotClient';
import {
  answeredPersonalRevision,
  metadataForPlan,
  reachesRevision,
  safeRevision,
  snapshotHardExpired,
  type SnapshotResponse,
} from './planSnapshotMetadata';
import { dropPlan, holdAndPersist } from './planStorage';
import { clearPlanStoreForUser, publishPlanStoreSnapshot } from './planStore';
import { normalizeQuery, type PlanStoreQuery } from './planStoreQuery';
import {
  emptyState,
  hardExpiredState,
  holdsExpiredPlan,
  readyState,
  stateWithoutPlan,
  type PlanRefreshResult,
  type PlanStoreState,
} from './planStoreState';

const DEFAULT_STALE_TIME_MS = MINUTE_MS;
const DEFAULT_TIMEOUT_MS = 2500;
/** No screen waits for this refresh, so a slow line may take its time. */
const UNWATCHED_TIMEOUT_MS = 10_000;
const MIN_TIMEOUT_MS = 250;

interface PlanRefreshOptions {
  /** Asks even when the plan is fresh. A refresh already pending is joined all the same. */
  force?: boolean;
  staleTimeMs?: number;
  /** For the whole refresh: retries and the reading of the body included. */
  timeoutMs?: number;
}

/** Brings a scope up to date, one request at a time. Never fails, and a failure never costs a usable plan. */
export async function refreshPlanSnapshot(
  query: PlanStoreQuery,
  {
    force = false,
    staleTimeMs = DEFAULT_STALE_TIME_MS,
    timeoutMs = DEFAULT_TIMEOUT_MS,
  }: PlanRefreshOptions = {},
): Promise<PlanRefreshResult> {
  const scope = normalizeQuery(query);
  if (!scope.userId) return { outcome: 'error', state: emptyState() };

  const held = heldScope(scope);
  await hydrate(held);
  if (!force && isFresh(held.state, staleTimeMs)) return { outcome: 'skipped_fresh', state: held.state };

  const deadlineMs = Number.isFinite(timeoutMs) ? Math.max(MIN_TIMEOUT_MS, timeoutMs) : DEFAULT_TIMEOUT_MS;
  return held.refresh?.result ?? startRefresh(held, deadlineMs);
}

/** For after a write. A pending refresh may have been answered before it, so that one is waited out, not joined. */
export async function refreshPlanSnapshotAnew(query: PlanStoreQuery): Promise<PlanRefreshResult> {
  await heldScope(normalizeQuery(query)).refresh?.result;
  return refreshPlanSnapshot(query, { force: true, timeoutMs: UNWATCHED_TIMEOUT_MS });
}

function isFresh(state: PlanStoreState, staleTimeMs: number): boolean {
  const validatedAt = state.metadata?.validatedAt ?? 0;
  const ageMs = clock.now() - validatedAt;
  return validatedAt > 0 && ageMs >= 0 && ageMs < staleTimeMs && !holdsExpiredPlan(state);
}

function startRefresh(held: HeldScope, timeoutMs: number): Promise<PlanRefreshResult> {
  const { scope, state: known } = held;
  const wasCleared = watchForClear(scope.userId);
  const controller = new AbortController();
  const changes: PlanStoreState[] = [];

  const result = withDeadline({ timeoutMs, signal: controller.signal }, (signal) =>
    requestPlanSnapshot(scope, known, signal),
  )
    .catch(failedAnswer)
    .then((answer): PlanRefreshResult | Promise<PlanRefreshResult> => {
      if (wasCleared()) return { outcome: 'unauthorized', state: emptyState() };
      held.refresh = undefined;
      return takeAnswer(held, answer, changes);
    });

  held.refresh = { result, changes, abort: () => controller.abort() };
  replaceState(held, { ...known, status: 'refreshing', hydrated: true, error: '' });
  return result;
}

function failedAnswer(error: unknown): SnapshotAnswer {
  const timedOut = isTimeoutError(error) || isAbortError(error);
  const code = timedOut
    ? 'plan_snapshot_timeout'
    : firstText(readRecord(error).message, 'plan_snapshot_failed');
  return { kind: 'failed', code };
}

/**
 * The answer is laid against the state as it is now, not as it was when the request left: `changes` are the
 * receipts, invalidations and publishes that came in between, and the answer knows nothing of them.
 */
function takeAnswer(held: HeldScope, answer: SnapshotAnswer, changes: PlanStoreState[]) {
  switch (answer.kind) {
    case 'payload':
      return takePayload(held, answer.payload, answer.response, changes);
    case 'not_modified':
      return takeNotModified(held, answer.response, changes);
    case 'not_found':
      return takeNotFound(held, answer.response);
    case 'incompatible':
      return incompatible(dropPlan(held, stateWithoutPlan('incompatible', answer.code)));
    case 'unauthorized':
      return takeRefusal(held, answer.code);
    case 'failed':
      return takeFailure(held, answer.code);
  }
}

function takePayload(
  held: HeldScope,
  plan: unknown,
  response: SnapshotResponse,
  changes: PlanStoreState[],
): PlanRefreshResult {
  if (!isRecord(plan))
    return incompatible(
      dropPlan(held, stateWithoutPlan('incompatible', 'plan_snapshot_payload_incompatible')),
    );

  const arrival = { plan, source: 'snapshot_endpoint', response } as const;
  if (snapshotHardExpired(metadataForPlan(held.scope, { ...arrival, previous: held.state.metadata })))
    return incompatible(dropPlan(held, hardExpiredState()));

  const revision = answeredPersonalRevision(response);
  const isOvertaken = changes.some(({ metadata }) => !reachesRevision(revision, metadata?.personalRevision));
  const needsRevalidation = changes.some(({ metadata }) => metadata?.validatedAt === 0);
  const state = isOvertaken
    ? null
    : publishPlanStoreSnapshot({ query: held.scope, ...arrival, needsRevalidation });
  return state ? { outcome: 'fresh', state } : takeFailure(held, 'plan_snapshot_publish_failed');
}

function takeNotModified(
  held: HeldScope,
  response: SnapshotResponse,
  changes: PlanStoreState[],
): PlanRefreshResult {
  const { plan, metadata: previous } = held.state;
  if (!plan) return incompatible(held.state);
  if (changes.length > 0) return { outcome: 'not_modified', state: held.state };

  const confirmed = metadataForPlan(held.scope, { plan, source: 'snapshot_endpoint', previous, response });
  const state = readyState(plan, { ...confirmed, storedAt: previous.storedAt });
  if (holdsExpiredPlan(state)) return incompatible(replaceState(held, hardExpiredState()));
  return { outcome: 'not_modified', state: holdAndPersist(held, state) };
}

function takeNotFound(held: HeldScope, response: SnapshotResponse): PlanRefreshResult {
  const { plan, metadata } = held.state;
  if (!plan) return notFound(replaceState(held, stateWithoutPlan('empty', 'plan_snapshot_not_found')));
  if (snapshotHardExpired(metadata)) return incompatible(dropPlan(held, hardExpiredState()));

  const announced = held.scope.scope === 'personal' ? safeRevision(answeredPersonalRevision(response)) : null;
  const reflected = safeRevision(metadata.personalRevision);
  if (announced === null || reflected === null || announced <= reflected)
    return notFound(replaceState(held, readyState(plan, metadata, 'plan_snapshot_not_found')));

  // The plan stays visible, but cannot be edited until the snapshot of the newer revision is ready.
  const minimum = Math.max(announced, safeRevision(metadata.minimumPersonalRevision) ?? 0);
  const awaiting = readyState(
    plan,
    {
      ...metadata,
      minimumPersonalRevision: String(minimum),
      etag: '',
      validatedAt: 0,
      source: 'snapshot_miss',
    },
    'plan_snapshot_revision_pending',
  );
  return notFound(holdAndPersist(held, awaiting));
}

async function takeRefusal(held: HeldScope, code: string): Promise<PlanRefreshResult> {
  const cleared = clearPlanStoreForUser(held.scope.userId);
  const state = replaceState(held, stateWithoutPlan('error', code));
  await cleared;
  return { outcome: 'unauthorized', state };
}

function takeFailure(held: HeldScope, code: string): PlanRefreshResult {
  if (holdsExpiredPlan(held.state)) return incompatible(replaceState(held, hardExpiredState()));
  const { plan, metadata } = held.state;
  const state = plan ? readyState(plan, metadata, code) : stateWithoutPlan('error', code);
  return { outcome: 'error', state: replaceState(held, state) };
}

function incompatible(state: PlanStoreState): PlanRefreshResult {
  return { outcome: 'incompatible', state };
}

function notFound(state: PlanStoreState): PlanRefreshResult {
  return { outcome: 'not_found', state };
}
