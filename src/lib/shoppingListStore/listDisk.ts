import { keyValueStore } from '@/platform/keyValueStore';
import {
  boundEntries,
  decodeIndex,
  encodeIndex,
  INDEX_KEY,
  LIST_KEY_PREFIX,
  MAX_LIST_CHARS,
  type IndexEntry,
} from './listIndex';
import { isBehind, type EncodedList } from './storedList';

// Everything here must run on the store's queue. A read that fails is thrown and never taken for "nothing there":
// that would remove the list of a member who stands in a shop without a connection.

/** By storage key. Kept as text, because parsing it is the cheapest deep copy there is. */
const memoryCopy = new Map<string, string>();

const keysOf = (entries: IndexEntry[]) => entries.map(({ storage_key }) => storage_key);

async function storedListKeys(): Promise<string[]> {
  return (await keyValueStore.keys()).filter((key) => key.startsWith(LIST_KEY_PREFIX));
}

async function clearCorruptStore() {
  memoryCopy.clear();
  const keys = await storedListKeys().catch(() => null);
  if (keys) await keyValueStore.removeMany([INDEX_KEY, ...keys]);
}

export async function readIndex(): Promise<IndexEntry[]> {
  const text = await keyValueStore.get(INDEX_KEY);
  const entries = text ? decodeIndex(text) : [];
  if (!entries) await clearCorruptStore();
  return entries ?? [];
}

/** The index goes first, so that it never names a list that is gone. */
async function keepOnly(kept: IndexEntry[], removedKeys: string[]) {
  await keyValueStore.set(INDEX_KEY, encodeIndex(kept));
  removedKeys.forEach((key) => memoryCopy.delete(key));
  if (removedKeys.length > 0) await keyValueStore.removeMany(removedKeys);
}

export function removeLists(index: IndexEntry[], keys: string[]): Promise<void> {
  return keepOnly(
    index.filter(({ storage_key }) => !keys.includes(storage_key)),
    keys,
  );
}

export async function removeAllLists() {
  memoryCopy.clear();
  const keys = await storedListKeys().catch(async () => keysOf(await readIndex()));
  await keyValueStore.removeMany([INDEX_KEY, ...keys]);
}

export const isIndexed = (index: IndexEntry[], key: string) => keysOf(index).includes(key);

export async function readListText(key: string): Promise<string | null> {
  const text = memoryCopy.get(key) ?? (await keyValueStore.get(key));
  if (!text || text.length > MAX_LIST_CHARS) return null;
  memoryCopy.set(key, text);
  return text;
}

/** False, with everything as it was, when the list is behind the stored one, has no room or is no longer wanted. */
export async function storeList(
  index: IndexEntry[],
  list: EncodedList,
  isStillWanted: () => Promise<boolean>,
): Promise<boolean> {
  const key = list.entry.storage_key;
  const earlierText = isIndexed(index, key) ? await readListText(key) : null;
  const others = index.filter(({ storage_key }) => storage_key !== key);
  const kept = boundEntries([list.entry, ...others]);
  if (isBehind(list, earlierText) || !kept.includes(list.entry)) return false;

  await keyValueStore.set(key, list.text);
  if (!(await isStillWanted())) {
    // One tick during the write makes an answer stale; the earlier list must still be there after a restart.
    await (earlierText ? keyValueStore.set(key, earlierText) : keyValueStore.remove(key));
    return false;
  }
  memoryCopy.set(key, list.text);
  await keepOnly(kept, keysOf(others.filter((entry) => !kept.includes(entry))));
  return true;
}
