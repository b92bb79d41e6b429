/*
 * Ties one cart checkout to the life of a React panel: the effect opens and closes it, focus
 * enters and leaves it, and its store drives the rendering and the steps.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useOnFocus } from '@/ui/useOnFocus';
import { cartSteps } from './cartSteps';
import { createCartCheckout } from './createCartCheckout';
import type { NativeCartContext } from './nativeCartRecords';

/** For as long as the panel is there. */
export function useNativeCartCheckout(enrollmentId: string, userId: string, context: NativeCartContext) {
  // Created on the first render only. Later values of the arguments don't reach it, so another
  // enrollment needs a new mount.
  const [checkout] = useState(() => createCartCheckout({ enrollmentId, userId, context }));
  const state = useSyncExternalStore(checkout.subscribe, checkout.get);

  useEffect(() => {
    checkout.open();
    return checkout.close;
  }, [checkout]);
  useOnFocus(checkout.enter, checkout.leave);
  return { checkout, state, steps: cartSteps(state) };
}
