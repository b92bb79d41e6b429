/**
 * The last shopping list that the service sent for each query, kept so that it opens at once and without a
 * connection. Queued changes are no part of it: screens lay them over it.
 */
import { errorFields, log } from '../log';
import { readText } from '../read';
import { createSerialQueue } from '../serialQueue';
import { onClear } from '../session/memberData';
import type { FamilyShoppingWeek } from '../shopping/shoppingWeek';
import { isIndexed, readIndex, readListText, removeAllLists, removeLists, storeList } from './listDisk';
import { listKeyOf, type IndexEntry } from './listIndex';
import {
  activeAccountOwnsQuery,
  listScopeOf,
  readStoredScope,
  type ListScope,
  type ShoppingListQuery,
} from './shoppingListQuery';
import { decodeList, encodeList, type ShoppingListSnapshot } from './storedList';

/** Reads take their turn too: they fill the memory copy and remove bad lists, and must not undo a write by it. */
const turns = createSerialQueue();

/** Removes a list that proves unusable. */
async function loadList(index: IndexEntry[], scope: ListScope): Promise<ShoppingListSnapshot | null> {
  const key = listKeyOf(scope);
  if (!isIndexed(index, key)) return null;
  const snapshot = decodeList(scope, await readListText(key));
  if (!snapshot) await removeLists(index, [key]);
  return snapshot;
}

/** Never fails: while the disk cannot be read there is no list, and the next read may find it again. */
export async function readShoppingListSnapshot(
  query: ShoppingListQuery,
): Promise<ShoppingListSnapshot | null> {
  const scope = listScopeOf(query);
  if (!scope) return null;
  try {
    return await turns.run(async () =>
      (await activeAccountOwnsQuery(scope)) ? loadList(await readIndex(), scope) : null,
    );
  } catch (error) {
    log.warn('A kept shopping list could not be read', errorFields(error));
    return null;
  }
}

/** Tells whether the list was stored; a failure of the disk is thrown. */
export async function writeShoppingListSnapshot(write: {
  query: ShoppingListQuery;
  data: unknown;
  /** Asked again after every wait, so that an answer which went stale meanwhile is not kept. */
  isCurrent?: () => boolean;
}): Promise<boolean> {
  const { data, isCurrent = () => true } = write;
  const scope = listScopeOf(write.query);
  const list = scope && encodeList(scope, data);
  if (!scope || !list) return false;

  const isWanted = async () => (await activeAccountOwnsQuery(scope)) && isCurrent();
  if (!(await isWanted())) return false;
  return turns.run(async () => (await isWanted()) && storeList(await readIndex(), list, isWanted));
}

/**
 * Changes those of the member's lists that `isWanted`, and tells whether any was stored. It takes its turn at once,
 * so a later read sees the change. A failure of the disk or of `update` is thrown.
 */
export function updateShoppingListSnapshots(
  /** Ask the list for its week: after a kill between the two writes, the index still names the week before. */
  isWanted: (entry: Omit<IndexEntry, 'week_key'>) => boolean,
  /** Gets a copy of the kept list; null leaves that list as it is. */
  update: (data: FamilyShoppingWeek) => FamilyShoppingWeek | null,
): Promise<boolean> {
  async function updateList(scope: ListScope) {
    const isOwned = () => activeAccountOwnsQuery(scope);
    if (!(await isOwned())) return false;
    const index = await readIndex();
    const current = await loadList(index, scope);
    const list = current && encodeList(scope, update(current.data));
    return list !== null && storeList(index, list, isOwned);
  }

  return turns.run(async () => {
    let isStored = false;
    for (const entry of (await readIndex()).filter(isWanted)) {
      const scope = readStoredScope({ ...entry });
      if (scope && (await updateList(scope))) isStored = true;
    }
    return isStored;
  });
}

/** Whoever is signed in. */
export async function removeShoppingListSnapshot(query: ShoppingListQuery): Promise<void> {
  const scope = listScopeOf(query);
  if (scope) await turns.run(async () => removeLists(await readIndex(), [listKeyOf(scope)]));
}

export function clearShoppingListSnapshotsForAccountUser(
  owner: Pick<ShoppingListQuery, 'accountId' | 'userId'>,
): Promise<void> {
  return turns.run(async () => {
    const index = await readIndex();
    const keys = index
      .filter((entry) => entry.account_id === readText(owner.accountId))
      .filter((entry) => entry.user_id === readText(owner.userId))
      .map((entry) => entry.storage_key);
    if (keys.length > 0) await removeLists(index, keys);
  });
}

export function clearAllShoppingListSnapshots(): Promise<void> {
  return turns.run(removeAllLists);
}

onClear('shoppingLists', clearAllShoppingListSnapshots);
