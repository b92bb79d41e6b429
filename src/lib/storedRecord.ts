import { keyValueStore } from '@/platform/keyValueStore';
import { clock } from './clock';
import { errorFields, log } from './log';
import { memberStores, prefixOf, type StoreName } from './memberStores';
import { type JsonRecord, parseJson, readRecord } from './read';
import { createSerialQueue } from './serialQueue';
import { ownIdentity } from './session/authSession';
import { onClear } from './session/memberData';

/** Tells one member's records apart: a day, an order. */
export type Scope = (string | number)[];

/** Its fields are stored, which a list, a set or a map would not survive: put those into a field. */
export type Fields = object & { [Symbol.iterator]?: never };

export interface RecordRules<Value> {
  /** Raise it when the form changes: a record of another version counts as none. */
  version: number;
  /** The length of the stored text. */
  maxChars: number;
  maxAgeMs?: number;
  /** How many scopes of one member are kept, one unless set. The longest unwritten make room. */
  maxRecords?: number;
  /** For what names no single owner: it is written whoever holds the phone. Its user id is empty. */
  isShared?: boolean;
  /** Gets the stored fields. Null, or a throw, when they are of no use. */
  decode: (stored: JsonRecord) => Value | null;
}

/**
 * A member's record on the disk, under the first key of the store's line in `memberStores`; a "*" there becomes the
 * owner and the scope. The value's fields are stored beside `schema_version`, `userId` and `storedAt`. Calls take
 * effect in the order in which they were made, and none of them fails. Nothing is held in memory. A guest's user
 * id is empty.
 */
export function createStoredRecord<Value extends Fields>(name: StoreName, rules: RecordRules<Value>) {
  const { version, maxChars, maxAgeMs = Infinity, maxRecords = 1, isShared, decode } = rules;
  const [pattern] = memberStores[name].keys;
  if (!pattern) throw new Error(`The store "${name}" has no key`);
  const prefix = prefixOf(pattern);
  const keyOf = (userId: string, scope: Scope) =>
    prefix === null ? pattern : prefix + [userId, ...scope].map(encodeURIComponent).join(':');

  const writes = createSerialQueue();
  onClear(name, writes.settled);

  function check(text: string | null, userId: string) {
    const stored = readRecord(text && text.length <= maxChars && parseJson(text));
    const { schema_version, storedAt } = stored;
    if (schema_version !== version || stored.userId !== userId || typeof storedAt !== 'number') return null;
    // A clock that was set back must not make a record last for ever.
    if (Math.abs(clock.now() - storedAt) > maxAgeMs) return null;
    try {
      const value = decode(stored);
      return value && { ...value, storedAt };
    } catch {
      return null;
    }
  }

  async function makeRoomBeside(key: string, userId: string) {
    const others = (await keyValueStore.keys()).filter(
      (other) => other !== key && other.startsWith(keyOf(userId, [''])),
    );
    if (others.length < maxRecords) return;
    const times = (await keyValueStore.getMany(others)).map((text) => check(text, userId)?.storedAt ?? 0);
    const newestFirst = others
      .map((other, index) => ({ other, storedAt: times[index] ?? 0 }))
      .sort((one, next) => next.storedAt - one.storedAt);
    await keyValueStore.removeMany(newestFirst.slice(maxRecords - 1).map(({ other }) => other));
  }

  const survive =
    <Result>(result: Result) =>
    (error: unknown) => {
      log.warn('A stored record is out of reach', { store: name, ...errorFields(error) });
      return result;
    };

  const load = async (userId: string, scope: Scope) =>
    check(await keyValueStore.get(keyOf(userId, scope)), userId);

  async function store(userId: string, scope: Scope, value: Value) {
    if (!isShared && (await ownIdentity()) !== userId) return false;
    const key = keyOf(userId, scope);
    const text = JSON.stringify({ ...value, schema_version: version, userId, storedAt: clock.now() });
    if (text.length > maxChars) throw new Error('record_too_large');
    await keyValueStore.set(key, text);
    if (scope.length > 0) await makeRoomBeside(key, userId).catch(survive(undefined));
    return true;
  }

  return {
    /** Null when there is none, or it is damaged, too old, of another version or somebody else's. */
    read: (userId: string, ...scope: Scope) =>
      writes
        .settled()
        .then(() => load(userId, scope))
        .catch(survive(null)),

    /**
     * For the service's latest answer. False when it wasn't stored: its member has left, or it is too large or the
     * disk failed. In the last two cases the older copy goes, which would otherwise pass for the latest.
     */
    write: (userId: string, value: Value, ...scope: Scope): Promise<boolean> =>
      writes
        .run(() =>
          store(userId, scope, value).catch(async (error: unknown) => {
            await keyValueStore.remove(keyOf(userId, scope));
            throw error;
          }),
        )
        .catch(survive(false)),

    /**
     * For what the member enters: builds on the stored value, and leaves it as it was when the result is false. A
     * change to null removes it.
     */
    update: (
      userId: string,
      change: (stored: Value | null) => Value | null,
      ...scope: Scope
    ): Promise<boolean> =>
      writes
        .run(async () => {
          const value = change(await load(userId, scope));
          if (value) return store(userId, scope, value);
          await keyValueStore.remove(keyOf(userId, scope));
          return true;
        })
        .catch(survive(false)),

    remove: (userId: string, ...scope: Scope): Promise<void> =>
      writes.run(() => keyValueStore.remove(keyOf(userId, scope))).catch(survive(undefined)),
  };
}
