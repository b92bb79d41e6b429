import { keyValueStore } from '@/platform/keyValueStore';

const KEY = 'has_seen_welcome';

export async function getHasSeenWelcome(): Promise<boolean> {
  return (await keyValueStore.get(KEY).catch(() => null)) === 'true';
}

/** Never fails: at worst the welcome is shown once more. */
export async function setHasSeenWelcome(seen: boolean): Promise<void> {
  await keyValueStore.set(KEY, String(seen)).catch(() => {});
}
