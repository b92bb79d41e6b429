/**
 * Texts that last until they are removed. Calls take effect in the order in which they were made. Any call may
 * fail; `isDiskFull` tells the one failure with a remedy.
 */
export interface KeyValueStore {
  get(key: string): Promise<string | null>;
  /** The values in the order of the keys. */
  getMany(keys: readonly string[]): Promise<(string | null)[]>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
  removeMany(keys: readonly string[]): Promise<void>;
  keys(): Promise<string[]>;
}
