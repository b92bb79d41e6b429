/*
 * Stands in for the key-value store with a Map kept on the shared memory phone, so entries survive
 * a restart of the app. Each operation goes through `access`, which can fail it, hold it back or
 * leave it pending once its run has ended.
 */
import type { KeyValueStore } from './keyValueStore.types';
import { phonePart, whileRunning } from './memoryPhone';

export type DiskAccess = { kind: 'get' | 'set' | 'remove' | 'keys'; keys: readonly string[] };

export const disk = phonePart('disk', () => ({
  entries: new Map<string, string>(),
  /** Every key that the app has tried to write. */
  written: new Set<string>(),
  /** Runs before every access: throw to fail it, return a promise to hold it back. */
  before: (_access: DiskAccess): void | Promise<void> => {},
}));

async function access<Result>(kind: DiskAccess['kind'], keys: readonly string[], act: () => Result) {
  await whileRunning();
  // Noted before the hook runs, so a write that the hook fails still counts as tried.
  if (kind === 'set') keys.forEach((key) => disk.written.add(key));
  await disk.before({ kind, keys });
  // The run may have ended while the hook held the access back; then the entries must stay
  // untouched.
  await whileRunning();
  return act();
}

const read = (key: string) => disk.entries.get(key) ?? null;
const removeMany = (keys: readonly string[]) =>
  access('remove', keys, () => keys.forEach((key) => disk.entries.delete(key)));

export const keyValueStore = {
  get: (key: string) => access('get', [key], () => read(key)),
  getMany: (keys: readonly string[]) => access('get', keys, () => keys.map(read)),
  set: (key: string, value: string) => access('set', [key], () => void disk.entries.set(key, value)),
  remove: (key: string) => removeMany([key]),
  removeMany,
  keys: () => access('keys', [], () => [...disk.entries.keys()]),
} satisfies KeyValueStore;
