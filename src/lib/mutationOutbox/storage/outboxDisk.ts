import { isDiskFull } from '@/platform/diskFull';
import { keyValueStore } from '@/platform/keyValueStore';
import { removeAutoPlanSnapshots } from '../../autoPlan/snapshotKeys';
import { clock } from '../../clock';
import { errorFields, log } from '../../log';
import { parseJson, readTexts } from '../../read';
import { encodeSnapshot } from './encodeSnapshot';
import { OUTBOX_KEY_PREFIX, outboxKey } from './outboxKey';
import {
  decodeSnapshot,
  emptySnapshot,
  holdsNothing,
  normalizeSnapshot,
  type MutationOutboxSnapshot,
} from './snapshot';

// Everything here expects its caller to hold the storage lock.

const INDEX_KEY = 'dorvak:mutation-outbox:index:v1';
const MAX_INDEXED_USERS = 100;

/**
 * The value last read or written. Reads still ask the disk, but while it answers with the same text, up to 50
 * operations need not be parsed and validated again.
 */
let lastSeen: { text: string | null; snapshot: MutationOutboxSnapshot; leadsIndex?: boolean } | undefined;

const lastSeenOf = (userId: string) => (lastSeen?.snapshot.user_id === userId ? lastSeen : undefined);

async function readIndex(): Promise<string[]> {
  const text = await keyValueStore.get(INDEX_KEY).catch(() => null);
  return readTexts(parseJson(text));
}

/** The index only backs up the listing of keys when all outboxes are cleared, so failing to write it is no loss. */
async function changeIndex(change: (userIds: string[]) => string[]): Promise<boolean> {
  const userIds = [...new Set(change(await readIndex()))].slice(0, MAX_INDEXED_USERS);
  try {
    if (userIds.length > 0) await keyValueStore.set(INDEX_KEY, JSON.stringify(userIds));
    else await keyValueStore.remove(INDEX_KEY);
    return true;
  } catch (error) {
    log.warn('The outbox index was not written', errorFields(error));
    return false;
  }
}

async function storeMakingRoom(key: string, text: string) {
  try {
    await keyValueStore.set(key, text);
  } catch (error) {
    if (!isDiskFull(error)) throw error;
    await removeAutoPlanSnapshots();
    await keyValueStore.set(key, text);
  }
}

/** Fails when the disk does: taken for an empty outbox, one failed read would let the next write erase it. */
export async function readSnapshotInternal(userId: string): Promise<MutationOutboxSnapshot> {
  if (!userId) return emptySnapshot(userId);
  const text = await keyValueStore.get(outboxKey(userId));
  const known = lastSeenOf(userId);
  lastSeen =
    text !== null && known?.text === text
      ? known
      : { text, snapshot: decodeSnapshot(userId, parseJson(text)) };
  return normalizeSnapshot(lastSeen.snapshot);
}

/**
 * What a change builds on. Nobody else writes this key, and every piece of work begins with a real read, so the
 * steps that follow are spared a trip to the disk each: those trips are most of what the outbox costs.
 */
export async function currentSnapshot(userId: string): Promise<MutationOutboxSnapshot> {
  return lastSeenOf(userId) ? lastKnownSnapshot(userId) : readSnapshotInternal(userId);
}

/** Empty when the user's outbox has not been seen yet, so this is for showing only. */
export function lastKnownSnapshot(userId: string): MutationOutboxSnapshot {
  return normalizeSnapshot(lastSeenOf(userId)?.snapshot ?? emptySnapshot(userId));
}

export async function removeSnapshot(userId: string) {
  lastSeen = undefined;
  await keyValueStore.remove(outboxKey(userId));
  await changeIndex((userIds) => userIds.filter((id) => id !== userId));
}

/** Stores the snapshot as of now and gives it back with that time. */
export async function writeSnapshotInternal(
  changed: MutationOutboxSnapshot,
): Promise<MutationOutboxSnapshot> {
  const written = { ...changed, updated_at_ms: clock.now() };
  const userId = written.user_id;
  const { text, snapshot } = encodeSnapshot(written);
  if (holdsNothing(snapshot)) {
    await removeSnapshot(userId);
    return written;
  }

  const ledIndex = lastSeenOf(userId)?.leadsIndex;
  // After a failed write only the disk knows what it holds.
  lastSeen = undefined;
  await storeMakingRoom(outboxKey(userId), text);
  lastSeen = {
    text,
    snapshot,
    leadsIndex: ledIndex || (await changeIndex((userIds) => [userId, ...userIds])),
  };
  return written;
}

/** Writes a snapshot that was just read, unless the disk holds exactly that already. */
export async function writeSnapshotIfChanged(snapshot: MutationOutboxSnapshot) {
  const text = holdsNothing(snapshot) ? null : encodeSnapshot(snapshot).text;
  if (text !== lastSeenOf(snapshot.user_id)?.text) await writeSnapshotInternal(snapshot);
}

export async function removeAllSnapshots(sparedUserId?: string) {
  const storedKeys = await keyValueStore.keys().catch(() => []);
  const keys = new Set(storedKeys.filter((key) => key.startsWith(OUTBOX_KEY_PREFIX)));
  for (const userId of await readIndex()) keys.add(outboxKey(userId));

  const sparesOne = sparedUserId !== undefined && keys.delete(outboxKey(sparedUserId));
  lastSeen = undefined;
  await keyValueStore.removeMany(sparesOne ? [...keys] : [...keys, INDEX_KEY]);
  if (sparesOne) await changeIndex(() => [sparedUserId]);
}
