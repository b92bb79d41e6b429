/** Nothing here fails: at worst a newcomer types their profile again. */
import { keyValueStore } from '@/platform/keyValueStore';

const KEY = 'velmo.auth.unansweredCode.v1';

/** A confirmation with this guest's id got no answer, and may have made an account of it all the same. */
export async function rememberUnansweredCode(userId: string): Promise<void> {
  await keyValueStore.set(KEY, userId).catch(() => {});
}

export async function isOfUnansweredCode(userId: string): Promise<boolean> {
  return (await keyValueStore.get(KEY).catch(() => null)) === userId;
}

export async function forgetUnansweredCode(): Promise<void> {
  await keyValueStore.remove(KEY).catch(() => {});
}
