import { readPendingAccountDeletion } from '../accountDeletion/pendingAccountDeletion';
import { hasDecided } from '../api/hasDecided';
import { profileOwner } from '../profile/profileRecord';
import { discardLocalProfile } from '../profile/profileStorage';
import { getCachedProfile } from '../profile/profileStore';
import { readText } from '../read';
import { applyLoggedInAccount } from '../session/authSessionService';
import { clearMemberData } from '../session/memberData';
import { forgetStrengthGoalOf } from '../strength/strengthGoalStore';
import { type CodeConfirmation, confirmCode } from './emailAuthClient';
import { forgetUnansweredCode, isOfUnansweredCode, rememberUnansweredCode } from './unansweredCode';

async function userBeingDeleted(): Promise<string> {
  const marker = await readPendingAccountDeletion();
  if (marker?.phase === 'requesting') return marker.user_id;
  throw new Error(
    'Сохранённый запрос на удаление не найден. Вернитесь в членский профиль и начните удаление заново.',
  );
}

interface Options {
  recovery?: boolean;
  /** Runs once the code has proved good, while the phone is still the previous holder's. */
  beforeSignIn?: (userId: string, isNewAccount: boolean) => Promise<void>;
}

/**
 * In `recovery` only the account whose deletion is pending may sign in. Every check comes before the session is
 * touched: a sign-in clears the previous member's data.
 */
export async function signInWithCode(
  entered: Omit<CodeConfirmation, 'userId'>,
  { recovery, beforeSignIn }: Options = {},
) {
  const profile = await getCachedProfile();
  const userId = recovery ? await userBeingDeleted() : profileOwner(profile);
  const { account, tokens, ...confirmed } = await confirmCode({ ...entered, userId }).catch(async (error) => {
    if (entered.purpose !== 'change_email' && !hasDecided(error)) await rememberUnansweredCode(userId);
    throw error;
  });

  const confirmedUserId = readText(account.user_id);
  if (!confirmedUserId) throw new Error('account.user_id is missing');
  if (recovery && confirmedUserId !== userId) {
    throw new Error('Этот email относится к другому аккаунту. Подтвердите email удаляемого профиля.');
  }
  if (!tokens.access_token) throw new Error('auth.access_token is missing');
  // Who has left the profile on this phone is back, and takes over nothing that others have typed since.
  const hasLeftProfile = profile.detached_from === confirmedUserId;
  const isNewAccount =
    confirmed.isNewAccount || (!hasLeftProfile && (await isOfUnansweredCode(confirmedUserId)));
  await forgetUnansweredCode();
  await beforeSignIn?.(confirmedUserId, isNewAccount);
  // An erased account's id is given anew, and the newcomer would pass for the member who had it before. An unanswered
  // code is no proof of one: what is cleared here may be that member's, who is back.
  if (confirmed.isNewAccount) {
    await forgetStrengthGoalOf(confirmedUserId);
    if (hasLeftProfile) await Promise.all([discardLocalProfile(), clearMemberData('account_change')]);
  }
  await applyLoggedInAccount(account, tokens);
  return { isNewAccount };
}
