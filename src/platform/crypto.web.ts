/*
 * Uses the browser's Web Crypto, which gives raw bytes.
 */
import type { Crypto } from './crypto.types';

export const crypto = {
  randomUuid: (): string => globalThis.crypto.randomUUID(),
  async sha256(text: string) {
    const digest = await globalThis.crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
    // Padding keeps two digits for each byte: 10 becomes "0a", not "a".
    return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('');
  },
} satisfies Crypto;
