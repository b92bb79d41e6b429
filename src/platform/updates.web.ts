/*
 * Reports no updates in a browser, and rejects a download.
 */
import type { Updates } from './updates.types';

export const updates = {
  isEnabled: async () => false,
  check: async () => false,
  download: () => Promise.reject(new Error('A browser has no over-the-air updates')),
} satisfies Updates;
