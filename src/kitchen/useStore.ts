/*
 * Re-renders a React component on store changes; `get` must return the same reference until the
 * state changes.
 */
import { useSyncExternalStore } from 'react';

export function useStore<State>(store: {
  get: () => State;
  subscribe: (listener: () => void) => () => void;
}) {
  return useSyncExternalStore(store.subscribe, store.get);
}
