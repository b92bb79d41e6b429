/** A storage key that ends in its owner or scope, encoded so that no id can pass for another key. */
export function storageKey(prefix: string, part: string): string {
  return prefix + encodeURIComponent(part);
}

/** The same for the secure store, which takes few characters in a key: the owner is written in hexadecimal. */
export function secureKey(prefix: string, owner: string): string {
  return prefix + Array.from(owner, (letter) => letter.charCodeAt(0).toString(16).padStart(4, '0')).join('');
}
