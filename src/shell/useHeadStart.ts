import { useLayoutEffect } from 'react';
import { holdStartUpWork } from '@/lib/firstDrawing';

/** Keeps the app's other start-up work waiting until the frame that ends the waiting has been drawn. */
export function useHeadStart(waiting: boolean) {
  // Before the effects with which that work begins.
  useLayoutEffect(() => {
    if (!waiting) return;
    const release = holdStartUpWork();
    return () => void requestAnimationFrame(() => setTimeout(release));
  }, [waiting]);
}
