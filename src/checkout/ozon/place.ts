export interface Place {
  latitude: number;
  longitude: number;
}

/** On the earth, that is. NaN is no place either. */
export const isPlace = ({ latitude, longitude }: Place) =>
  Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180;
