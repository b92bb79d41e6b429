import { errorFields, log } from '../log';
import { memberStores } from '../memberStores';
import type { AccountKey } from './accountKey';

/** Why nobody is signed in any more. Only after "session_ended" is the member expected back. */
export type SessionEnd = 'sign_out' | 'session_ended' | 'account_gone' | 'deletion';

export interface DataOwner {
  userId: string;
  accountKey: AccountKey;
}

/** What a store that holds members' data does when the phone changes hands. */
export interface MemberStore {
  /** Logged when one of the steps fails. */
  failure: string;
  clearAll(reason: SessionEnd): Promise<unknown>;
  /** An account switch. The user id may stay the same while the account changes. */
  clearOwner(previous: DataOwner, nextUserId: string): Promise<unknown>;
  /** Every sign-in, for a store that keeps something past the end of a session. */
  keepOnly?(userId: string, accountId: string | undefined): Promise<unknown>;
  /** The last step of every sign-in; nobody waits for it. */
  activate?(): Promise<unknown>;
}

/** Never fails: a store that cannot do its part must not hold up the others, nor a sign-out. */
async function inEveryStore(step: (store: MemberStore) => Promise<unknown> | undefined) {
  for (const stage of memberStores) {
    await Promise.all(
      stage.map(async (store) => {
        try {
          await step(store);
        } catch (error) {
          log.warn(store.failure, errorFields(error));
        }
      }),
    );
  }
}

export const clearAllMemberData = (reason: SessionEnd) => inEveryStore((store) => store.clearAll(reason));

export const clearMemberDataOf = (previous: DataOwner, nextUserId: string) =>
  inEveryStore((store) => store.clearOwner(previous, nextUserId));

export const keepOnlyMemberDataOf = (userId: string, accountId: string | undefined) =>
  inEveryStore((store) => store.keepOnly?.(userId, accountId));

export const activateMemberStores = () => inEveryStore((store) => store.activate?.());
