import type { SecureStore } from './secureStore.types';

/** A browser has no safe place for secrets, so they last only as long as the tab. */
export const secureStore = {
  async isAvailable() {
    try {
      return Boolean(sessionStorage);
    } catch {
      // A browser that blocks the site's data throws at the mere mention of its storage.
      return false;
    }
  },
  get: async (key: string) => sessionStorage.getItem(key),
  set: async (key: string, value: string) => sessionStorage.setItem(key, value),
  remove: async (key: string) => sessionStorage.removeItem(key),
} satisfies SecureStore;
