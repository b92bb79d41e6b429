/*
 * Records the addresses to prefetch instead of loading them. With `fails` set, the call rejects
 * and records nothing.
 */
import { phonePart } from './memoryPhone';
import type { Pictures } from './pictures.types';

export const prefetched = phonePart('prefetched', () => ({ addresses: [] as string[], fails: false }));

export const pictures = {
  async prefetch(addresses: string[]) {
    if (prefetched.fails) throw new Error('The pictures could not be loaded');
    prefetched.addresses.push(...addresses);
    return true;
  },
} satisfies Pictures;
