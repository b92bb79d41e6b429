import { SECOND_MS } from '@/lib/clock';
import { createStore } from '@/lib/createStore';

export type PurchaseFilter = 'open' | 'all';

export type ListViewState = {
  filter: PurchaseFilter;
  search: string;
  isHintOpen: boolean;
  /** The keys of rows that keep their place although they are bought, the newest last. */
  justTicked: readonly string[];
};

export type ListView = ReturnType<typeof createListView>;

/** How the member looks at the list. It starts afresh with every visit. */
export function createListView() {
  const store = createStore<ListViewState>({ filter: 'open', search: '', isHintOpen: false, justTicked: [] });
  let pause: ReturnType<typeof setTimeout> | undefined;

  return {
    get: store.get,
    subscribe: store.subscribe,
    setFilter: (filter: PurchaseFilter) => store.patch({ filter }),
    setSearch: (search: string) => store.patch({ search }),
    toggleHint: () => store.patch({ isHintOpen: !store.get().isHintOpen }),

    /** Ticked rows leave together once the ticking pauses: one that left sooner would move the next target. */
    noteTick(itemKey: string) {
      store.patch({ justTicked: [...store.get().justTicked, itemKey] });
      clearTimeout(pause);
      pause = setTimeout(() => store.patch({ justTicked: [] }), SECOND_MS);
    },
  };
}
