export interface Place {
  latitude: number;
  longitude: number;
}

/** On the earth, that is. NaN is no place either. */
export const isPlace = ({ latitude, longitude }: Place) =>
  Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180;

const EARTH_DIAMETER_KM = 12_742;

const radians = (degrees: number) => (degrees * Math.PI) / 180;
const squaredHalfSine = (degrees: number) => Math.sin(radians(degrees) / 2) ** 2;

export function distanceKm(from: Place, to: Place): number {
  const chord =
    squaredHalfSine(to.latitude - from.latitude) +
    Math.cos(radians(from.latitude)) *
      Math.cos(radians(to.latitude)) *
      squaredHalfSine(to.longitude - from.longitude);
  return EARTH_DIAMETER_KM * Math.asin(Math.min(1, Math.sqrt(chord)));
}
