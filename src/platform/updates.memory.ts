/*
 * Plays the update server: an update is on offer while `offered` holds an id, and downloading
 * gives that id without clearing it.
 */
import { phonePart } from './memoryPhone';
import type { Updates } from './updates.types';

export const updateServer = phonePart('updateServer', () => ({
  enabled: true,
  /** The manifest id of the update on offer. */
  offered: null as string | null,
}));

export const updates = {
  isEnabled: async () => updateServer.enabled,
  check: async () => updateServer.offered !== null,
  download: async () => updateServer.offered ?? '',
} satisfies Updates;
