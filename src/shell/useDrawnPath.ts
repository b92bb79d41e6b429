import { usePathname } from 'expo-router';
import { useDeferredValue } from 'react';

/** The open screen's path, a frame late: what is read or sent on a change of screen must not hold up its drawing. */
export function useDrawnPath(): string {
  return useDeferredValue(usePathname());
}
