import { useEffect, useId, useSyncExternalStore } from 'react';
import { createStore } from '@/lib/createStore';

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
