import {
  PENDING_ACCOUNT_DELETION_KEY,
  readPendingAccountDeletion,
} from '@/lib/accountDeletion/pendingAccountDeletion';
import { clearSecureCoachingQueues } from '@/lib/coaching/secureQueues';
import { forgetFutureFamilyWeeks } from '@/lib/futureFamilyWeek/loadedStore';
import { clearAllPlanMealDrafts } from '@/lib/planMeals/drafts/planMealDraftStore';
import { discardLocalProfile } from '@/lib/profile/profileStorage';
import { clearProfileRegistrationDraft } from '@/lib/profile/registrationDraft';
import { clearAuthSession } from '@/lib/session/authSessionService';
import { keyValueStore } from '@/platform/keyValueStore';

type Clear = (userId: string) => unknown;

/**
 * What emptying the key-value store does not reach: secrets, memory, and writes still on their way. The stores of
 * `memberStores` go with the session; any other store that holds such a thing belongs here. One stage follows the
 * other, the clears of a stage run at once.
 */
const STAGES: Clear[][] = [
  [
    () => clearAuthSession('deletion'),
    clearAllPlanMealDrafts,
    clearProfileRegistrationDraft,
    clearSecureCoachingQueues,
  ],
  [discardLocalProfile, forgetFutureFamilyWeeks],
];

/** Removes all it can even when something fails. The marker goes last, and only if nothing else is left. */
export async function purgeAllLocalAccountData(): Promise<void> {
  const userId = (await readPendingAccountDeletion())?.user_id ?? '';
  const outcomes = [];
  for (const stage of STAGES) {
    outcomes.push(...(await Promise.allSettled(stage.map(async (clear) => clear(userId)))));
  }

  const keys = (await keyValueStore.keys()).filter((key) => key !== PENDING_ACCOUNT_DELETION_KEY);
  if (keys.length > 0) await keyValueStore.removeMany(keys);

  if (outcomes.some(({ status }) => status === 'rejected')) {
    throw new Error('local_account_deletion_cleanup_incomplete');
  }
  await keyValueStore.remove(PENDING_ACCOUNT_DELETION_KEY);
}
