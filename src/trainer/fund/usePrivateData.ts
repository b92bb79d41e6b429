import { useIsFocused } from 'expo-router';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { createStore } from '@/lib/createStore';
import { createNewestRun } from '@/lib/newestRun';
import { AUTH_SESSION_INVALIDATED_EVENT } from '@/lib/session/authSessionService';
import { memberTurn } from '@/lib/session/memberTurn';
import { appEvents } from '@/platform/appEvents';
import { appState } from '@/platform/appState';
import { useLatest } from '@/ui/useLatest';

interface PrivateState<Value> {
  value: Value | null;
  message: string;
  isLoading: boolean;
}

interface PrivateRules<Value> {
  read: () => Promise<Value>;
  /** What a failed load changes. */
  onFailure: (error: unknown) => Partial<PrivateState<Value>>;
  /** Shown once the member's sign-in has ended. */
  signedOutText?: string;
}

function createPrivateData<Value>({ read, onFailure, signedOutText = '' }: PrivateRules<Value>) {
  const store = createStore<PrivateState<Value>>({ value: null, message: '', isLoading: false });
  const loads = createNewestRun();

  async function load(): Promise<void> {
    const { isCurrent } = loads.begin();
    store.patch({ message: '', isLoading: true });
    try {
      const value = await read();
      if (isCurrent()) store.patch({ value, isLoading: false });
    } catch (error) {
      if (isCurrent()) store.patch({ isLoading: false, ...onFailure(error) });
    }
  }

  function empty() {
    loads.cancel();
    store.patch({ value: null, isLoading: false });
  }

  /** For as long as the screen is in view. */
  function open(): () => void {
    void load();
    const stops = [
      appState.subscribe((isActive) => {
        empty();
        if (isActive) void load();
      }),
      appEvents.listen(AUTH_SESSION_INVALIDATED_EVENT, () => {
        empty();
        store.patch({ message: signedOutText });
      }),
      // Also for a sign-out by the member, which has no event of its own.
      memberTurn.subscribe(empty),
      empty,
    ];
    return () => stops.forEach((stop) => stop());
  }

  return { get: store.get, subscribe: store.subscribe, load, open };
}

/**
 * Sums and bank details, which nobody may find on a phone that was put down: they go whenever the app or the screen is
 * out of sight, and are read anew. So they are after a change of `reloadKey`.
 */
export function usePrivateData<Value>(rules: PrivateRules<Value>, reloadKey: string) {
  const read = useLatest(rules.read);
  const onFailure = useLatest(rules.onFailure);
  const [data] = useState(() => createPrivateData({ ...rules, read, onFailure }));
  const isInView = useIsFocused();
  useEffect(() => (isInView ? data.open() : undefined), [isInView, data, reloadKey]);
  const state = useSyncExternalStore(data.subscribe, data.get);
  return { ...state, load: data.load };
}
