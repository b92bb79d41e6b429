/*
 * Names the kept lists and decides which of them there is room for. A scope becomes a storage key,
 * and key, scope and facts together become an index entry. Decoding builds each entry anew from
 * its scope, so what comes out has the form that encoding writes.
 */
import { parseJson, readRecord, readRecords, readText, type JsonRecord } from '../read';
import { readStoredScope, scopeFields, type ListScope } from './shoppingListQuery';

export const SHOPPING_LIST_STORE_SCHEMA_VERSION = 1;
export const LIST_KEY_PREFIX = 'dorvak:shopping-list-store:snapshot:v1:';
export const INDEX_KEY = 'dorvak:shopping-list-store:index:v1';

export const MAX_LIST_CHARS = 750_000;
const MAX_TOTAL_CHARS = 2_500_000;
const MAX_LISTS = 8;
const MAX_LISTS_PER_OWNER = 4;

/** Carries the list's size, so that making room never has to read a list. */
export type IndexEntry = ReturnType<typeof scopeFields> & {
  storage_key: string;
  week_key: string;
  stored_at: number;
  payload_chars: number;
};

export function listKeyOf(scope: ListScope): string {
  const { accountId, userId, context, mode, familyId, requestedWeekIndex, autoWeek, planner } = scope;
  // Encoding each part keeps a colon inside it from passing for a separator: the planner `v:3`
  // becomes `v%3A3`. The order is part of the stored keys, and changing it would orphan the lists
  // already kept.
  const parts = [accountId, userId, context, mode, familyId, requestedWeekIndex, Number(autoWeek), planner];
  return LIST_KEY_PREFIX + parts.map(encodeURIComponent).join(':');
}

export function indexEntryOf(
  scope: ListScope,
  facts: Pick<IndexEntry, 'week_key' | 'stored_at' | 'payload_chars'>,
): IndexEntry {
  return { storage_key: listKeyOf(scope), ...scopeFields(scope), ...facts };
}

function readEntry(stored: JsonRecord): IndexEntry | null {
  const scope = readStoredScope(stored);
  // The key must follow from the entry's own scope. Otherwise a damaged entry could lead to the
  // removal of a key that is not a list's.
  if (!scope || stored.storage_key !== listKeyOf(scope)) return null;
  const week_key = readText(stored.week_key);
  const stored_at = Number(stored.stored_at);
  const payload_chars = Number(stored.payload_chars);
  // A number that cannot be read is NaN, which fails these comparisons too.
  const isSound = week_key && stored_at > 0 && payload_chars > 0 && payload_chars <= MAX_LIST_CHARS;
  return isSound ? indexEntryOf(scope, { week_key, stored_at, payload_chars }) : null;
}

/** The sound entries; null when the text is no index of this version. */
export function decodeIndex(text: string): IndexEntry[] | null {
  const index = readRecord(parseJson(text));
  if (Number(index.schema_version) !== SHOPPING_LIST_STORE_SCHEMA_VERSION) return null;
  return readRecords(index.entries).flatMap((entry) => readEntry(entry) ?? []);
}

export function encodeIndex(entries: IndexEntry[]): string {
  return JSON.stringify({ schema_version: SHOPPING_LIST_STORE_SCHEMA_VERSION, entries });
}

/** The entries there is room for, newest first. Of equally old ones the earlier given goes first. */
export function boundEntries(entries: IndexEntry[]): IndexEntry[] {
  const kept: IndexEntry[] = [];
  let chars = 0;
  for (const entry of [...entries].sort((one, other) => other.stored_at - one.stored_at)) {
    const ofOwner = kept.filter(
      ({ account_id, user_id }) => account_id === entry.account_id && user_id === entry.user_id,
    );
    const hasPlace = kept.length < MAX_LISTS && ofOwner.length < MAX_LISTS_PER_OWNER;
    // Skips the entry and goes on, as an older but smaller list may still fit. After three lists
    // of 700,000 characters a fourth would make 2,800,000 and is passed over, while one of 5,000
    // is kept.
    if (!hasPlace || chars + entry.payload_chars > MAX_TOTAL_CHARS) continue;
    kept.push(entry);
    chars += entry.payload_chars;
  }
  return kept;
}
