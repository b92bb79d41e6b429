import { SECOND_MS } from '@/lib/clock';
import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import { loadMutationOutboxOperations } from '@/lib/mutationOutbox/runtime';
import type { ListCore } from './listCore';

const REREAD_DELAY_MS = 2 * SECOND_MS;

export type HeldOperations = ReturnType<typeof createHeldOperations>;

/** The screen's copy of the outbox. A read that fails is not an empty outbox: the copy stays, and is read again. */
export function createHeldOperations(core: ListCore) {
  let newest: Promise<void> | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function read(): Promise<void> {
    clearTimeout(timer);
    const reading: Promise<void> = loadMutationOutboxOperations(core.get().context.userId)
      .catch(() => null)
      .then((operations) => {
        if (reading !== newest) return newest;
        if (!operations) timer = setTimeout(read, REREAD_DELAY_MS);
        core.set({ ...(operations && { operations }), isOutboxUnreadable: !operations });
      });
    return (newest = reading);
  }

  return {
    read,
    /** Shows an operation that was just queued, before the outbox has been read again. */
    hold(operation: MutationOperation) {
      const { operations } = core.facts();
      if (operations.some(({ op_id }) => op_id === operation.op_id)) return;
      core.set({ operations: [...operations, operation] });
      // Not once the screen has closed: nobody would stop a failing read from being repeated.
      if (newest) void read();
    },
    stop() {
      clearTimeout(timer);
      newest = undefined;
    },
  };
}
