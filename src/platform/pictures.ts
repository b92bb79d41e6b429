/*
 * Loads expo-image when pictures are first prefetched, not at start-up.
 */
import type { Pictures } from './pictures.types';

export const pictures = {
  async prefetch(addresses: string[]) {
    const { Image } = await import('expo-image');
    return Image.prefetch(addresses, 'memory-disk');
  },
} satisfies Pictures;
