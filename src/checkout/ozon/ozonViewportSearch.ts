import { clamp } from '@/lib/numbers';
import type { OzonMapViewport } from '../maps/ozonMapProtocol';
import type { Place } from './place';

export interface AreaSearch extends Place {
  radiusKm: number;
}

const EARTH_DIAMETER_KM = 12_742;

const radians = (degrees: number) => (degrees * Math.PI) / 180;
const squaredHalfSine = (degrees: number) => Math.sin(radians(degrees) / 2) ** 2;

/** The circle round what the map shows, and a little more. */
export function ozonViewportSearch({ left_bottom, right_top }: OzonMapViewport): AreaSearch {
  const latitude = (left_bottom.lat + right_top.lat) / 2;
  const longitude = (left_bottom.long + right_top.long) / 2;
  const chord =
    squaredHalfSine(right_top.lat - latitude) +
    Math.cos(radians(latitude)) *
      Math.cos(radians(right_top.lat)) *
      squaredHalfSine(right_top.long - longitude);
  const toCornerKm = EARTH_DIAMETER_KM * Math.asin(Math.min(1, Math.sqrt(chord)));
  return { latitude, longitude, radiusKm: clamp(toCornerKm * 1.2, 5, 100) };
}

/** The same for areas that nobody could tell apart. */
export const areaKeyOf = ({ latitude, longitude, radiusKm }: AreaSearch) =>
  [latitude.toFixed(4), longitude.toFixed(4), radiusKm.toFixed(1)].join('|');
