import {
  PENDING_ACCOUNT_DELETION_KEY,
  readPendingAccountDeletion,
} from '@/lib/accountDeletion/pendingAccountDeletion';
import { clearAuthSession } from '@/lib/session/authSessionService';
import { prepareErasure } from '@/lib/session/memberData';
import { keyValueStore } from '@/platform/keyValueStore';

/** Removes all it can even when something fails. The marker goes last, and only if nothing else is left. */
export async function purgeAllLocalAccountData(): Promise<void> {
  const userId = (await readPendingAccountDeletion())?.user_id ?? '';
  const [signOut] = await Promise.allSettled([clearAuthSession()]);
  const isPrepared = await prepareErasure(userId);

  const keys = (await keyValueStore.keys()).filter((key) => key !== PENDING_ACCOUNT_DELETION_KEY);
  if (keys.length > 0) await keyValueStore.removeMany(keys);

  if (signOut.status === 'rejected' || !isPrepared)
    throw new Error('local_account_deletion_cleanup_incomplete');
  await keyValueStore.remove(PENDING_ACCOUNT_DELETION_KEY);
}
