/*
 * Asks expo-location for permission and the position, loading it on first use. `get` doesn't ask
 * for permission itself, so `requestPermission` comes first.
 */
import type { Position } from './position.types';

const library = () => import('expo-location');

export const position = {
  requestPermission: async () => (await (await library()).requestForegroundPermissionsAsync()).granted,
  async get() {
    const { getCurrentPositionAsync, Accuracy } = await library();
    const { latitude, longitude } = (await getCurrentPositionAsync({ accuracy: Accuracy.Balanced })).coords;
    return { latitude, longitude };
  },
} satisfies Position;
