import storage from 'expo-sqlite/kv-store';
import type { KeyValueStore } from './keyValueStore.types';

export const keyValueStore = {
  get: (key: string) => storage.getItem(key),
  getMany: async (keys: readonly string[]) => (await storage.multiGet([...keys])).map(([, value]) => value),
  set: (key: string, value: string) => storage.setItem(key, value),
  remove: (key: string) => storage.removeItem(key),
  removeMany: (keys: readonly string[]) => storage.multiRemove([...keys]),
  keys: () => storage.getAllKeys(),
} satisfies KeyValueStore;
