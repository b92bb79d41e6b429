import { createStore } from '../createStore';
import { accountKeyOf } from './accountKey';
import { observeAuthSession, signedInUserId } from './authSession';

const turn = createStore(0);
let holder: string | undefined;
let isListening = false;

observeAuthSession((session) => {
  // The null that an observer hears at once may only mean that nobody has read the session yet.
  if (!session && !isListening) return;
  const previous = holder;
  holder = `${signedInUserId(session)} ${accountKeyOf(session)}`;
  if (previous !== undefined && previous !== holder) turn.set(turn.get() + 1);
});
isListening = true;

/** Counts up the moment a sign-in or a sign-out begins. What was started under another number is not ours. */
export const memberTurn = { get: turn.get, subscribe: turn.subscribe };

/** Call before a wait; the result tells afterwards whether the same member still holds the phone. */
export function watchMember(): () => boolean {
  const mine = turn.get();
  return () => turn.get() === mine;
}
