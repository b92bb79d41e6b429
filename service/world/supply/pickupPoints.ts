import { z } from 'zod';
import { memberPart, type Member } from '../member';
import { DIRECTORY, HOME_POINTS } from './directory';

const text = z.string().min(1);
const amount = z.number().nullable();

export const pickupPointSchema = z.strictObject({
  /** May be empty: the point belongs to whoever sends it. */
  user_id: z.string(),
  carrier_code: z.enum(['fivepost', 'ozon']),
  title: z.string(),
  country: text,
  region: z.string().nullable(),
  city: z.string(),
  address_line: z.string(),
  provider_point_id: text,
  provider_point_code: z.string(),
  provider_point_type: z.string().nullable(),
  fee_rub: amount.default(null),
  eta_min_days: amount.default(null),
  eta_max_days: amount.default(null),
  lat: amount.default(null),
  lng: amount.default(null),
  is_default: z.boolean(),
  provider_code: z.string().optional(),
  external_id: z.string().optional(),
  revision: z.string().nullish(),
  status: z.literal('active').optional(),
  description: z.string().nullish(),
  human_label: z.string().nullish(),
});

type SentPoint = z.output<typeof pickupPointSchema>;

interface SavedPoint extends SentPoint {
  pickup_point_id: string;
}

export type CarrierPoint = Omit<SentPoint, 'user_id' | 'is_default'>;

/** Whoever had joined before the world began has collected a parcel from each carrier. */
export const savedPointsOf = memberPart('pickupPoints', ({ role, userId }): SavedPoint[] =>
  role === 'guest' || role === 'newcomer'
    ? []
    : HOME_POINTS.map((place) => ({
        ...place,
        pickup_point_id: `pup_${role}_${place.carrier_code}`,
        user_id: userId,
        is_default: true,
      })),
);

/** The two ids that tell a place, whoever saved it. */
type PlaceIds = Pick<CarrierPoint, 'carrier_code' | 'provider_point_id'>;

const isPlace = (sought: PlaceIds) => (point: PlaceIds) =>
  point.carrier_code === sought.carrier_code && point.provider_point_id === sought.provider_point_id;

/** A place saved again keeps its id. */
export function savePoint(member: Member, sent: SentPoint): SavedPoint {
  const points = savedPointsOf(member);
  const known = points.find(isPlace(sent));
  const listed = DIRECTORY.find(isPlace(sent));
  const saved: SavedPoint = {
    ...sent,
    lat: sent.lat ?? listed?.lat ?? null,
    lng: sent.lng ?? listed?.lng ?? null,
    pickup_point_id: known?.pickup_point_id ?? member.world.newId('pup_'),
    user_id: member.userId,
  };
  for (const point of points) {
    if (saved.is_default && point.carrier_code === saved.carrier_code) point.is_default = false;
  }
  if (known) return Object.assign(known, saved);
  points.push(saved);
  return saved;
}

/** Also one that is not saved: the member may have chosen it before signing in. */
export const findPlace = (member: Member, place: PlaceIds): CarrierPoint | undefined =>
  savedPointsOf(member).find(isPlace(place)) ?? DIRECTORY.find(isPlace(place));
