import { isFigure, isRecord, readList, readRecord, readText } from '@/lib/read';
import { isPlace, type Place } from './place';

/** As the public directory names it. A text that it leaves out is empty, a figure is null. */
export type OzonPickupPoint = NonNullable<ReturnType<typeof readPoint>>;

const figure = (value: unknown) => (isFigure(value) ? value : null);

function readPoint(value: unknown) {
  const point = readRecord(value);
  const map_point_id = typeof point.map_point_id === 'string' ? point.map_point_id.trim() : '';
  if (!map_point_id) return null;
  return {
    map_point_id,
    name: readText(point.name),
    address: readText(point.address),
    city: readText(point.city),
    region: readText(point.region),
    description: readText(point.description),
    delivery_type_name: readText(point.delivery_type_name),
    directory_revision: readText(point.directory_revision),
    lat: figure(point.lat),
    lng: figure(point.lng),
    distance_km: figure(point.distance_km),
  };
}

/** Null for a list with a single bad point: who would know what else is wrong with it? */
export function readOzonPickupPoints(answer: unknown): OzonPickupPoint[] | null {
  if (!isRecord(answer) || answer.ok !== true || !Array.isArray(answer.items)) return null;
  const points = readList(answer.items).map(readPoint);
  return points.every((point) => point !== null) ? points : null;
}

/** No place on the earth where the directory leaves it out. */
export const placeOf = ({ lat, lng }: OzonPickupPoint): Place => ({
  latitude: lat ?? NaN,
  longitude: lng ?? NaN,
});

/** The middle of the box round them; null if none has a place on the map. */
export function regionFromPickupPoints(points: readonly OzonPickupPoint[]): Place | null {
  const places = points.map(placeOf).filter(isPlace);
  const middle = (degrees: number[]) => (Math.min(...degrees) + Math.max(...degrees)) / 2;
  if (places.length === 0) return null;
  return {
    latitude: middle(places.map(({ latitude }) => latitude)),
    longitude: middle(places.map(({ longitude }) => longitude)),
  };
}
