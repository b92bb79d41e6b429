import { keyValueStore } from '@/platform/keyValueStore';
import { secureStore } from '@/platform/secureStore';

/** Stands under the ordinary key, by which the secret is found when a member's data are cleared. */
const IN_SECURE_STORE = 'in_secure_store';

/** Keeps what names a person in the secure store under the one name `secret`; without such a store, under the key. */
export function secretTexts(secret: string) {
  const isAvailable = () => secureStore.isAvailable().catch(() => false);

  return {
    async get(key: string): Promise<string | null> {
      const text = await keyValueStore.get(key);
      return text === IN_SECURE_STORE ? secureStore.get(secret) : text;
    },
    async set(key: string, text: string): Promise<void> {
      if (!(await isAvailable())) return keyValueStore.set(key, text);
      // The mark first: wherever the app is killed, no secret is left that nothing clears.
      await keyValueStore.set(key, IN_SECURE_STORE);
      await secureStore.set(secret, text);
    },
    async remove(key: string): Promise<void> {
      if (await isAvailable()) await secureStore.remove(secret);
      await keyValueStore.remove(key);
    },
  };
}
