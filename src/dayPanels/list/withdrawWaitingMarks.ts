import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import {
  cancelMutationOperation,
  loadMutationOutboxOperations,
  subscribeMutationOutbox,
} from '@/lib/mutationOutbox/runtime';
import { personalPurchaseKey } from '@/lib/shopping/purchase';

/**
 * Takes the queued marks of these products back, before a change of them all: sent after it, they would undo it. One
 * that the service is getting already is waited for. Gives the marks that were taken back unsent.
 */
export async function withdrawWaitingMarks(
  userId: string,
  weekKey: string,
  itemKeys: readonly string[],
): Promise<MutationOperation[]> {
  const keys = new Set(itemKeys.map((itemKey) => personalPurchaseKey(weekKey, itemKey)));
  const withdrawn: MutationOperation[] = [];
  for (;;) {
    // Listened to from before the read, or the end of a sending could fall in between.
    const change = nextOutboxEvent();
    const operations = await loadMutationOutboxOperations(userId);
    const marks = operations.filter(({ semantic_key }) => keys.has(semantic_key));
    let isSending = false;
    for (const mark of marks) {
      if (await cancelMutationOperation(mark.op_id)) withdrawn.push(mark);
      else isSending = true;
    }
    if (!isSending) return withdrawn;
    await change;
  }
}

function nextOutboxEvent(): Promise<void> {
  return new Promise((resolve) => {
    const stop = subscribeMutationOutbox(() => {
      stop();
      resolve();
    });
  });
}
