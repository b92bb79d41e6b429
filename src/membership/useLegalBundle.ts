import { useEffect, useSyncExternalStore } from 'react';
import { appState } from '@/platform/appState';
import type { BundleState, LegalBundle } from './createLegalBundle';

/** Loads the documents while they are needed; after a failure also as soon as the connection is back. */
export function useLegalBundle({ get, subscribe, load }: LegalBundle, isNeeded = true): BundleState {
  useEffect(() => {
    if (!isNeeded) return;
    void load();
    return appState.onConnectionBack(() => void (get().kind === 'failed' && load()));
  }, [get, load, isNeeded]);
  return useSyncExternalStore(subscribe, get);
}
