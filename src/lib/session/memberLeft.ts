import { type AuthSession, getAuthSession, observeAuthSession, signedInUserId } from './authSession';

/** Calls back when a member has signed out or another has taken their place. A renewed token is neither. */
export function onMemberLeft(listener: () => void): () => void {
  let member = '';
  let isReading = false;
  let isStopped = false;

  function settle(session: AuthSession | null) {
    const previous = member;
    member = signedInUserId(session);
    if (previous && previous !== member && !isStopped) listener();
  }

  // Null is also what observers hear before the first read and during every write, so the store has the last word.
  async function askStore() {
    if (isReading) return;
    isReading = true;
    settle(await getAuthSession());
    isReading = false;
  }

  const stop = observeAuthSession((session) => (session ? settle(session) : void askStore()));
  return () => {
    isStopped = true;
    stop();
  };
}
