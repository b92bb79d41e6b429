import type { MutationOutboxEvent } from './events';

const told = new WeakSet<MutationOutboxEvent>();

/**
 * Several screens may undo the same refused change, but the member is to hear of it once: from the screen in
 * front, or else from the first that asks. Ask straight from the listener, before any wait.
 */
export async function isMineToTell(refusal: MutationOutboxEvent, isInFront: boolean): Promise<boolean> {
  // All listeners are called in one go, so after the shortest of waits the screen in front has had its turn.
  if (!isInFront) await Promise.resolve();
  if (told.has(refusal)) return false;
  told.add(refusal);
  return true;
}
