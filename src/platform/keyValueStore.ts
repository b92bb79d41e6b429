import storage from 'expo-sqlite/kv-store';
import type { KeyValueStore } from './keyValueStore.types';

let lastCall: Promise<unknown> = Promise.resolve();

/**
 * expo-sqlite runs overlapping calls on several threads, so a later write can land first. And it removes many keys
 * on a connection of its own, which fails every other write meanwhile with "database is locked".
 */
function inTurn<Result>(call: () => Promise<Result>): Promise<Result> {
  const result = lastCall.then(call);
  lastCall = result.catch(() => {});
  return result;
}

export const keyValueStore = {
  get: (key: string) => inTurn(() => storage.getItem(key)),
  getMany: async (keys: readonly string[]) =>
    (await inTurn(() => storage.multiGet([...keys]))).map(([, value]) => value),
  set: (key: string, value: string) => inTurn(() => storage.setItem(key, value)),
  remove: (key: string) => inTurn(() => storage.removeItem(key)),
  removeMany: (keys: readonly string[]) => inTurn(() => storage.multiRemove([...keys])),
  keys: () => inTurn(() => storage.getAllKeys()),
} satisfies KeyValueStore;
