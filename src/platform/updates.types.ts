/** Over-the-air updates. A downloaded one takes effect at the next start; the running app is never reloaded. */
export interface Updates {
  isEnabled(): Promise<boolean>;
  /** Whether an update is waiting on the server. */
  check(): Promise<boolean>;
  /** Gives the id of the update's manifest, which may be empty. */
  download(): Promise<string>;
}
