export interface Pictures {
  /** Loads them into memory and onto the disk, where the picture on the screen finds them. False when one is missing. */
  prefetch(addresses: string[]): Promise<boolean>;
}
