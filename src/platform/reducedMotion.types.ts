/** The member's wish for less motion, in the form that `useSyncExternalStore` takes. */
export interface ReducedMotion {
  get(): boolean;
  /** False until the system has answered; `get` reads as off meanwhile. */
  isKnown(): boolean;
  subscribe(listener: () => void): () => void;
}
