import { readText } from '../read';

/** Names the owner of account-scoped caches; empty when there is no user at all. */
export type AccountKey = string;

/** The key of the session's member, else that of the guest with the given local user id. */
export function accountKeyOf(
  session: { user_id?: string | null; account_id?: string | null } | null,
  guestUserId = '',
): AccountKey {
  const userId = readText(session?.user_id);
  if (userId) return readText(session?.account_id) || `user:${userId}`;
  return guestUserId && `guest:${guestUserId}`;
}
