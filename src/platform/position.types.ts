interface Coordinates {
  latitude: number;
  longitude: number;
}

export interface Position {
  /** Asks for the right to know the position while the app is in use. */
  requestPermission(): Promise<boolean>;
  /** One fix of balanced accuracy. */
  get(): Promise<Coordinates>;
}
