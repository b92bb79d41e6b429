/*
 * Gives the reduced-motion setting and redraws the component when it changes.
 */
import { useSyncExternalStore } from 'react';
import { reducedMotion } from '@/platform/reducedMotion';

export function useReducedMotion(): boolean {
  return useSyncExternalStore(reducedMotion.subscribe, reducedMotion.get);
}
