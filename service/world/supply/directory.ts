/*
 * Builds a made-up directory of pickup points for two carriers and answers searches by text, town
 * and distance. DIRECTORY is put together once, when the module loads, from TOWNS and the tables
 * of streets, kinds and hints. No chance is involved: a point's code, address and position follow
 * from its town and index alone. Text searches bring both the question and the stored names into
 * one spelling before comparing them.
 */
import type { CarrierPoint } from './pickupPoints';
import type { CarrierCode } from './tiers';

export interface Town {
  name: string;
  region: string;
  lat: number;
  lng: number;
  /** How many points each carrier has there. */
  points: Record<CarrierCode, number>;
  /** How far from the centre they lie, in kilometres. */
  radiusKm: number;
}

/** Two of one name, one whose name begins another's, and one that no carrier serves. */
export const TOWNS: Town[] = [
  {
    ...{ name: 'Москва', region: 'Москва', lat: 55.7512, lng: 37.6184 },
    ...{ points: { ozon: 130, fivepost: 130 }, radiusKm: 12 },
  },
  {
    ...{ name: 'Примерск', region: 'Московская область', lat: 55.91, lng: 37.818 },
    ...{ points: { ozon: 6, fivepost: 6 }, radiusKm: 1.5 },
  },
  {
    ...{ name: 'Пушкино', region: 'Московская область', lat: 56.0104, lng: 37.8471 },
    ...{ points: { ozon: 14, fivepost: 10 }, radiusKm: 3 },
  },
  {
    ...{ name: 'Пушкино', region: 'Саратовская область', lat: 51.2376, lng: 46.9611 },
    ...{ points: { ozon: 3, fivepost: 2 }, radiusKm: 1 },
  },
  {
    ...{ name: 'Ростов', region: 'Ярославская область', lat: 57.1914, lng: 39.4139 },
    ...{ points: { ozon: 8, fivepost: 5 }, radiusKm: 2 },
  },
  {
    ...{ name: 'Ростов-на-Дону', region: 'Ростовская область', lat: 47.2225, lng: 39.7187 },
    ...{ points: { ozon: 60, fivepost: 40 }, radiusKm: 7 },
  },
  {
    ...{ name: 'Суздаль', region: 'Владимирская область', lat: 56.4191, lng: 40.4489 },
    ...{ points: { ozon: 0, fivepost: 0 }, radiusKm: 1 },
  },
];

/**
 * Each name must end in "ая", because pointsIn turns that ending into "ой" for the title.
 */
const STREETS = [
  ...['Садовая', 'Лесная', 'Школьная', 'Советская', 'Речная', 'Набережная', 'Парковая', 'Заводская'],
  ...['Вокзальная', 'Почтовая', 'Полевая', 'Северная', 'Южная', 'Солнечная', 'Кленовая', 'Берёзовая'],
  ...['Рябиновая', 'Центральная', 'Молодёжная', 'Спортивная', 'Первомайская', 'Октябрьская', 'Луговая'],
];

/**
 * Taken in turn by index, so the doubled Ozon entry makes two of three points staffed ones and the
 * third a parcel locker.
 */
const KINDS = {
  ozon: [
    { type: 'PICKUP_POINT', title: 'Пункт Ozon' },
    { type: 'PICKUP_POINT', title: 'Пункт Ozon' },
    { type: 'POSTAMAT', title: 'Постамат Ozon' },
  ],
  fivepost: [
    { type: 'ISSUE_POINT', title: 'Магазин' },
    { type: 'POSTAMAT', title: 'Постамат' },
    { type: 'TOBACCO', title: 'Касса магазина' },
  ],
};

const HINTS = [
  null,
  'Вход со двора.',
  'Первый этаж, рядом с аптекой.',
  null,
  'У главного входа в торговый центр.',
];

/**
 * Kilometres in one degree of latitude; longitude needs the correction made in positionIn.
 */
const KM_IN_DEGREE = 111.2;
/**
 * About 137.5 degrees. Turning by this angle from point to point keeps them from lining up in
 * spokes.
 */
const GOLDEN_ANGLE = Math.PI * (3 - Math.sqrt(5));

/** Spread evenly over the town, like the seeds of a sunflower. */
function positionIn({ lat, lng, radiusKm }: Town, index: number, count: number) {
  // The square root gives equal areas equal numbers of points; without it they would crowd at the
  // centre. The half keeps the first off the exact centre and the last inside the radius: of 130
  // points within 12 km, the first lies about 0.74 km out and the last about 11.98 km.
  const degrees = (radiusKm * Math.sqrt((index + 0.5) / count)) / KM_IN_DEGREE;
  const angle = index * GOLDEN_ANGLE;
  // Degrees of longitude get shorter away from the equator. At Moscow's latitude the cosine is
  // about 0.56, so the same distance takes about 1.8 times as many degrees.
  const eastward = (degrees * Math.sin(angle)) / Math.cos((lat * Math.PI) / 180);
  return { lat: round(lat + degrees * Math.cos(angle)), lng: round(lng + eastward) };
}

/**
 * Five decimals, which is about a metre.
 */
const round = (degrees: number) => Math.round(degrees * 1e5) / 1e5;

function pointsIn(town: Town, townIndex: number, carrier: CarrierCode): DirectoryPoint[] {
  // A count of zero gives an empty list, as for Суздаль.
  const count = town.points[carrier];
  return Array.from({ length: count }, (_, index) => {
    const street = STREETS[index % STREETS.length] ?? '';
    // Index 25 falls on the third street, Школьная, with house 1 + 2 × 1 + 4 × 12 = 51. With 23
    // streets, no address repeats within a town and carrier up to 138 points; beyond that the two
    // terms can add up to the same number.
    const house = 1 + 2 * Math.floor(index / STREETS.length) + (index % 7) * 12;
    const kind = KINDS[carrier][index % KINDS[carrier].length] ?? KINDS[carrier][0]!;
    // Each town has a block of 500 codes per carrier, so a town needs to stay within 500 points to
    // keep codes unique. The first 5Post point of the third town is 2000 + 2 × 500 + 0 = 3000.
    const code = String((carrier === 'ozon' ? 80_000 : 2000) + townIndex * 500 + index);
    const place = `${kind.title} на ${street.replace(/ая$/, 'ой')}`;
    const description = HINTS[index % HINTS.length];
    return {
      carrier_code: carrier,
      title: carrier === 'ozon' ? place : `5Post • ${code} – ${place}`,
      country: 'RU',
      region: town.region,
      city: town.name,
      address_line: `ул. ${street}, д. ${house}`,
      provider_point_id: carrier === 'ozon' ? code : `fp-${code}`,
      provider_point_code: code,
      provider_point_type: kind.type,
      ...{ fee_rub: null, eta_min_days: null, eta_max_days: null },
      ...positionIn(town, index, count),
      description,
    };
  });
}

export interface DirectoryPoint extends CarrierPoint {
  lat: number;
  lng: number;
}

/**
 * Region and city must equal those of the entry in TOWNS, or pointsOfTown would not find the home
 * points.
 */
const PRIMERSK = { country: 'RU', region: 'Московская область', city: 'Примерск' };
const UNKNOWN = { fee_rub: null, eta_min_days: null, eta_max_days: null };

/** Where the seeded members collect their parcels. */
export const HOME_POINTS: DirectoryPoint[] = [
  {
    ...PRIMERSK,
    ...UNKNOWN,
    carrier_code: 'fivepost',
    title: '5Post • 1207 – Магазин на Садовой',
    address_line: 'ул. Садовая, д. 12',
    provider_point_id: 'fp-1207',
    provider_point_code: '1207',
    provider_point_type: 'ISSUE_POINT',
    lat: 55.912,
    lng: 37.815,
  },
  {
    ...PRIMERSK,
    ...UNKNOWN,
    carrier_code: 'ozon',
    title: 'Пункт Ozon на Речной',
    address_line: 'ул. Речная, д. 3',
    provider_point_id: '77001',
    provider_point_code: '77001',
    provider_point_type: 'PICKUP_POINT',
    lat: 55.908,
    lng: 37.821,
  },
];

/** Both carriers' directories, in a stable order. */
export const DIRECTORY: DirectoryPoint[] = [
  ...HOME_POINTS,
  ...TOWNS.flatMap((town, at) => [...pointsIn(town, at, 'ozon'), ...pointsIn(town, at, 'fivepost')]),
];

/** As the question arrives and as names are compared: in lower case, with single blanks. */
export const asAsked = (text: string) => text.normalize('NFKC').trim().replace(/\s+/g, ' ').toLowerCase();

/**
 * Used on both sides of a comparison, so "Улица Берёзовая" finds "ул. Березовая" and the reverse.
 * Only a leading "улица" is shortened.
 */
const asWritten = (text: string) =>
  asAsked(text)
    .replace(/^улица /, 'ул. ')
    .replaceAll('ё', 'е');

/** Any stretch of a point's street, code or title. */
export function matching(points: DirectoryPoint[], query: string): DirectoryPoint[] {
  // A blank question becomes an empty string, which every text contains, so all the points are
  // returned.
  const sought = asWritten(query);
  return points.filter(({ address_line, provider_point_code, title }) =>
    [address_line, provider_point_code, title].some((part) => asWritten(part).includes(sought)),
  );
}

/** Names that begin with the question come first, then those with a later word that does. */
export function townsNamed(query: string): Town[] {
  const sought = asWritten(query);
  // "ростов" gives both Ростов and Ростов-на-Дону rank 0, while "дону" reaches only the second, at
  // rank 1. Rank 2 is left out of the result.
  const rank = ({ name }: Town) => {
    const written = asWritten(name);
    if (written.startsWith(sought)) return 0;
    return written.split(/[ -]/).some((word) => word.startsWith(sought)) ? 1 : 2;
  };
  // One pass per rank keeps the order of TOWNS among equals.
  return [0, 1].flatMap((wanted) => TOWNS.filter((town) => rank(town) === wanted));
}

/**
 * The region is compared too, because two towns are called Пушкино. Home points are included, so
 * Примерск has seven per carrier, not six.
 */
export const pointsOfTown = (carrier: CarrierCode, town: Town) =>
  DIRECTORY.filter(
    ({ carrier_code, city, region }) =>
      carrier_code === carrier && city === town.name && region === town.region,
  );

const EARTH_RADIUS_KM = 6371;

/**
 * The haversine formula: the great-circle distance on a round Earth, with coordinates in degrees.
 */
export function distanceKm(from: { lat: number; lng: number }, to: { lat: number; lng: number }): number {
  const radians = (degrees: number) => (degrees * Math.PI) / 180;
  const half = (angle: number) => Math.sin(radians(angle) / 2) ** 2;
  const chord =
    half(to.lat - from.lat) +
    Math.cos(radians(from.lat)) * Math.cos(radians(to.lat)) * half(to.lng - from.lng);
  // Rounding can lift the root slightly above 1, where the arcsine would be NaN.
  return 2 * EARTH_RADIUS_KM * Math.asin(Math.min(1, Math.sqrt(chord)));
}
