import { createStore } from '@/lib/createStore';

export type PurchaseFilter = 'open' | 'all';

export type ListViewState = { filter: PurchaseFilter; search: string; isHintOpen: boolean };

export type ListView = ReturnType<typeof createListView>;

/** How the member looks at the list. It starts afresh with every visit. */
export function createListView() {
  const store = createStore<ListViewState>({ filter: 'open', search: '', isHintOpen: false });
  const change = (fields: Partial<ListViewState>) => store.set({ ...store.get(), ...fields });

  return {
    get: store.get,
    subscribe: store.subscribe,
    setFilter: (filter: PurchaseFilter) => change({ filter }),
    setSearch: (search: string) => change({ search }),
    toggleHint: () => change({ isHintOpen: !store.get().isHintOpen }),
  };
}
