import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import type { FamilyShoppingWeek } from '@/lib/shopping/shoppingWeek';
import { followOutbox } from './followOutbox';
import { createHeldOperations } from './heldOperations';
import { readAddress } from './listContext';
import { createListCore, type Mark } from './listCore';
import { createListEntry } from './listEntry';
import { createListLoader } from './listLoader';
import { createProblemActions, reconcileAcceptedChanges } from './reconciliation';

export type ShoppingList = ReturnType<typeof createShoppingList>;

/** The week's list for one visit of the screen: the kept one at once, then the service's, with the outbox over it. */
export function createShoppingList(route: Record<string, unknown>) {
  const core = createListCore(readAddress(route));
  const held = createHeldOperations(core);
  const loader = createListLoader(core, held);
  const entry = createListEntry(core, loader);

  function reload(options?: { refreshing?: boolean; isForced?: boolean }) {
    if (options?.isForced) void entry.askFamily();
    else entry.askWhatIsMissing();
    return loader.reload(options);
  }

  return {
    get: core.get,
    subscribe: core.subscribe,

    open(): () => void {
      const stops = [
        followOutbox(core, held, loader),
        reconcileAcceptedChanges(core),
        entry.leave,
        loader.stop,
        held.stop,
      ];
      void entry.enter();
      return () => stops.forEach((stop) => stop());
    },

    reload,
    /** Does not settle for a kept list while the service is still preparing the family's. */
    forceReload: () => reload({ refreshing: true, isForced: true }),
    switchMode: entry.switchMode,
    askFamily: entry.askFamily,
    reloadFamily: entry.reloadFamily,
    ...createProblemActions(core, loader),

    noteEdit: core.noteEdit,
    holdOperation: held.hold,
    setSavingItem: (savingItemKey: string | null) => core.set({ savingItemKey }),

    /** For an edit that does not go through the outbox. `change` gets the list without the queued changes. */
    changeList(change: (list: FamilyShoppingWeek) => FamilyShoppingWeek) {
      const { served } = core.facts();
      if (served) core.set({ served: change(served) });
    },

    /** Shows and keeps the whole list that an edit was answered with. */
    takeList(served: FamilyShoppingWeek) {
      core.noteEdit();
      core.set({ served });
      void loader.keep(served);
    },

    /** Shows the mark while `enqueue` stores it. When that fails, the row goes back and the failure is thrown. */
    async queueMark(mark: Mark, enqueue: () => Promise<MutationOperation>) {
      core.noteEdit();
      core.set({ unstoredMarks: [...core.facts().unstoredMarks, mark], savingItemKey: mark.itemKey });
      try {
        held.hold(await enqueue());
      } finally {
        const unstoredMarks = core.facts().unstoredMarks.filter((other) => other !== mark);
        const isSaved =
          core.facts().savingItemKey === mark.itemKey &&
          !unstoredMarks.some(({ itemKey }) => itemKey === mark.itemKey);
        core.set({ unstoredMarks, ...(isSaved && { savingItemKey: null }) });
      }
    },
  };
}
