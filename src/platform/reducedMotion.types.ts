/** The member's wish for less motion, in the form that `useSyncExternalStore` takes. */
export interface ReducedMotion {
  get(): boolean;
  subscribe(listener: () => void): () => void;
}
