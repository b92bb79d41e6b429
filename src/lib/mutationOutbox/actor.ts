import { createSerialQueue } from '../serialQueue';
import { currentSessionIdentity, isSignedIn, publishedSessionIdentity } from './identity';
import type { EnqueueMutationInput } from './operation';

/** Of two readings of the session the later may end first, and its tap would then be queued as the earlier one. */
const turns = createSerialQueue();

/** Who makes a change: the member it names, else whoever is signed in. The outbox refuses anybody else. */
export async function actorOf(userId?: string): Promise<EnqueueMutationInput['actor']> {
  // Taken before any wait: a reading that ends after a sign-in would pass the change off as the next member's.
  const known = publishedSessionIdentity();
  const { user_id, account_id } = await turns.run(() =>
    isSignedIn(known) ? known : currentSessionIdentity(),
  );
  return { user_id: userId ?? user_id, account_id };
}
