import { useDeferredValue } from 'react';
import { isStartUpHeld } from '@/lib/firstDrawing';

/**
 * False in the app's very first frame of content, and at no other time. Icons, rails and dials leave their boxes
 * empty then: they are much to draw, and the member has come for the words and figures.
 */
export function usePastFirstFrame(): boolean {
  return useDeferredValue(true, !isStartUpHeld());
}
