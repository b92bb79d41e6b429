/** The stored copies and their index. Writes run one after another, so that no change of the index is lost. */
import type { KeyValueStore } from '@/platform/keyValueStore.types';
import type { LocalDay } from '@/lib/localDay';
import { errorFields, log } from '@/lib/log';
import { createSerialQueue } from '@/lib/serialQueue';
import {
  boundEntries,
  type CopyLabel,
  FUTURE_FAMILY_WEEK_STORE_LIMITS,
  INDEX_KEY,
  indexText,
  labelOf,
  newestFirst,
  parseIndex,
} from './futureWeekIndex';
import {
  type FutureFamilyWeekPublicSnapshot as Snapshot,
  parsePersistedSnapshot,
  storedFormOf,
} from './futureWeekSnapshot';

export type FutureWeekStorage = Pick<KeyValueStore, 'get' | 'set' | 'removeMany'>;

type CopyTest = (copy: CopyLabel) => boolean;

const { maxSnapshotChars } = FUTURE_FAMILY_WEEK_STORE_LIMITS;

export function createFutureWeekDisk(storage: FutureWeekStorage) {
  const writes = createSerialQueue();
  const read = (key: string) => storage.get(key).catch(() => null);
  const readIndex = async () => parseIndex(await read(INDEX_KEY));

  async function removeCopies(copies: CopyLabel[]) {
    if (copies.length > 0) await storage.removeMany(copies.map((copy) => copy.storage_key));
  }

  /** Takes the place of the scope's earlier copy. False when it is too large, finds no room, or the disk fails. */
  async function schedulePersist(snapshot: Snapshot): Promise<boolean> {
    const text = JSON.stringify(storedFormOf(snapshot));
    if (text.length > maxSnapshotChars) return false;
    const entry = { ...labelOf(snapshot), payload_chars: text.length };

    const write = async () => {
      const others = (await readIndex()).filter((other) => other.storage_key !== entry.storage_key);
      const ofOtherScopes = others.filter((other) => other.target_scope_key !== entry.target_scope_key);
      const kept = boundEntries([entry, ...ofOtherScopes]);
      if (!kept.includes(entry)) return false;
      await storage.set(entry.storage_key, text);
      await storage.set(INDEX_KEY, indexText(kept));
      await removeCopies(others.filter((other) => !kept.includes(other)));
      return true;
    };
    return writes.run(write).catch(survive(false));
  }

  /** How many copies went. One that stays is harmless: it matches no lookup once its week is over. */
  function remove(isUnwanted: CopyTest): Promise<number> {
    const write = async () => {
      const entries = await readIndex();
      const unwanted = entries.filter(isUnwanted);
      if (unwanted.length === 0) return 0;
      await storage.set(INDEX_KEY, indexText(entries.filter((entry) => !unwanted.includes(entry))));
      await removeCopies(unwanted);
      return unwanted.length;
    };
    return writes.run(write).catch(survive(0));
  }

  /** Only as it was when it was found broken: the same key may have been written anew since. */
  function quarantine(broken: CopyLabel) {
    void remove(
      (copy) => copy.storage_key === broken.storage_key && copy.validated_at === broken.validated_at,
    );
  }

  /** The newest valid copy among those that match. The others are neither read nor removed. */
  async function find(matches: CopyTest, todayYmd?: LocalDay): Promise<Snapshot | null> {
    await writes.settled();
    for (const entry of newestFirst(await readIndex()).filter(matches)) {
      const text = (await read(entry.storage_key)) ?? '';
      const snapshot =
        text.length > maxSnapshotChars ? null : parsePersistedSnapshot(text, entry.storage_key, todayYmd);
      if (snapshot && matches(labelOf(snapshot))) return snapshot;
      quarantine(entry);
    }
    return null;
  }

  return { schedulePersist, remove, find, settled: writes.settled };
}

const survive =
  <Result>(result: Result) =>
  (error: unknown) => {
    log.warn('future family week write failed', errorFields(error));
    return result;
  };
