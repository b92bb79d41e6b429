/** One value with listeners, in the form that `useSyncExternalStore` takes. */
export function createStore<State>(initial: State) {
  let state = initial;
  const listeners = new Set<() => void>();

  return {
    get: () => state,
    set(next: State) {
      if (Object.is(next, state)) return;
      state = next;
      for (const listener of [...listeners]) listener();
    },
    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
