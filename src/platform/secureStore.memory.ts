import { phonePart, whileRunning } from './memoryPhone';
import type { SecureStore } from './secureStore.types';

export type VaultAccess = { kind: 'get' | 'set' | 'remove'; key: string };

export const vault = phonePart('vault', () => ({
  available: true,
  entries: new Map<string, string>(),
  /** Every key that the app has tried to write. */
  written: new Set<string>(),
  /** Runs before every access: throw to fail it, return a promise to hold it back. */
  before: (_access: VaultAccess): void | Promise<void> => {},
}));

async function access<Result>(kind: VaultAccess['kind'], key: string, act: () => Result) {
  await whileRunning();
  if (!vault.available) throw new Error('The secure store is unavailable');
  if (!/^[\w.-]+$/.test(key)) throw new Error('Invalid secure store key');
  if (kind === 'set') vault.written.add(key);
  await vault.before({ kind, key });
  await whileRunning();
  return act();
}

export const secureStore = {
  isAvailable: async () => vault.available,
  get: (key: string) => access('get', key, () => vault.entries.get(key) ?? null),
  set: (key: string, value: string) => access('set', key, () => void vault.entries.set(key, value)),
  remove: (key: string) => access('remove', key, () => void vault.entries.delete(key)),
} satisfies SecureStore;
