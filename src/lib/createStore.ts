/** One value with listeners, in the form that `useSyncExternalStore` takes. */
export function createStore<State>(initial: State) {
  let state = initial;
  const listeners = new Set<() => void>();

  function set(next: State) {
    if (Object.is(next, state)) return;
    state = next;
    for (const listener of [...listeners]) listener();
  }

  return {
    get: () => state,
    set,
    /** For a state that is a record. Nobody is told of changes that change nothing. */
    patch(changes: Partial<State>) {
      const fields = Object.keys(changes) as (keyof State)[];
      if (fields.some((field) => !Object.is(changes[field], state[field]))) set({ ...state, ...changes });
    },
    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
