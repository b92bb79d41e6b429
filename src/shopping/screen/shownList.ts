import { memoize } from '@/lib/memoize';
import { shoppingItemKey } from '@/lib/shopping/shoppingWeek';
import type { Shopping } from '../createShopping';
import { listLines } from './listLines';
import { rowLook } from './rowLook';

export type ShownList = ReturnType<typeof createShownList>;

const following = (...stores: Pick<Shopping['view'], 'subscribe'>[]) => ({
  subscribe(listener: () => void) {
    const stops = stores.map(({ subscribe }) => subscribe(listener));
    return () => stops.forEach((stop) => stop());
  },
});

/** The list's order and each row's look are read apart, so that a tick redraws its row and not the list. */
export function createShownList({ list, view, edits, togglePurchase }: Shopping) {
  const linesOf = memoize(listLines);
  const lines = () => linesOf(list.get().list, view.get());

  function itemAt(id: string) {
    const line = lines().find((other) => other.id === id);
    return line?.kind === 'item' ? line.item : undefined;
  }

  /** Null for a row that has just left the list. */
  function lookOf(id: string) {
    const item = itemAt(id);
    if (!item) return null;
    const { isBusy, isLoadingCandidates } = edits.get();
    return rowLook(item, { ...list.get(), isEditing: isBusy || isLoadingCandidates });
  }

  return {
    ...following(list, view),
    /** The view decides which rows there are, not how they look. */
    rows: following(list, edits),
    lookOf,

    order: () => lines().map((line) => (line.kind === 'item' ? { ...line, item: undefined } : line)),

    mark(id: string) {
      const item = itemAt(id);
      if (!item || !lookOf(id)?.canMark) return;
      const itemKey = shoppingItemKey(item);
      if (!item.is_purchased) view.noteTick(itemKey);
      // The second half of a double tap.
      else if (view.get().justTicked.at(-1) === itemKey) return;
      void togglePurchase(item);
    },

    openActions(id: string) {
      const item = itemAt(id);
      if (item && lookOf(id)?.canOpenActions) void edits.openProductActions(item);
    },
  };
}
