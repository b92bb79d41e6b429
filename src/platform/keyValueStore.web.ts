/*
 * Keeps the entries in one IndexedDB table. Each operation goes through `transact`, which waits
 * for the shared connection, makes its requests in one transaction and gives their results in the
 * order asked.
 */
import type { KeyValueStore } from './keyValueStore.types';

const DATABASE = 'velmolab';
const TABLE = 'entries';

let connection: Promise<IDBDatabase> | undefined;

function connect() {
  const forget = () => void (connection = undefined);
  // Calls made while the database is opening share this one promise. After a failure or a close it
  // is cleared, so the next call opens the database anew.
  return (connection ??= new Promise((resolve, reject) => {
    const request = indexedDB.open(DATABASE);
    // The table has no key path, so `put` must be given the key as its second argument.
    request.onupgradeneeded = () => request.result.createObjectStore(TABLE);
    request.onerror = () => {
      forget();
      reject(request.error);
    };
    request.onsuccess = () => {
      // The browser closes the connection when the site's data is cleared.
      request.result.onclose = forget;
      resolve(request.result);
    };
  }));
}

/** Settles with the whole transaction: a full disk shows only there, after every request has succeeded. */
async function transact(mode: IDBTransactionMode, ask: (table: IDBObjectStore) => IDBRequest[]) {
  const transaction = (await connect()).transaction(TABLE, mode);
  // `ask` must make its requests synchronously: the transaction is committed right after and takes
  // no more.
  const requests = ask(transaction.objectStore(TABLE));
  return new Promise<unknown[]>((resolve, reject) => {
    transaction.oncomplete = () => resolve(requests.map(({ result }) => result));
    transaction.onabort = () => reject(transaction.error ?? new Error('The transaction was aborted'));
    transaction.commit();
  });
}

async function getMany(keys: readonly string[]) {
  const values = await transact('readonly', (table) => keys.map((key) => table.get(key)));
  // A missing key reads as undefined, which becomes null.
  return values.map((value) => (typeof value === 'string' ? value : null));
}

async function removeMany(keys: readonly string[]) {
  await transact('readwrite', (table) => keys.map((key) => table.delete(key)));
}

export const keyValueStore = {
  get: async (key: string) => (await getMany([key]))[0] ?? null,
  getMany,
  async set(key: string, value: string) {
    await transact('readwrite', (table) => [table.put(value, key)]);
  },
  remove: (key: string) => removeMany([key]),
  removeMany,
  // The single request gives one array of keys, hence `flat`: [['a', 'b']] becomes ['a', 'b'].
  keys: async () => (await transact('readonly', (table) => [table.getAllKeys()])).flat().map(String),
} satisfies KeyValueStore;
