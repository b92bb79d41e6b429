/** Secrets, readable only on this device while it is unlocked. Keys consist of letters, digits, ".", "-" and "_". */
export interface SecureStore {
  isAvailable(): Promise<boolean>;
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}
