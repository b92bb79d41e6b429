import { useEffect, useSyncExternalStore } from 'react';
import { appState } from '@/platform/appState';
import { useLatest } from '@/ui/useLatest';
import { useOnFocus } from '@/ui/useOnFocus';
import type { BundleState, LegalBundle } from './createLegalBundle';

/** Loads the documents while they are needed; after a failure also when the connection or the member is back. */
export function useLegalBundle({ get, subscribe, load }: LegalBundle, isNeeded = true): BundleState {
  const tryAgain = useLatest(() => void (isNeeded && get().kind === 'failed' && load()));
  useOnFocus(tryAgain);
  useEffect(() => {
    if (isNeeded) void load();
    return appState.onConnectionBack(tryAgain);
  }, [load, isNeeded, tryAgain]);
  return useSyncExternalStore(subscribe, get);
}
