/** Notices that no receipt can settle: only the phone remembers that a member has put them away. */
import { parseJson, readTexts } from '@/lib/read';
import { keyValueStore } from '@/platform/keyValueStore';

const KEY_PREFIX = 'velmo.in_app_notifications.dismissed.v1:';
const MAX_IDS = 120;

async function readIds(userId: string): Promise<string[]> {
  const stored = parseJson(await keyValueStore.get(KEY_PREFIX + userId));
  return readTexts(stored);
}

export function dismissedNoticeIds(userId: string): Promise<string[]> {
  return readIds(userId).catch(() => []);
}

export async function rememberDismissal(userId: string, id: string): Promise<void> {
  try {
    const ids = new Set([...(await readIds(userId)), id]);
    await keyValueStore.set(KEY_PREFIX + userId, JSON.stringify([...ids].slice(-MAX_IDS)));
  } catch {
    // The notice will come back, which does no harm.
  }
}
