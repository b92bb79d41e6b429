/** The list of stored copies. It says enough of each to find one, and to keep the disk within bounds, unread. */
import {
  type FamilyDependencyFence,
  normalizeFamilyDependencyFence,
} from '@/lib/family/familyDependencyFence';
import type { LocalDay } from '@/lib/localDay';
import { parseJson, readRecord, readRecords, readText, readWholeNumber } from '@/lib/read';
import { exactYmd, targetScopeKey } from './futureWeekIdentity';
import {
  FUTURE_FAMILY_WEEK_STORE_SCHEMA_VERSION,
  type FutureFamilyWeekPublicSnapshot,
  readTimestamp,
  SNAPSHOT_KEY_PREFIX,
} from './futureWeekSnapshot';

export const INDEX_KEY = 'dorvak:future-family-week:index:v1';

/**
 * Two copies of the largest size take 3,000,000 characters and fit the total; a third of that size
 * does not, even while the count of six is far off.
 */
export const FUTURE_FAMILY_WEEK_STORE_LIMITS = {
  maxGlobalSnapshots: 6,
  maxViewerSnapshots: 2,
  maxSnapshotChars: 1_500_000,
  maxTotalSnapshotChars: 3_500_000,
} as const;

const LIMITS = FUTURE_FAMILY_WEEK_STORE_LIMITS;

/** What a lookup asks of a copy, be it held or stored. */
export interface CopyLabel {
  storage_key: string;
  target_scope_key: string;
  viewer_user_id: string;
  family_id: string;
  member_set_key: string;
  target_week_start_ymd: LocalDay;
  viewer_strategy_revision: string;
  family_dependency_fence: FamilyDependencyFence;
  stored_at: number;
  validated_at: number;
}

export interface FutureFamilyWeekIndexEntry extends CopyLabel {
  /**
   * The length of the stored JSON text in string units, not bytes. `boundEntries` adds these up
   * without reading the copies.
   */
  payload_chars: number;
}

type Entry = FutureFamilyWeekIndexEntry;

/**
 * Gives a held week the same form as an index entry, so one test can be put to memory and disk
 * alike. `find` also uses it to check a copy's content after its entry has matched.
 */
export function labelOf(snapshot: FutureFamilyWeekPublicSnapshot): CopyLabel {
  const { identity } = snapshot;
  return {
    storage_key: snapshot.storageKey,
    target_scope_key: targetScopeKey(identity),
    viewer_user_id: identity.userId,
    family_id: identity.familyId,
    member_set_key: identity.memberSetKey,
    target_week_start_ymd: identity.targetWeekStartYmd,
    viewer_strategy_revision: snapshot.viewerStrategyRevision,
    family_dependency_fence: snapshot.fence,
    stored_at: snapshot.storedAt,
    validated_at: snapshot.validatedAt,
  };
}

export function indexText(entries: Entry[]): string {
  return JSON.stringify({ schema_version: FUTURE_FAMILY_WEEK_STORE_SCHEMA_VERSION, entries });
}

/** An entry that cannot be read is left out alone. */
export function parseIndex(text: string | null): Entry[] {
  const { schema_version, entries } = readRecord(parseJson(text));
  // A missing, broken or differently versioned index counts as empty, and the next write puts a
  // new one in its place.
  if (schema_version !== FUTURE_FAMILY_WEEK_STORE_SCHEMA_VERSION) return [];
  return readRecords(entries).flatMap((stored) => {
    const fence = normalizeFamilyDependencyFence(stored.family_dependency_fence);
    const weekStart = exactYmd(readText(stored.target_week_start_ymd));
    // Checked before the entry is built, because its type allows null for neither.
    if (!fence || !weekStart) return [];
    const entry: Entry = {
      storage_key: readText(stored.storage_key),
      target_scope_key: readText(stored.target_scope_key),
      viewer_user_id: readText(stored.viewer_user_id),
      family_id: readText(stored.family_id),
      member_set_key: readText(stored.member_set_key),
      target_week_start_ymd: weekStart,
      viewer_strategy_revision: readText(stored.viewer_strategy_revision),
      family_dependency_fence: fence,
      stored_at: readTimestamp(stored.stored_at),
      validated_at: readTimestamp(stored.validated_at),
      payload_chars: readWholeNumber(stored.payload_chars) ?? 0,
    };
    // An empty text, a time of 0 or a length of 0 makes the entry invalid. The prefix check keeps
    // a damaged index from leading to reads or removals of keys that belong to other data.
    const isValid =
      Object.values(entry).every(Boolean) &&
      entry.storage_key.startsWith(SNAPSHOT_KEY_PREFIX) &&
      entry.payload_chars <= LIMITS.maxSnapshotChars;
    return isValid ? [entry] : [];
  });
}

export function newestFirst(entries: Entry[]): Entry[] {
  const timeOf = (entry: Entry) => Math.max(entry.validated_at, entry.stored_at);
  // Sorts a copy, as `sort` would reorder the caller's list. Entries of equal time keep their
  // order, so the new entry that `schedulePersist` puts first wins a tie.
  return [...entries].sort((a, b) => timeOf(b) - timeOf(a));
}

/** The entries that stay, newest first. One that does not fit makes way for a smaller or another viewer's. */
export function boundEntries(entries: Entry[]): Entry[] {
  const kept: Entry[] = [];
  let keptChars = 0;
  for (const entry of newestFirst(entries)) {
    // The limit of two counts a viewer within one family; the same person in another family is
    // counted apart.
    const ofSameViewer = kept.filter(
      (other) => other.viewer_user_id === entry.viewer_user_id && other.family_id === entry.family_id,
    );
    const fits =
      kept.length < LIMITS.maxGlobalSnapshots &&
      ofSameViewer.length < LIMITS.maxViewerSnapshots &&
      keptChars + entry.payload_chars <= LIMITS.maxTotalSnapshotChars;
    // Goes on instead of stopping. For four different viewers with 1,500,000, 1,500,000, 1,000,000
    // and 400,000 characters, newest first, the third would reach 4,000,000 and is left out, while
    // the fourth brings the total to 3,400,000 and stays.
    if (!fits) continue;
    kept.push(entry);
    keptChars += entry.payload_chars;
  }
  return kept;
}
