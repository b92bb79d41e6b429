import { z } from 'zod';
import { readText } from '@/lib/read';
import { refusal } from '../../frame/answer';
import { text, wholeText } from '../../frame/fields';
import { openRoute, type Area } from '../../frame/route';
import {
  asAsked,
  DIRECTORY,
  distanceKm,
  matching,
  pointsOfTown,
  TOWNS,
  townsNamed,
  type DirectoryPoint,
  type Town,
} from '../../world/supply/directory';

const REVISION = 'dir-1';

const OZON_POINTS = DIRECTORY.filter(({ carrier_code }) => carrier_code === 'ozon');
const FIVEPOST_POINTS = DIRECTORY.filter(({ carrier_code }) => carrier_code === 'fivepost');

const paging = { limit: wholeText(1, 100), offset: wholeText(0, 100_000).default(0) };

function pageOf(points: DirectoryPoint[], { limit, offset }: { limit: number; offset: number }) {
  return { items: points.slice(offset, offset + limit), has_more: points.length > offset + limit };
}

const isNamesake = (town: Town) => TOWNS.some((each) => each !== town && each.name === town.name);

/** What the 5Post filter takes for a town; namesakes bear their region. The bare name means all of them. */
const filterNameOf = (town: Town) => (isNamesake(town) ? `${town.name}, ${town.region}` : town.name);

const townsOfFilter = (city: string) =>
  TOWNS.filter((town) => [town.name, filterNameOf(town)].some((name) => asAsked(name) === asAsked(city)));

const edge = z
  .string()
  .regex(/^-?\d+(\.\d+)?$/)
  .transform(Number)
  .optional();

const fivepostRecord = (point: DirectoryPoint) => ({
  pickup_point_id: point.provider_point_id,
  title: point.title,
  city: point.city,
  address_line: point.address_line,
  ...{ lat: point.lat, lng: point.lng },
  provider_point_id: point.provider_point_id,
  provider_point_code: point.provider_point_code,
  provider_point_type: point.provider_point_type,
  description: readText(point.description) || undefined,
  ...{ carrier_code: 'fivepost', provider_code: 'fivepost' },
  external_id: point.provider_point_id,
  revision: REVISION,
  ...{ status: 'active', country: 'RU' },
  region: point.region,
});

const fivepostPoints = openRoute(
  'GET /supply/delivery/fivepost/pickup-points',
  {
    query: {
      ...paging,
      ...{ city: text.optional(), query: text.optional() },
      ...{ north: edge, east: edge, south: edge, west: edge },
    },
  },
  ({ query: { city, query, north = NaN, east = NaN, south = NaN, west = NaN, ...page } }) => {
    if (!city && !(north - south <= 20 && east - west <= 40)) throw refusal(422, 'pickup_area_required');
    const inPlace = city
      ? townsOfFilter(city).flatMap((town) => pointsOfTown('fivepost', town))
      : FIVEPOST_POINTS.filter(({ lat, lng }) => lat >= south && lat <= north && lng >= west && lng <= east);
    const found = query ? matching(inPlace, query) : inPlace;
    const isFallback = Boolean(query) && found.length === 0;
    const { items, has_more } = pageOf(isFallback ? inPlace : found, page);
    return {
      ok: true,
      items: items.map(fivepostRecord),
      has_more,
      offset: page.offset,
      filter_zero_results: isFallback,
      fallback_mode: isFallback ? (city ? 'city' : 'viewport') : null,
    };
  },
);

const cityQuestion = { query: { query: text, limit: wholeText(1, 100).default(20) } };

const fivepostCities = openRoute(
  'GET /supply/delivery/fivepost/cities',
  cityQuestion,
  ({ query: { query, limit } }) => ({
    ok: true,
    items: townsNamed(query)
      .slice(0, limit)
      .map((town) => ({
        city: filterNameOf(town),
        title: filterNameOf(town),
        count: pointsOfTown('fivepost', town).length,
      })),
  }),
);

const ozonRecord = (point: DirectoryPoint) => ({
  map_point_id: point.provider_point_id,
  name: point.title,
  address: point.address_line,
  city: point.city,
  region: point.region ?? undefined,
  ...{ lat: point.lat, lng: point.lng },
  description: readText(point.description) || undefined,
  delivery_type_name: point.provider_point_type ?? undefined,
  directory_revision: REVISION,
});

const ozonPoints = openRoute(
  'GET /supply/delivery/ozon/pickup-points',
  { query: { ...paging, city: text, query: z.string().default('') } },
  ({ query: { city, query, ...page } }) => {
    const inTown = OZON_POINTS.filter((point) => asAsked(point.city) === asAsked(city));
    const { items, has_more } = pageOf(query ? matching(inTown, query) : inTown, page);
    return { ok: true, items: items.map(ozonRecord), has_more };
  },
);

const ozonNearby = openRoute(
  'POST /supply/delivery/ozon/nearby-points',
  {
    body: z.strictObject({
      lat: z.number().min(-90).max(90),
      lng: z.number().min(-180).max(180),
      radius_km: z.number().min(5).max(100),
      limit: z.int().min(1).max(100),
    }),
  },
  ({ body: { radius_km, limit, ...centre } }) => {
    const near = OZON_POINTS.map((point) => ({ point, km: distanceKm(centre, point) }))
      .filter(({ km }) => km <= radius_km)
      .sort((a, b) => a.km - b.km);
    return {
      ok: true,
      items: near
        .slice(0, limit)
        .map(({ point, km }) => ({ ...ozonRecord(point), distance_km: Math.round(km * 100) / 100 })),
      has_more: near.length > limit,
    };
  },
);

const ozonCities = openRoute(
  'GET /supply/delivery/ozon/pickup-cities',
  cityQuestion,
  ({ query: { query, limit } }) => ({
    ok: true,
    ...{ provider_code: 'ozon', source: 'postgres_cache' },
    query,
    directory_revision: REVISION,
    items: townsNamed(query)
      .slice(0, limit)
      .map((town) => ({
        city: town.name,
        region: town.region,
        ...{ latitude: town.lat, longitude: town.lng },
        pickup_points_count: pointsOfTown('ozon', town).length,
        provider_code: 'ozon',
      })),
  }),
);

export const supplyDirectoriesArea: Area = {
  routes: [fivepostPoints, fivepostCities, ozonPoints, ozonNearby, ozonCities],
};
