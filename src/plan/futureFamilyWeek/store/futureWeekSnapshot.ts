/** One accepted copy of a coming family week: as readers get it, and as it lies on the disk. */
import { familyFenceKey, normalizeFamilyDependencyFence } from '@/lib/family/familyDependencyFence';
import { addDays, type LocalDay } from '@/lib/localDay';
import { parseJson, readRecord, readText } from '@/lib/read';
import { storageKey } from '@/lib/storageKey';
import {
  type FutureFamilyWeekIdentity,
  readFutureFamilyWeekIdentity,
  targetScopeKey,
} from './futureWeekIdentity';
import { type AcceptedFutureWeek, prepareFutureFamilyWeekPublish } from './publishDecision';

/**
 * Written into each stored copy; parsePersistedSnapshot drops a copy that carries another number.
 */
export const FUTURE_FAMILY_WEEK_STORE_SCHEMA_VERSION = 1;
export const SNAPSHOT_KEY_PREFIX = 'dorvak:future-family-week:snapshot:v1:';
const MAX_ETAG_CHARS = 512;

/**
 * How and when a copy arrived, kept apart from what the week contains.
 */
interface Receipt {
  /** Empty when the answer had none that can be sent back. */
  etag: string;
  storedAt: number;
  /** When the service last sent or confirmed this copy. */
  validatedAt: number;
  /**
   * Not written to the disk: whatever is read back becomes 'persisted'.
   */
  source: 'network' | 'not_modified' | 'persisted';
}

export type FutureFamilyWeekPublicSnapshot = AcceptedFutureWeek & Readonly<Receipt & { storageKey: string }>;

/**
 * The key is computed from the week itself and not passed in, so the two cannot disagree.
 */
export function snapshotOf(week: AcceptedFutureWeek, receipt: Receipt): FutureFamilyWeekPublicSnapshot {
  return { ...week, ...receipt, storageKey: snapshotStorageKey(week) };
}

/**
 * Fence and strategy revision are part of the key, so a change in either changes what the key is
 * made from, even for the same week. JSON keeps the borders between parts: 'a' and 'bc' do not
 * read the same as 'ab' and 'c'.
 */
function snapshotStorageKey({ identity, fence, viewerStrategyRevision }: AcceptedFutureWeek): string {
  const parts = [targetScopeKey(identity), familyFenceKey(fence), viewerStrategyRevision];
  return storageKey(SNAPSHOT_KEY_PREFIX, JSON.stringify(parts));
}

/**
 * A tag that is too long or holds a line break becomes empty and is not cut, because a shortened
 * tag would no longer name the same answer. 512 characters pass, 513 do not.
 */
export function readEntityTag(value: unknown): string {
  const tag = readText(value);
  return tag.length <= MAX_ETAG_CHARS && !/[\r\n]/.test(tag) ? tag : '';
}

/** 0 for what is no time. */
export function readTimestamp(value: unknown): number {
  // Text is converted as well: '1700.9' gives 1700, while 'abc', Infinity and -5 give 0.
  const time = Number(value);
  return Number.isFinite(time) && time > 0 ? Math.floor(time) : 0;
}

/**
 * Derived from the function, so a field added to the stored form shows up in the type by itself.
 */
export type FutureFamilyWeekSnapshot = ReturnType<typeof storedFormOf>;

/**
 * Leaves out `rows`, `source` and `storageKey`: the first is rebuilt from the payload's
 * `week_plan`, the others are set again on reading. Fence, revision, state and display mode are
 * noted beside the payload so that parsePersistedSnapshot can compare them with what the payload
 * yields.
 */
export function storedFormOf(snapshot: FutureFamilyWeekPublicSnapshot) {
  const { identity } = snapshot;
  return {
    schema_version: FUTURE_FAMILY_WEEK_STORE_SCHEMA_VERSION,
    target_scope_key: targetScopeKey(identity),
    identity: {
      user_id: identity.userId,
      family_id: identity.familyId,
      active_member_user_ids: identity.activeMemberUserIds,
      source_week_index: identity.sourceWeekIndex,
      target_week_index: identity.targetWeekIndex,
      target_week_start_ymd: identity.targetWeekStartYmd,
      expected_viewer_strategy_revision: identity.expectedViewerStrategyRevision ?? '',
      request_token: identity.requestToken,
    },
    family_dependency_fence: snapshot.fence,
    viewer_strategy_revision: snapshot.viewerStrategyRevision,
    viewer_strategy_state: snapshot.viewerStrategyState,
    viewer_strategy_display_mode: snapshot.displayMode,
    viewer_strategy_segments: snapshot.strategySegments,
    etag: snapshot.etag,
    stored_at: snapshot.storedAt,
    validated_at: snapshot.validatedAt,
    payload: snapshot.payload,
  };
}

/**
 * A stored copy is trusted no more than an answer: it has to be accepted anew, and to agree with what was noted
 * beside it and with its key. Without `todayYmd` it is judged as on the eve of its week.
 */
export function parsePersistedSnapshot(
  text: string,
  key: string,
  todayYmd?: LocalDay,
): FutureFamilyWeekPublicSnapshot | null {
  const stored = readRecord(parseJson(text));
  const identity = readStoredIdentity(stored.identity);
  const fence = normalizeFamilyDependencyFence(stored.family_dependency_fence);
  if (Number(stored.schema_version) !== FUTURE_FAMILY_WEEK_STORE_SCHEMA_VERSION || !identity || !fence)
    return null;

  // The payload goes through the same checks as a fresh answer. One identity serves as both the
  // requested and the active one, since no request is running that it could differ from. The noted
  // fence is the lower bound. For a week from 2025-03-10 the default day is 2025-03-09, the last
  // one on which the week still counts as future; a given `todayYmd` on or after the start yields
  // null.
  const week = prepareFutureFamilyWeekPublish({
    requestedIdentity: identity,
    activeIdentity: identity,
    response: stored.payload,
    minimumFence: fence,
    todayYmd: todayYmd ?? addDays(identity.targetWeekStartYmd, -1),
  });
  if (!week.accepted) return null;

  const snapshot = snapshotOf(week, {
    etag: readEntityTag(stored.etag),
    storedAt: readTimestamp(stored.stored_at),
    validatedAt: readTimestamp(stored.validated_at),
    source: 'persisted',
  });
  // Acceptance only asks for a fence no older than the noted one, so equality is tested here. The
  // stored identity must already be pinned to the accepted revision; one saved with an empty
  // revision does not agree.
  const agrees =
    snapshot.storageKey === key &&
    stored.target_scope_key === targetScopeKey(identity) &&
    familyFenceKey(fence) === familyFenceKey(week.fence) &&
    identity.expectedViewerStrategyRevision === week.viewerStrategyRevision &&
    readText(stored.viewer_strategy_revision) === week.viewerStrategyRevision &&
    stored.viewer_strategy_state === week.viewerStrategyState &&
    stored.viewer_strategy_display_mode === week.displayMode;
  // A time that readTimestamp turned into 0 makes the copy unusable, even if its content is sound.
  return agrees && snapshot.storedAt > 0 && snapshot.validatedAt > 0 ? snapshot : null;
}

/**
 * Only renames the fields from the stored snake form; the values stay unknown until
 * readFutureFamilyWeekIdentity has judged them, and its null refuses the copy.
 */
function readStoredIdentity(value: unknown): FutureFamilyWeekIdentity | null {
  const stored = readRecord(value);
  return readFutureFamilyWeekIdentity({
    userId: stored.user_id,
    familyId: stored.family_id,
    activeMemberUserIds: stored.active_member_user_ids,
    sourceWeekIndex: stored.source_week_index,
    targetWeekIndex: stored.target_week_index,
    targetWeekStartYmd: stored.target_week_start_ymd,
    expectedViewerStrategyRevision: stored.expected_viewer_strategy_revision,
    requestToken: stored.request_token,
  });
}
