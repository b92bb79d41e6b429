import { currentSessionIdentity } from './identity';
import type { EnqueueMutationInput } from './operation';

/** Who makes a change: the member it names, else whoever is signed in. The outbox refuses anybody else. */
export async function actorOf(userId?: string): Promise<EnqueueMutationInput['actor']> {
  const { user_id, account_id } = await currentSessionIdentity();
  return { user_id: userId ?? user_id, account_id };
}
