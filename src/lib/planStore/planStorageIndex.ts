import { keyValueStore } from '@/platform/keyValueStore';
import { parseJson, readRecords, readText } from '../read';
import { INDEX_KEY, SNAPSHOT_KEY_PREFIX } from './planStorageKeys';

export const MAX_SNAPSHOT_BYTES = 2_000_000;
const MAX_TOTAL_BYTES = 3_000_000;
const MAX_SNAPSHOTS = 3;

interface IndexEntry {
  storage_key: string;
  touched_at: number;
  size_bytes: number;
}

/** The stored snapshots, newest first. An index that cannot be read is an empty one. */
export async function readIndex(): Promise<IndexEntry[]> {
  const text = await keyValueStore.get(INDEX_KEY).catch(() => null);
  return readRecords(parseJson(text))
    .map((entry) => ({
      storage_key: readText(entry.storage_key),
      touched_at: Number(entry.touched_at) || 0,
      size_bytes: Math.max(0, Math.trunc(Number(entry.size_bytes)) || 0),
    }))
    .filter((entry) => entry.storage_key.startsWith(SNAPSHOT_KEY_PREFIX));
}

export function writeIndex(entries: IndexEntry[]): Promise<void> {
  return keyValueStore.set(INDEX_KEY, JSON.stringify(entries));
}

export function indexedKeys(entries: IndexEntry[]): string[] {
  return entries.map((entry) => entry.storage_key);
}

/** As many of the candidates as the caps allow; one that is too big does not shut out a smaller one after it. */
export function boundedPersistedIndex(candidates: IndexEntry[]): IndexEntry[] {
  const kept: IndexEntry[] = [];
  let freeBytes = MAX_TOTAL_BYTES;
  for (const entry of candidates) {
    const fits = entry.size_bytes > 0 && entry.size_bytes <= Math.min(MAX_SNAPSHOT_BYTES, freeBytes);
    if (!fits || kept.length === MAX_SNAPSHOTS || indexedKeys(kept).includes(entry.storage_key)) continue;
    kept.push(entry);
    freeBytes -= entry.size_bytes;
  }
  return kept;
}
