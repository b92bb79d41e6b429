/*
 * Makes up the map's geography as GeoJSON: woods, streets, a river, parks, roads and names for
 * each town, each feature tagged with the `kind` that the style filters by. Shapes are worked out
 * in kilometres around the middle of the town, and the pen from `penAt` turns them into degrees as
 * the last step. Nothing is random. The town's radius sets sizes and counts, and its place in
 * `TOWNS` sets the directions, the outlines and the river's name, so the same list draws the same
 * map, while reordering it changes how towns look.
 */
import { TOWNS, type Town } from '../directory';

/** What the map's style tells apart. */
export type Kind =
  'forest' | 'built' | 'park' | 'water' | 'street' | 'avenue' | 'highway' | 'town' | 'district';

/**
 * Kilometres from the middle of the town, except where `turned` takes a pair along and aside of a
 * course.
 */
type Place = [east: number, north: number];

const KM_IN_DEGREE = 111.2;
const STREET_GAP_KM = 0.2;
const TURN = 2 * Math.PI;
/**
 * About 137.5 degrees. Points set this far apart in turn spread evenly and do not line up in
 * spokes.
 */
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
  // GeoJSON wants longitude first. A degree of longitude shrinks with the cosine of the latitude:
  // at 60° one kilometre east is about 0.018 degrees, one north about 0.009. Rounding to five
  // places keeps about a metre.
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
      // A polygon's ring must end where it starts, so the first position is repeated here and
      // callers pass open rings.
      return feature(kind, 'Polygon', [[...ring, ring[0]]], name);
    },
    point: (kind: Kind, place: Place, name: string) => feature(kind, 'Point', position(place), name),
  };
}

/** Turned from a course's own axes, along it and aside of it, onto the map's. */
const turned = ([along, aside]: Place, direction: number): Place => {
  const [cos, sin] = polar(direction, 1);
  return [along * cos - aside * sin, along * sin + aside * cos];
};

/** A round area with an uneven edge. */
function blob([east, north]: Place, radiusKm: number, shape: number, unevenness = 1): Place[] {
  const steps = radiusKm > 4 ? 72 : 28;
  return range(steps).map((step) => {
    const angle = (step / steps) * TURN;
    // At most 0.15 either way, so the edge stays between 0.85 and 1.15 of the radius; an
    // unevenness of 0 gives a plain circle.
    const bulge = 0.1 * Math.sin(2 * angle + shape) + 0.05 * Math.sin(5 * angle + 2 * shape);
    const [x, y] = polar(angle, radiusKm * (1 + unevenness * bulge));
    return [east + x, north + y];
  });
}

/** Lines across the town in one direction, a little bent, each as long as the town is wide there. */
function streets(radiusKm: number, direction: number): Place[][] {
  // For 6.15 km this is 30, which makes 61 lines, from 6 km on one side of the middle to 6 km on
  // the other.
  const count = Math.floor(radiusKm / STREET_GAP_KM);
  return range(2 * count + 1).map((index) => {
    const aside = (index - count) * STREET_GAP_KM;
    // Half the chord of the circle at this distance; the floor of 0 keeps a rounding error from
    // giving the root of a negative number.
    const half = Math.sqrt(Math.max(0, radiusKm ** 2 - aside ** 2));
    const steps = Math.max(2, Math.ceil(half));
    return range(steps + 1).map((step) => {
      const along = -half + (2 * half * step) / steps;
      return turned([along, aside + 0.05 * Math.sin(along * 1.3 + direction)], direction);
    });
  });
}

/** Through the town and out on both sides, where it peters out. */
function river(townKm: number, widthKm: number, direction: number) {
  const halfKm = townKm + 5;
  const steps = 90;
  const course = range(steps + 1).map((step) => {
    const along = ((2 * step) / steps - 1) * halfKm;
    // Stays within 1.3 either way, so the course below keeps between 0.131 and 0.469 of `townKm`
    // to one side and misses the square in the middle.
    const bend = Math.sin(along / (0.35 * townKm + 0.5)) + 0.3 * Math.sin(along * 1.7);
    // The fifth power holds the width almost to the end: halfway out 97% is left, at the very end
    // nothing.
    const half = (widthKm / 2) * (1 - Math.abs(along / halfKm) ** 5);
    return { along, aside: townKm * (0.3 + 0.13 * bend), half };
  });
  const line = (side: number) =>
    course.map(({ along, aside, half }) => turned([along, aside + side * half], direction));
  // One bank runs forth and the other back, so that together they go round the water without
  // crossing.
  return { middle: line(0), banks: [...line(1), ...line(-1).reverse()] };
}

function drawTown(town: Town, index: number) {
  const pen = penAt(town);
  const isCity = town.radiusKm >= 5;
  const townKm = town.radiusKm * 1.15 + 0.4;
  const squareKm = isCity ? 0.16 : 0.08;
  const direction = 0.3 + index * 0.4;
  const water = river(townKm, isCity ? 0.25 : 0.08, direction + 0.5);

  const parkCount = isCity ? 150 : 9;
  const parks = range(parkCount).map((at) => {
    // The square root spreads the parks evenly over the area; a plain share would crowd them in
    // the middle.
    const middle = polar(at * GOLDEN_ANGLE + index, townKm * Math.sqrt((at + 0.7) / parkCount));
    const isLarge = at % 5 === 0;
    const name = isLarge ? PARKS[(at / 5) % PARKS.length] : undefined;
    return pen.area('park', blob(middle, isLarge ? 0.1 + 0.03 * townKm : 0.09, at), name);
  });

  const rings = [
    blob([0, 0], squareKm, index, 0),
    ...(isCity ? [0.3, 0.62, 0.95] : [0.65]).map((share) => blob([0, 0], townKm * share, index)),
  ];
  // `blob` leaves its ring open and `line` does not close it, hence the first place again at the
  // end.
  const avenues = rings.map((ring) => pen.line('avenue', [...ring, ...ring.slice(0, 1)]));
  const exits = isCity ? 8 : 4;
  const highways = range(exits).map((at) =>
    pen.line(
      'highway',
      range(30).map((step) => {
        // Grows from nothing over the first six steps, so each highway leaves the square at its
        // own even angle.
        const bend = 0.1 * Math.sin(step / 3 + at) * Math.min(1, step / 6);
        // Steps lengthen outwards: the last one, 29, lies about 59 km from the middle.
        return polar(direction + (at * TURN) / exits + bend, squareKm + 0.07 * step ** 2);
      }),
    ),
  );

  return [
    ...range(90).map((at) =>
      pen.area(
        'forest',
        blob(polar(at * GOLDEN_ANGLE, townKm + 1 + at * 0.6), 0.7 + (at % 5) * (0.4 + at / 150), at),
      ),
    ),
    pen.area('built', blob([0, 0], townKm, index)),
    ...streets(townKm, direction).map((line, at) => pen.line('street', line, `${at + 1}-я Линия`)),
    ...streets(townKm, direction + TURN / 4).map((line, at) =>
      pen.line('street', line, `${at + 1}-й проезд`),
    ),
    pen.area('park', blob([0, 0], squareKm, index, 0)),
    ...parks,
    pen.area('water', water.banks),
    pen.line('water', water.middle, `р. ${RIVERS[index % RIVERS.length]}`),
    ...avenues,
    ...highways,
    pen.point('town', [0, 0], town.name),
    ...DISTRICTS.slice(0, isCity ? undefined : 3).map((name, at) =>
      pen.point('district', polar(at * GOLDEN_ANGLE + 1, townKm * 0.55), name),
    ),
  ];
}

/** Invented streets, rivers and woods for every town of the directories. */
export const drawLandscape = () => ({ type: 'FeatureCollection', features: TOWNS.flatMap(drawTown) });
