import { keyValueStore } from '@/platform/keyValueStore';

export const AUTO_PLAN_SNAPSHOT_KEY_PREFIX = 'dorvak.autoPlanSnapshot.v1:';

/**
 * Makes room on a full disk: the editor works without its stored hand-offs, so they are the first to go.
 * Keys that cannot be listed count as none; a failed removal reaches the caller.
 */
export async function removeAutoPlanSnapshots(): Promise<void> {
  const storedKeys = await keyValueStore.keys().catch(() => []);
  const keys = storedKeys.filter((key) => key.startsWith(AUTO_PLAN_SNAPSHOT_KEY_PREFIX));
  if (keys.length > 0) await keyValueStore.removeMany(keys);
}
