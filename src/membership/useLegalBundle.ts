/*
 * Ties a component to the legal bundle's store and starts a load when isNeeded is or becomes true.
 */
import { useEffect, useSyncExternalStore } from 'react';
import type { BundleState, LegalBundle } from './createLegalBundle';

/** Loads the documents once they are needed. */
export function useLegalBundle({ get, subscribe, load }: LegalBundle, isNeeded = true): BundleState {
  // void drops the promise, since an effect may return only a cleanup.
  useEffect(() => void (isNeeded && load()), [load, isNeeded]);
  return useSyncExternalStore(subscribe, get);
}
