import { clock, MINUTE_MS } from '../clock';
import { parseJson, readRecord, readWholeNumber } from '../read';
import { shoppingWeekKey, type FamilyShoppingWeek } from '../shopping/shoppingWeek';
import {
  indexEntryOf,
  listKeyOf,
  MAX_LIST_CHARS,
  SHOPPING_LIST_STORE_SCHEMA_VERSION,
  type IndexEntry,
} from './listIndex';
import { isCanonicalList, readStoredScope, scopeFields, type ListScope } from './shoppingListQuery';

const CLOCK_TOLERANCE_MS = 5 * MINUTE_MS;

/** A kept list as it is handed out; `data` is the reader's own copy. */
export interface ShoppingListSnapshot {
  query: ListScope;
  weekKey: string;
  storedAt: number;
  data: FamilyShoppingWeek;
}

/** A list ready for the disk. It shares nothing with the record it was made from. */
export interface EncodedList {
  text: string;
  entry: IndexEntry;
  revision: number | null;
}

/** Stamped by a clock that has since been set back, so its age is unknown. */
export function isFutureDated(storedAt: number, now = clock.now()): boolean {
  return storedAt - now > CLOCK_TOLERANCE_MS;
}

/** Null for what is no list of this scope, is no JSON or is too long. */
export function encodeList(scope: ListScope, data: unknown): EncodedList | null {
  if (!isCanonicalList(data, scope)) return null;
  const stamp = { week_key: shoppingWeekKey(data), stored_at: clock.now() };
  const record = {
    schema_version: SHOPPING_LIST_STORE_SCHEMA_VERSION,
    ...scopeFields(scope),
    ...stamp,
    data,
  };
  try {
    const text = JSON.stringify(record);
    if (text.length > MAX_LIST_CHARS) return null;
    const entry = indexEntryOf(scope, { ...stamp, payload_chars: text.length });
    return { text, entry, revision: readWholeNumber(data.family_plan_revision) };
  } catch {
    return null;
  }
}

/** Null unless the text is a usable list of exactly this scope. */
export function decodeList(scope: ListScope, text: string | null): ShoppingListSnapshot | null {
  const stored = readRecord(parseJson(text));
  const query = readStoredScope(stored);
  const storedAt = Number(stored.stored_at);
  const { data } = stored;
  if (Number(stored.schema_version) !== SHOPPING_LIST_STORE_SCHEMA_VERSION) return null;
  if (!query || listKeyOf(query) !== listKeyOf(scope) || !isCanonicalList(data, scope)) return null;
  return storedAt && !isFutureDated(storedAt)
    ? { query, weekKey: shoppingWeekKey(data), storedAt, data }
    : null;
}

/** Only two family plan revisions can be compared; personal lists have none. */
export function isBehind({ revision }: EncodedList, storedText: string | null): boolean {
  if (revision === null) return false;
  const { data } = readRecord(parseJson(storedText));
  return revision < (readWholeNumber(readRecord(data).family_plan_revision) ?? 0);
}
