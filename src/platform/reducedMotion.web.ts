/*
 * Reads the wish from a media query, created on first use and then shared.
 */
import type { ReducedMotion } from './reducedMotion.types';

let query: MediaQueryList | undefined;
const setting = () => (query ??= matchMedia('(prefers-reduced-motion: reduce)'));

export const reducedMotion = {
  get: () => setting().matches,
  isKnown: () => true,
  subscribe(listener: () => void) {
    // A new function for each subscription: the browser ignores a listener added twice, so
    // removing one would silence both.
    const notify = () => listener();
    setting().addEventListener('change', notify);
    return () => setting().removeEventListener('change', notify);
  },
} satisfies ReducedMotion;
