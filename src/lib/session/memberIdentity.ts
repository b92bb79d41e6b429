import { getAuthSession, observeAuthSession } from './authSession';

/** A member together with the token that was theirs at that moment, so that neither is used with another's. */
export interface MemberIdentity {
  uid: string;
  credential: string;
}

export const bearerOf = ({ credential }: MemberIdentity) => ({ Authorization: `Bearer ${credential}` });

/**
 * Tells who is signed in: at once, and with a new object after every read and write of the session.
 * A write passes through null, also when it only renews the same member's token.
 */
export function observeMemberIdentity(observer: (identity: MemberIdentity | null) => void): () => void {
  const stop = observeAuthSession((session) =>
    observer(
      session?.logged_in && session.user_id && session.access_token
        ? { uid: session.user_id, credential: session.access_token }
        : null,
    ),
  );
  // Nothing is published until somebody reads.
  void getAuthSession();
  return stop;
}
