import { TOWNS, type Town } from '../directory';

/** What the map's style tells apart. */
export type Kind =
  'forest' | 'built' | 'park' | 'water' | 'street' | 'avenue' | 'highway' | 'town' | 'district';

type Place = [east: number, north: number];

const KM_IN_DEGREE = 111.2;
const TURN = 2 * Math.PI;
const GOLDEN_ANGLE = Math.PI * (3 - Math.sqrt(5));

const DISTRICTS = ['Заречье', 'Старый город', 'Северный', 'Слобода', 'Восточный', 'Сосновый Бор', 'Луговое'];
const PARKS = ['Берёзовая роща', 'Городской сад', 'Парк Победы', 'Липовая аллея', 'Дубрава', 'Сад у реки'];
const RIVERS = ['Светлая', 'Каменка', 'Серебрянка', 'Быстрая', 'Тихая', 'Ясная', 'Ольховка'];

const range = (count: number) => Array.from({ length: count }, (_, index) => index);
const polar = (angle: number, distance: number): Place => [
  distance * Math.cos(angle),
  distance * Math.sin(angle),
];

/** Draws in kilometres from the middle of a town. */
function penAt({ lat, lng }: Town) {
  const round = (degrees: number) => Math.round(degrees * 1e5) / 1e5;
  const position = ([east, north]: Place) => [
    round(lng + east / KM_IN_DEGREE / Math.cos((lat * Math.PI) / 180)),
    round(lat + north / KM_IN_DEGREE),
  ];
  const feature = (kind: Kind, type: string, coordinates: unknown, name?: string) => ({
    type: 'Feature',
    properties: { kind, name },
    geometry: { type, coordinates },
  });
  return {
    line: (kind: Kind, places: Place[], name?: string) =>
      feature(kind, 'LineString', places.map(position), name),
    area(kind: Kind, places: Place[], name?: string) {
      const ring = places.map(position);
      return feature(kind, 'Polygon', [[...ring, ring[0]]], name);
    },
    point: (kind: Kind, place: Place, name: string) => feature(kind, 'Point', position(place), name),
  };
}

/** A round area with an uneven edge. */
function blob([east, north]: Place, radiusKm: number, shape: number): Place[] {
  return range(28).map((step) => {
    const angle = (step / 28) * TURN;
    const bulge = 1 + 0.13 * Math.sin(2 * angle + shape) + 0.08 * Math.sin(5 * angle + 2 * shape);
    const [x, y] = polar(angle, radiusKm * bulge);
    return [east + x, north + y];
  });
}

/** Lines across the town in one direction, a little bent, each as long as the town is wide there. */
function streets(radiusKm: number, direction: number, gapKm: number): Place[][] {
  const count = Math.floor(radiusKm / gapKm);
  return range(2 * count + 1).map((index) => {
    const aside = (index - count) * gapKm;
    const half = Math.sqrt(Math.max(0, radiusKm ** 2 - aside ** 2));
    const steps = Math.max(2, Math.ceil(half / 0.7));
    return range(steps + 1).map((step): Place => {
      const along = -half + (2 * half * step) / steps;
      const bent = aside + 0.06 * Math.sin(along * 1.3 + direction);
      const [cos, sin] = polar(direction, 1);
      return [along * cos - bent * sin, along * sin + bent * cos];
    });
  });
}

function drawTown(town: Town, index: number) {
  const pen = penAt(town);
  const townKm = town.radiusKm * 1.15 + 0.4;
  const isCity = town.radiusKm >= 5;
  const direction = 0.3 + index * 0.4;

  // The river runs through the town and far out on both sides.
  const riverKm = isCity ? 0.16 : 0.045;
  const river = range(81).map((step): Place => {
    const along = (step - 40) * 0.8;
    const aside =
      townKm * 0.22 + townKm * 0.2 * Math.sin(along / (0.5 * townKm + 0.6)) + 0.3 * Math.sin(along);
    const [cos, sin] = polar(direction + 0.5, 1);
    return [along * cos - aside * sin, along * sin + aside * cos];
  });
  const banks = [
    ...river.map(([east, north]): Place => [east, north + riverKm]),
    ...river.map(([east, north]): Place => [east, north - riverKm]).reverse(),
  ];

  const parkCount = isCity ? 60 : 7;
  const parks = range(parkCount).map((at) => {
    const middle = polar(at * GOLDEN_ANGLE + index, townKm * Math.sqrt((at + 0.7) / parkCount));
    const radiusKm = at % 4 === 0 ? 0.09 * townKm ** 0.7 + 0.08 : 0.1;
    return pen.area(
      'park',
      blob(middle, radiusKm, at),
      at % 4 === 0 ? PARKS[(at / 4) % PARKS.length] : undefined,
    );
  });

  const rings = isCity ? [0.25, 0.55, 0.9] : [0.6];
  const avenues = rings.map((share) => {
    const ring = blob([0, 0], townKm * share, index);
    return pen.line('avenue', [...ring, ring[0] as Place]);
  });
  const highways = range(isCity ? 9 : 4).map((at) => {
    const angle = direction + (at * TURN) / (isCity ? 9 : 4);
    return pen.line(
      'highway',
      range(24).map((step) => polar(angle + 0.12 * Math.sin(step / 3 + at), step * (townKm / 8 + 0.9))),
    );
  });

  return [
    ...range(36).map((at) =>
      pen.area('forest', blob(polar(at * GOLDEN_ANGLE, townKm + 1 + at * 0.8), 0.7 + (at % 5) * 0.5, at)),
    ),
    pen.area('built', blob([0, 0], townKm, index)),
    ...[direction, direction + TURN / 4].flatMap((each) =>
      streets(townKm, each, 0.22).map((line) => pen.line('street', line)),
    ),
    ...parks,
    pen.area('water', banks),
    pen.line('water', river, `р. ${RIVERS[index % RIVERS.length]}`),
    ...avenues,
    ...highways,
    pen.point('town', [0, 0], town.name),
    ...(isCity ? DISTRICTS : DISTRICTS.slice(0, 3)).map((name, at) =>
      pen.point('district', polar(at * GOLDEN_ANGLE + 1, townKm * (isCity ? 0.62 : 0.5)), name),
    ),
  ];
}

/** Invented streets, rivers and woods for every town of the directories. */
export const drawLandscape = () => ({ type: 'FeatureCollection', features: TOWNS.flatMap(drawTown) });
