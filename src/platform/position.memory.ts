/*
 * Gives the permission and coordinates set in `whereabouts`, read anew at each call so that a test
 * can move the phone.
 */
import { phonePart } from './memoryPhone';
import type { Position } from './position.types';

export const whereabouts = phonePart('whereabouts', () => ({
  allowed: true,
  latitude: 55.7558,
  longitude: 37.6173,
}));

export const position = {
  requestPermission: async () => whereabouts.allowed,
  get: async () => ({ latitude: whereabouts.latitude, longitude: whereabouts.longitude }),
} satisfies Position;
