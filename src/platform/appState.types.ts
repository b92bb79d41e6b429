export interface AppState {
  /** Whether the app is in the foreground. */
  isActive(): boolean;
  /** Told of every move to the foreground (true) and out of it (false). */
  subscribe(listener: (active: boolean) => void): () => void;
  /** A hint that the device has a network again; whether the service can be reached is another matter. */
  onConnectionBack(listener: () => void): () => void;
}
