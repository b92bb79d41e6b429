import { clamp } from '@/lib/numbers';
import type { OzonMapViewport } from '../maps/ozonMapProtocol';
import { distanceKm, type Place } from './place';

export interface AreaSearch extends Place {
  radiusKm: number;
}

/** The circle round what the map shows, and a little more. */
export function ozonViewportSearch({ left_bottom, right_top }: OzonMapViewport): AreaSearch {
  const latitude = (left_bottom.lat + right_top.lat) / 2;
  const longitude = (left_bottom.long + right_top.long) / 2;
  const corner = { latitude: right_top.lat, longitude: right_top.long };
  const radiusKm = clamp(distanceKm({ latitude, longitude }, corner) * 1.2, 5, 100);
  return { latitude, longitude, radiusKm };
}

/** The same for areas that nobody could tell apart. */
export const areaKeyOf = ({ latitude, longitude, radiusKm }: AreaSearch) =>
  [latitude.toFixed(4), longitude.toFixed(4), radiusKm.toFixed(1)].join('|');
