/**
 * Each member's last assembled progress view, so that the screen draws at once. The store never fails: the worst
 * that a broken disk does is a cold load.
 */
import { keyValueStore } from '@/platform/keyValueStore';
import { clock, MINUTE_MS } from '../clock';
import { errorFields, log } from '../log';
import { parseJson, readRecord, readText } from '../read';
import { onClear } from '../session/memberData';
import { storageKey } from '../storageKey';

export const PROGRESS_SNAPSHOT_SCHEMA_VERSION = 1;
export const PROGRESS_SNAPSHOT_FRESH_MS = 15 * MINUTE_MS;

const KEY_PREFIX = 'dorvak:progress-snapshot:v1:';
const DEFAULT_REASON = 'progress_fact_changed';
const MAX_REASON_LENGTH = 80;
const MAX_STORED_LENGTH = 1_500_000;

export interface ProgressSnapshot {
  schemaVersion: typeof PROGRESS_SNAPSHOT_SCHEMA_VERSION;
  userId: string;
  updatedAt: number;
  /** 0 while the snapshot is valid. */
  invalidatedAt: number;
  invalidationReason: string;
  payload: object;
}

type UserId = string | null | undefined;

const held = new Map<string, ProgressSnapshot>();
const pendingReads = new Map<string, Promise<ProgressSnapshot | null>>();
const userGenerations = new Map<string, number>();
const runningRemovals = new Set<Promise<void>>();
let globalGeneration = 0;

/** Changes with every clear that touches the user. A load takes it first and hands it to its write. */
export function progressSnapshotWriteFence(userId: UserId): string {
  return `${globalGeneration}:${userGenerations.get(readText(userId)) ?? 0}`;
}

export async function readProgressSnapshot(userId: UserId): Promise<ProgressSnapshot | null> {
  const user = readText(userId);
  if (!user) return null;
  const known = held.get(user) ?? pendingReads.get(user);
  if (known) return known;

  const reading = readFromDisk(user).finally(() => {
    if (pendingReads.get(user) === reading) pendingReads.delete(user);
  });
  pendingReads.set(user, reading);
  return reading;
}

/** Null when the write is refused: no user, no payload, or a clear since `expectedFence` was taken. */
export async function writeProgressSnapshot(
  userId: UserId,
  payload: unknown,
  { expectedFence }: { expectedFence?: string } = {},
): Promise<ProgressSnapshot | null> {
  const user = readText(userId);
  const wasCleared = () => Boolean(expectedFence) && expectedFence !== progressSnapshotWriteFence(user);
  if (!user || !isPayload(payload) || wasCleared()) return null;

  const snapshot: ProgressSnapshot = {
    schemaVersion: PROGRESS_SNAPSHOT_SCHEMA_VERSION,
    userId: user,
    updatedAt: clock.now(),
    invalidatedAt: 0,
    invalidationReason: '',
    payload,
  };
  held.set(user, snapshot);
  await bestEffort(() => {
    const text = JSON.stringify(snapshot);
    // Too big to keep. The older copy goes too, or it would come back after a restart.
    if (text.length > MAX_STORED_LENGTH) return keyValueStore.remove(keyOf(user));
    return keyValueStore.set(keyOf(user), text);
  });
  if (!wasCleared()) return snapshot;
  await forget(user);
  return null;
}

/** Keeps the snapshot for drawing, but makes the next focus refresh it. */
export async function invalidateProgressSnapshot(userId: UserId, reason?: string): Promise<void> {
  const user = readText(userId);
  // Signing out fires the very events that lead here, and must not bring the snapshot back.
  const fence = progressSnapshotWriteFence(user);
  const wasCleared = () => fence !== progressSnapshotWriteFence(user);

  await readProgressSnapshot(user);
  const snapshot = held.get(user);
  if (!snapshot || wasCleared()) return;

  const invalidationReason = readReason(reason) || DEFAULT_REASON;
  const stale = { ...snapshot, invalidatedAt: clock.now(), invalidationReason };
  held.set(user, stale);
  await bestEffort(() => keyValueStore.set(keyOf(user), JSON.stringify(stale)));
  if (wasCleared()) await forget(user);
}

export function isProgressSnapshotFresh(snapshot: ProgressSnapshot | null, now = clock.now()): boolean {
  if (!snapshot || snapshot.invalidatedAt > 0) return false;
  const ageMs = now - snapshot.updatedAt;
  return ageMs >= 0 && ageMs < PROGRESS_SNAPSHOT_FRESH_MS;
}

export function progressSnapshotFocusAction(snapshot: ProgressSnapshot | null, now = clock.now()) {
  if (!snapshot) return 'cold_load';
  return isProgressSnapshotFresh(snapshot, now) ? 'render_cached' : 'render_cached_and_refresh';
}

export async function clearProgressSnapshot(userId: UserId): Promise<void> {
  const user = readText(userId);
  if (!user) return;
  userGenerations.set(user, (userGenerations.get(user) ?? 0) + 1);
  pendingReads.delete(user);
  await forget(user);
}

export async function clearAllProgressSnapshots(): Promise<void> {
  globalGeneration += 1;
  userGenerations.clear();
  held.clear();
  pendingReads.clear();
  await runRemoval(async () => {
    const keys = await keyValueStore.keys();
    await keyValueStore.removeMany(keys.filter((key) => key.startsWith(KEY_PREFIX)));
  });
}

onClear('progress', clearAllProgressSnapshots);

async function readFromDisk(user: string): Promise<ProgressSnapshot | null> {
  const fence = progressSnapshotWriteFence(user);
  // Until a clear has reached the disk, what it cleared could still be read from there.
  if (runningRemovals.size > 0) await Promise.all(runningRemovals);
  const stored = parseJson(await keyValueStore.get(keyOf(user)).catch(() => null));
  if (fence !== progressSnapshotWriteFence(user)) return null;

  const writtenMeanwhile = held.get(user);
  if (writtenMeanwhile) return writtenMeanwhile;
  if (stored === undefined) return null;

  const snapshot = readSnapshot(stored, user);
  if (snapshot) held.set(user, snapshot);
  else await forget(user);
  return snapshot;
}

function readSnapshot(stored: unknown, user: string): ProgressSnapshot | null {
  const { schemaVersion, userId, updatedAt, invalidatedAt, invalidationReason, payload } = readRecord(stored);
  if (Number(schemaVersion) !== PROGRESS_SNAPSHOT_SCHEMA_VERSION || readText(userId) !== user) return null;
  if (!readTime(updatedAt) || !isPayload(payload)) return null;
  return {
    schemaVersion: PROGRESS_SNAPSHOT_SCHEMA_VERSION,
    userId: user,
    updatedAt: readTime(updatedAt),
    invalidatedAt: readTime(invalidatedAt),
    invalidationReason: readReason(invalidationReason),
    payload,
  };
}

function forget(user: string): Promise<void> {
  held.delete(user);
  return runRemoval(() => keyValueStore.remove(keyOf(user)));
}

async function runRemoval(remove: () => Promise<void>): Promise<void> {
  const removal = bestEffort(remove);
  runningRemovals.add(removal);
  await removal;
  runningRemovals.delete(removal);
}

async function bestEffort(write: () => Promise<void>): Promise<void> {
  try {
    await write();
  } catch (error) {
    log.warn('progress snapshot storage failed', errorFields(error));
  }
}

function keyOf(user: string): string {
  return storageKey(KEY_PREFIX, user);
}

function isPayload(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}

function readTime(value: unknown): number {
  const timeMs = Number(value);
  return Number.isFinite(timeMs) && timeMs > 0 ? timeMs : 0;
}

function readReason(value: unknown): string {
  return readText(value).slice(0, MAX_REASON_LENGTH);
}
