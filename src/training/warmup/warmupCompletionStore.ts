/** Which warm-up and cool-down items of a day were ticked. The service never hears of them. */
import { clock, DAY_MS } from '@/lib/clock';
import { parseJson, readLenientNumber, readList, readRecord, readText } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import { onClear } from '@/lib/session/memberData';
import { storageKey } from '@/lib/storageKey';
import { keyValueStore } from '@/platform/keyValueStore';
import { firstSet } from '../workout/fields';

const MAX_AGE_MS = 21 * DAY_MS;
const MAX_DAYS = 21;
const MAX_KEYS = 24;

export interface WarmupCompletionScope {
  userId: string;
  ymd: string;
  weekIndex: number;
  dayIndex: number;
  /**
   * Null means the revision is not known, and then a stored record of whatever revision is
   * accepted.
   */
  planRevisionId: string | null;
}

export interface WarmupCompletionSnapshot {
  schema_version: 1;
  user_id: string;
  ymd: string;
  week_index: number;
  day_index: number;
  plan_revision_id: string | null;
  completed_keys: string[];
  updated_at: number;
}

/** Reads and the prune wait their turn too: both remove records, and must not take a mark just written. */
const turns = createSerialQueue();
/**
 * Users whose prune is scheduled or running, so that several loads in a row start only one.
 */
const usersBeingPruned = new Set<string>();

export const flushWarmupCompletionWritesForAccountDeletion = turns.settled;
// Lets a write that is under way finish before the member's data is cleared; otherwise it could
// land afterwards and bring a record back.
onClear('warmupMarks', flushWarmupCompletionWritesForAccountDeletion);

/**
 * Weeks count from 0 and days from 0 to 6. isInteger also rejects NaN and fractions, which would
 * otherwise end up in the storage key.
 */
export const scopeIsComplete = ({ userId, ymd, weekIndex, dayIndex }: WarmupCompletionScope) =>
  userId !== '' &&
  /^\d{4}-\d\d-\d\d$/.test(ymd) &&
  [weekIndex, dayIndex].every((index) => Number.isInteger(index) && index >= 0) &&
  dayIndex <= 6;

/**
 * The closing colon keeps the prefix of 'usr_1' from matching the records of 'usr_10'.
 */
const userStoragePrefix = (userId: string) => `${storageKey('dorvak.trainingWarmupCompletion.v1:', userId)}:`;

/**
 * The plan revision is not part of the key, so a day has one record, and normalizedSnapshot
 * decides whether it still fits the plan.
 */
export const warmupCompletionStorageKey = ({ userId, ymd, weekIndex, dayIndex }: WarmupCompletionScope) =>
  `${userStoragePrefix(userId)}${ymd}:${weekIndex}:${dayIndex}`;

export async function loadWarmupCompletionSnapshot(scope: WarmupCompletionScope) {
  // An incomplete scope gives null without touching the storage.
  const snapshot = scopeIsComplete(scope) ? await turns.run(() => readSnapshot(scope)) : null;
  schedulePrune(scope.userId);
  return snapshot;
}

/** Gives the record as written, which lacks the key when the day was full. */
export async function setWarmupCompleted(mark: {
  scope: WarmupCompletionScope;
  exerciseKey: string;
  completed: boolean;
}): Promise<WarmupCompletionSnapshot> {
  const { scope, exerciseKey, completed } = mark;
  if (!scopeIsComplete(scope) || !exerciseKey) throw new Error('warmup_completion_scope_invalid');
  // Reading and writing share one turn. If they were separate, two quick ticks could both start
  // from the same old record, and the second write would erase the first tick.
  return turns.run(async () => {
    const keys = new Set((await readSnapshot(scope))?.completed_keys);
    if (completed) keys.add(exerciseKey);
    else keys.delete(exerciseKey);
    // Each write renews the time, also when a tick is removed, so a day's age counts from its last
    // change.
    const snapshot = snapshotOf(scope, [...keys], clock.now());
    await keyValueStore.set(warmupCompletionStorageKey(scope), JSON.stringify(snapshot));
    return snapshot;
  });
}

export function pruneWarmupCompletionSnapshots(userId: string): Promise<void> {
  return turns.run(async () => {
    // The prefix limits the prune to this user; other members' records on the phone are left
    // alone.
    const keys = (await keyValueStore.keys()).filter((key) => key.startsWith(userStoragePrefix(userId)));
    if (keys.length === 0) return;
    const texts = await keyValueStore.getMany(keys);
    // Records that are unreadable, undated or too old get time 0, sort last and are removed
    // whatever their rank. Of the rest, sorted newest first, those from rank 21 on go, so with 22
    // recent days the oldest one is dropped.
    const unwanted = keys
      .map((key, at) => ({ key, writtenAt: recentWriteTime(parseJson(texts[at])) }))
      .sort((one, other) => other.writtenAt - one.writtenAt)
      .filter(({ writtenAt }, rank) => !writtenAt || rank >= MAX_DAYS);
    if (unwanted.length > 0) await keyValueStore.removeMany(unwanted.map(({ key }) => key));
  });
}

function schedulePrune(userId: string) {
  if (!userId || usersBeingPruned.has(userId)) return;
  usersBeingPruned.add(userId);
  // Runs after success and failure alike, so a failed prune does not block later ones.
  const done = () => usersBeingPruned.delete(userId);
  // Put off to a later task, so that the caller gets its snapshot without waiting for the
  // clean-up.
  setTimeout(() => pruneWarmupCompletionSnapshots(userId).then(done, done), 0);
}

async function readSnapshot(scope: WarmupCompletionScope): Promise<WarmupCompletionSnapshot | null> {
  const key = warmupCompletionStorageKey(scope);
  const text = await keyValueStore.get(key);
  if (text === null) return null;
  const snapshot = normalizedSnapshot(parseJson(text), scope);
  // A record that does not fit is deleted on reading. A failed deletion is ignored, because the
  // record would be refused again next time.
  if (!snapshot) await keyValueStore.remove(key).catch(() => {});
  return snapshot;
}

function normalizedSnapshot(value: unknown, scope: WarmupCompletionScope): WarmupCompletionSnapshot | null {
  const stored = readRecord(value);
  const revision = readText(stored.plan_revision_id) || null;
  // An unknown revision takes over the stored one, so a day opened before its plan is known still
  // shows its ticks.
  const planRevisionId = scope.planRevisionId ?? revision;
  const keys = readList(stored.completed_keys).map((key) => firstSet(key));
  const snapshot = snapshotOf({ ...scope, planRevisionId }, keys.filter(Boolean), recentWriteTime(stored));
  // Compared as texts, so an index stored as 4 or as "4" matches alike.
  const isThisDay = (['schema_version', 'user_id', 'ymd', 'week_index', 'day_index'] as const).every(
    (name) => readText(stored[name]) === String(snapshot[name]),
  );
  // A record of 'r1' is accepted for 'r1' or null and refused for 'r2'. A record without a
  // revision fits any plan.
  return isThisDay && snapshot.updated_at > 0 && (!revision || revision === planRevisionId) ? snapshot : null;
}

/** 0 when the record names none or is too old. */
function recentWriteTime(stored: unknown): number {
  const time = readLenientNumber(readRecord(stored).updated_at) ?? 0;
  // A record exactly 21 days old still counts, and so does one dated ahead of the clock, whose age
  // is negative.
  return time > 0 && clock.now() - time <= MAX_AGE_MS ? time : 0;
}

/**
 * Keys beyond the limit are cut from the end. New ones are added last, so a full day keeps its
 * earlier ticks and drops the newcomer.
 */
function snapshotOf(scope: WarmupCompletionScope, keys: string[], time: number): WarmupCompletionSnapshot {
  return {
    schema_version: 1,
    user_id: scope.userId,
    ymd: scope.ymd,
    week_index: scope.weekIndex,
    day_index: scope.dayIndex,
    plan_revision_id: scope.planRevisionId,
    completed_keys: [...new Set(keys.slice(0, MAX_KEYS))],
    updated_at: time,
  };
}
