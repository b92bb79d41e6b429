/** A storage key that ends in its owner or scope, encoded so that no id can pass for another key. */
export function storageKey(prefix: string, part: string): string {
  return prefix + encodeURIComponent(part);
}
