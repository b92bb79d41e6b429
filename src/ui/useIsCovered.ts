import { useEffect, useId, useSyncExternalStore } from 'react';
import { createStore } from '@/lib/createStore';
import { useLatest } from './useLatest';

/** The overlays on the screen, the topmost last. */
const overlays = createStore<string[]>([]);

/** Whether another overlay has opened over this one. */
export function useIsCovered(present: boolean): boolean {
  const id = useId();
  useEffect(() => {
    if (!present) return;
    overlays.set([...overlays.get(), id]);
    return () => overlays.set(overlays.get().filter((other) => other !== id));
  }, [id, present]);
  return useSyncExternalStore(overlays.subscribe, () => overlays.get().slice(0, -1).includes(id));
}

/** Whether any overlay is open. */
export const useHasOverlay = () => useSyncExternalStore(overlays.subscribe, () => overlays.get().length > 0);

/** Runs at once, and again whenever another overlay has left this one alone. Leaving, it took the focus along. */
export function useWhenOnlyOverlay(task: () => void) {
  const shown = useSyncExternalStore(overlays.subscribe, overlays.get);
  const run = useLatest(task);
  useEffect(() => {
    if (shown.length <= 1) run();
  }, [shown, run]);
}
