/** Carries out what `memberStores` says, on the disk and in the memory of the stores that are loaded. */
import { keyValueStore } from '@/platform/keyValueStore';
import { secureStore } from '@/platform/secureStore';
import { errorFields, log } from '../log';
import {
  LIFETIMES,
  type Lifetime,
  matchesKey,
  memberStores,
  prefixOf,
  type StoreName,
} from '../memberStores';
import { secureKey, storageKey } from '../storageKey';

const resets = new Set<{ name: StoreName; reset: () => unknown }>();

const STORE_NAMES = Object.keys(memberStores) as StoreName[];

const storesUntil = (...lifetimes: Lifetime[]) =>
  STORE_NAMES.filter((name) => lifetimes.includes(memberStores[name].until));

/**
 * For a store that holds anything in memory; call it where the store is made. The reset forgets at once, and returns
 * a promise if writes may still be on their way: the keys are removed after it. Gives the way to stop.
 */
export function onClear(name: StoreName, reset: () => unknown): () => void {
  const entry = { name, reset };
  resets.add(entry);
  return () => void resets.delete(entry);
}

/** Never fails: a store that cannot be cleared must not hold up the others, nor a sign-out. */
export function clearMemberData(...lifetimes: Lifetime[]): Promise<void> {
  return clearStores(storesUntil(...lifetimes));
}

async function clearStores(names: StoreName[]) {
  await resetLoadedStores(names);
  await removeKeys(names, () => false);
}

/** For a sign-in: what has outlived an expired session stays only for the member who comes back. */
export async function clearUnsentWorkExceptOf(userId: string): Promise<void> {
  const names = storesUntil('sign_out');
  // The outbox's reset would empty the disk as well; the sign-in has told it whose changes stay.
  await resetLoadedStores(names.filter((name) => name !== 'outbox'));
  await removeKeys(names, (pattern, key) => {
    const prefix = prefixOf(pattern);
    return prefix === null || `${key}:`.startsWith(`${storageKey(prefix, userId)}:`);
  });
}

/** For a guest who takes over the profile that a member has left, after which nothing tells whose the rest was. */
export function clearWhatMemberLeft(): Promise<void> {
  return clearStores(storesUntil('account_change').filter((name) => name !== 'guestStrengthGoal'));
}

/** What emptying the key-value store doesn't reach: memory, writes on their way, secrets. False if any is left. */
export async function prepareErasure(userId: string): Promise<boolean> {
  const wereReset = await resetLoadedStores(storesUntil(...LIFETIMES));
  const outcomes = await Promise.all(
    STORE_NAMES.flatMap((name) => {
      const { secrets = [], beforeErasure } = memberStores[name];
      return [
        attempt(name, () => beforeErasure?.()),
        ...secrets.map((pattern) => attempt(name, () => removeSecret(pattern, userId))),
      ];
    }),
  );
  return wereReset && outcomes.every(Boolean);
}

/** All begin at one moment, in the table's order. */
async function resetLoadedStores(names: StoreName[]): Promise<boolean> {
  const due = names.flatMap((name) => [...resets].filter((entry) => entry.name === name));
  return (await Promise.all(due.map(({ name, reset }) => attempt(name, reset)))).every(Boolean);
}

async function removeKeys(names: StoreName[], isSpared: (pattern: string, key: string) => boolean) {
  const stored = await keyValueStore.keys().catch((error: unknown) => {
    log.warn('The stored keys could not be listed', errorFields(error));
    return names.flatMap((name) => memberStores[name].keys).filter((pattern) => prefixOf(pattern) === null);
  });
  await Promise.all(
    names.map(async (name) => {
      const keys = stored.filter((key) =>
        memberStores[name].keys.some((pattern) => matchesKey(pattern, key) && !isSpared(pattern, key)),
      );
      if (keys.length === 0) return;
      await attempt(name, () => keyValueStore.removeMany(keys));
    }),
  );
}

async function removeSecret(pattern: string, userId = '') {
  const prefix = prefixOf(pattern);
  if (await secureStore.isAvailable()) await secureStore.remove(prefix ? secureKey(prefix, userId) : pattern);
}

async function attempt(store: StoreName, step: () => unknown): Promise<boolean> {
  try {
    await step();
    return true;
  } catch (error) {
    log.warn('A store was not cleared', { store, ...errorFields(error) });
    return false;
  }
}
