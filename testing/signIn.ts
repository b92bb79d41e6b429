import type { AuthSession } from '@/lib/session/authSession';
import type { TestService } from './startService';

// The app's modules are imported at each call, so that both functions still work after `restartApp()`.

/**
 * Signs the app in as one of the local service's accounts, as a confirmed code does: whoever had the phone is
 * cleared, and the profile is fetched with one request.
 */
export async function signIn(service: TestService, who = 'solo'): Promise<AuthSession & { user_id: string }> {
  const { applyLoggedInAccount } = await import('@/lib/session/authSessionService');
  const { account, auth } = service.signIn(who);
  return { ...(await applyLoggedInAccount(account, auth)), user_id: account.user_id };
}

export async function signOut(): Promise<void> {
  const { clearAuthSession } = await import('@/lib/session/authSessionService');
  const { detachProfileFromAccount } = await import('@/lib/profile/profileStore');
  await clearAuthSession();
  await detachProfileFromAccount();
}
