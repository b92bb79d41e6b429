import { useLayoutEffect } from 'react';
import { holdStartUpWork } from '@/lib/firstDrawing';

/** Keeps the app's other start-up work waiting until the frame that ends the spinner has been drawn. */
export function useHeadStart(spinning: boolean) {
  // Before the effects with which that work begins.
  useLayoutEffect(() => {
    if (!spinning) return;
    const release = holdStartUpWork();
    return () => void requestAnimationFrame(() => setTimeout(release));
  }, [spinning]);
}
