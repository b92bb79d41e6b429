import { PENDING_ACCOUNT_DELETION_KEY, readPendingAccountDeletion } from './pendingAccountDeletion';
import { clearAuthSession } from '../session/authSessionService';
import { prepareErasure } from '../session/memberData';
import { keyValueStore } from '@/platform/keyValueStore';

/** Ends a pending deletion. Its marker goes last, and only if nothing else is left. */
export async function purgeAllLocalAccountData(): Promise<void> {
  await eraseLocalData((await readPendingAccountDeletion())?.user_id ?? '');
  await keyValueStore.remove(PENDING_ACCOUNT_DELETION_KEY);
}

/** Everything but a pending deletion's marker and the `spared` keys. Removes all it can even when something fails. */
export async function eraseLocalData(userId: string, ...spared: string[]): Promise<void> {
  const [signOut] = await Promise.allSettled([clearAuthSession()]);
  const isPrepared = await prepareErasure(userId);

  const staying = [PENDING_ACCOUNT_DELETION_KEY, ...spared];
  const keys = (await keyValueStore.keys()).filter((key) => !staying.includes(key));
  if (keys.length > 0) await keyValueStore.removeMany(keys);

  if (signOut.status === 'rejected' || !isPrepared)
    throw new Error('local_account_deletion_cleanup_incomplete');
}
