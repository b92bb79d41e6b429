/*
 * Wraps expo-updates, loaded on first use. A download without a manifest id gives an empty string.
 */
import type { Updates } from './updates.types';

const library = () => import('expo-updates');

export const updates = {
  isEnabled: async () => (await library()).isEnabled,
  check: async () => (await (await library()).checkForUpdateAsync()).isAvailable,
  download: async () => (await (await library()).fetchUpdateAsync()).manifest?.id ?? '',
} satisfies Updates;
