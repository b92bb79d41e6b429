/*
 * Passes secrets to expo-secure-store, with the same options for reading, writing and removing, so
 * all three treat an entry alike.
 */
import * as Secure from 'expo-secure-store';
import type { SecureStore } from './secureStore.types';

const options = { keychainAccessible: Secure.WHEN_UNLOCKED_THIS_DEVICE_ONLY };

export const secureStore = {
  isAvailable: () => Secure.isAvailableAsync(),
  get: (key: string) => Secure.getItemAsync(key, options),
  set: (key: string, value: string) => Secure.setItemAsync(key, value, options),
  remove: (key: string) => Secure.deleteItemAsync(key, options),
} satisfies SecureStore;
