import { readText } from '../read';
import { knownAuthSession, loadAuthSession, type AuthSession } from '../session/authSession';
import { accountsAgree } from './storage/snapshot';

/** The signed-in account as the outbox sees it. The token itself never gets here. */
export type OutboxSessionIdentity = {
  logged_in: boolean;
  user_id: string;
  account_id: string | null;
  has_access_token: boolean;
};

export type OutboxOwner = { user_id: string; account_id?: string | null };

function identityOf(session: AuthSession | null): OutboxSessionIdentity {
  return {
    logged_in: session?.logged_in === true,
    user_id: readText(session?.user_id),
    account_id: readText(session?.account_id) || null,
    has_access_token: Boolean(session?.access_token),
  };
}

/** Fails when the session cannot be read: taken for a sign-out, that would leave the outbox waiting for a sign-in. */
export async function currentSessionIdentity(): Promise<OutboxSessionIdentity> {
  return identityOf(await loadAuthSession());
}

/** As it was last read or written. */
export const publishedSessionIdentity = (): OutboxSessionIdentity => identityOf(knownAuthSession());

export function isSignedIn(identity: OutboxSessionIdentity): boolean {
  return identity.logged_in && identity.has_access_token && identity.user_id !== '';
}

export function sameAccount(identity: OutboxSessionIdentity, owner: OutboxOwner): boolean {
  return (
    isSignedIn(identity) &&
    identity.user_id === readText(owner.user_id) &&
    accountsAgree(identity.account_id, owner.account_id)
  );
}

/**
 * The identity now, for work that began with a real reading of it. Every sign-in and sign-out publishes "nobody"
 * before it writes, so while the owner is the one published the secure store need not be asked again.
 */
export async function recheckIdentity(owner: OutboxOwner): Promise<OutboxSessionIdentity> {
  const published = publishedSessionIdentity();
  return sameAccount(published, owner) ? published : currentSessionIdentity();
}
