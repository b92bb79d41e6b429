import { memoize } from '@/lib/memoize';
import { shoppingItemKey } from '@/lib/shopping/shoppingWeek';
import type { Shopping } from '../createShopping';
import { listLines } from './listLines';
import { rowLook } from './rowLook';

export type ShownList = ReturnType<typeof createShownList>;

/** The list's order and each row's look are read apart, so that a tick redraws its row and not the list. */
export function createShownList({ list, view, edits, togglePurchase }: Shopping) {
  const linesOf = memoize(listLines);
  const lines = () => linesOf(list.get().list, view.get());

  function itemAt(id: string) {
    const line = lines().find((other) => other.id === id);
    return line?.kind === 'item' ? line.item : undefined;
  }

  return {
    subscribe(listener: () => void) {
      const stops = [list, view, edits].map(({ subscribe }) => subscribe(listener));
      return () => stops.forEach((stop) => stop());
    },

    order: () => lines().map((line) => (line.kind === 'item' ? { ...line, item: undefined } : line)),

    /** Null for a row that has just left the list. */
    lookOf(id: string) {
      const item = itemAt(id);
      if (!item) return null;
      const { isBusy, isLoadingCandidates } = edits.get();
      return {
        ...rowLook(item, { ...list.get(), isEditing: isBusy || isLoadingCandidates }),
        showsStock: view.get().filter === 'all',
      };
    },

    mark(id: string) {
      const item = itemAt(id);
      if (!item) return;
      const itemKey = shoppingItemKey(item);
      if (!item.is_purchased) view.noteTick(itemKey);
      // The second half of a double tap.
      else if (view.get().justTicked.at(-1) === itemKey) return;
      void togglePurchase(item);
    },

    openActions(id: string) {
      const item = itemAt(id);
      if (item) void edits.openProductActions(item);
    },
  };
}
