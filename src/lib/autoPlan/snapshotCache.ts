/** The stored hand-offs. The editor works without them, so no failure of the disk leaves this file. */
import { keyValueStore } from '@/platform/keyValueStore';
import { AUTO_PLAN_SNAPSHOT_KEY_PREFIX, removeAutoPlanSnapshots } from './snapshotKeys';
import { isRecord, type JsonRecord, parseJson } from '../read';
import { onClear } from '../session/memberData';

const MAX_SNAPSHOTS = 6;

let generation = 0;

export const autoPlanSnapshotStorageKey = (snapshotKey: string) =>
  AUTO_PLAN_SNAPSHOT_KEY_PREFIX + snapshotKey;

export function autoPlanSnapshotTimestamp(storageKey: string): number {
  const timeMs = Number(storageKey.split(':').at(-1));
  return Number.isFinite(timeMs) ? timeMs : 0;
}

/** What the editor does when it opens, also without a key. Any record counts, whatever its version or age. */
export async function openAutoPlanSnapshot(snapshotKey: string): Promise<JsonRecord | null> {
  void pruneAutoPlanSnapshotCache(snapshotKey);
  if (!snapshotKey) return null;
  const stored = parseJson(
    await keyValueStore.get(autoPlanSnapshotStorageKey(snapshotKey)).catch(() => null),
  );
  return isRecord(stored) ? stored : null;
}

/** Keeps the newest. The current one has its place however old it is, and also before it is stored. */
export async function pruneAutoPlanSnapshotCache(currentSnapshotKey?: string): Promise<void> {
  const current = currentSnapshotKey ? autoPlanSnapshotStorageKey(currentSnapshotKey) : null;
  try {
    const surplus = (await keyValueStore.keys())
      .filter((key) => key.startsWith(AUTO_PLAN_SNAPSHOT_KEY_PREFIX) && key !== current)
      .sort((one, other) => autoPlanSnapshotTimestamp(other) - autoPlanSnapshotTimestamp(one))
      .slice(current ? MAX_SNAPSHOTS - 1 : MAX_SNAPSHOTS);
    if (surplus.length > 0) await keyValueStore.removeMany(surplus);
  } catch {
    // The next opening or write prunes again.
  }
}

export function writeAsyncStorageBestEffort(storageKey: string, text: string): Promise<boolean> {
  return keyValueStore.set(storageKey, text).then(
    () => true,
    () => false,
  );
}

/** Whether it was stored. A refused write is tried once more, after older hand-offs have made room. */
export async function writeAutoPlanSnapshotBestEffort(
  snapshotKey: string,
  snapshot: object,
): Promise<boolean> {
  const text = encode(snapshot);
  if (text === null) return false;

  const mine = generation;
  const write = () => writeAsyncStorageBestEffort(autoPlanSnapshotStorageKey(snapshotKey), text);
  const isStored = await write();
  const pruned = pruneAutoPlanSnapshotCache(snapshotKey);
  if (isStored) return true;
  await pruned;
  return mine === generation && write();
}

/** Hand-offs name a member's weight, allergies and religion, so they leave the phone with the member. */
export function clearAutoPlanSnapshots(): Promise<void> {
  generation += 1;
  return removeAutoPlanSnapshots();
}

onClear('editorHandOffs', clearAutoPlanSnapshots);

function encode(snapshot: object): string | null {
  try {
    return JSON.stringify(snapshot);
  } catch {
    return null;
  }
}
