/*
 * Builds the MapLibre style that shows the invented landscape, with the landscape's data placed
 * inside it as the one source, `land`. Each layer picks its features by `kind`, and the helpers
 * below make the layers for areas, roads, houses and names. Layers are painted in the order
 * listed: parks and water cover the streets, while highways and avenues come after the water and
 * so cross it like bridges. Names come last, on top of everything.
 */
import { drawLandscape, type Kind } from './landscape';

/**
 * The geometry has to match as well, because one kind may have two: water is a polygon for its
 * surface and a line down its middle that only carries the name.
 */
const of = (kind: Kind, type: 'Polygon' | 'LineString') => [
  'all',
  ['==', ['get', 'kind'], kind],
  ['==', ['geometry-type'], type],
];
/** Grows with the zoom from `far` at 8 to `near` at 16. */
const growing = (far: number, near: number) => [
  'interpolate',
  ['exponential', 1.5],
  ['zoom'],
  8,
  far,
  16,
  near,
];

const fill = (kind: Kind, color: string) => ({
  ...{ id: kind, type: 'fill', source: 'land', filter: of(kind, 'Polygon') },
  paint: { 'fill-color': color },
});

/**
 * Two layers over the same lines: a wider one in the edge colour, then the road itself on top, so
 * that a rim shows on both sides. For highways the widths are 2 and 1.4 pixels at zoom 8, and 17
 * and 15 at zoom 16. The edge must stay first, or it would hide the road.
 */
function road(kind: Kind, colors: { fill: string; edge: string }, width: [number, number], minzoom = 0) {
  const common = { type: 'line', source: 'land', minzoom, filter: of(kind, 'LineString') };
  const layout = { 'line-cap': 'round', 'line-join': 'round' };
  const [far, near] = width;
  return [
    {
      ...{ ...common, id: `${kind}-edge`, layout },
      paint: { 'line-color': colors.edge, 'line-width': growing(far + 0.6, near + 2) },
    },
    { ...common, id: kind, layout, paint: { 'line-color': colors.fill, 'line-width': growing(far, near) } },
  ];
}

/** Houses on one side of each street. Their size in pixels doubles with every zoom, as the ground's does. */
const houses = (id: string, side: 1 | -1, dashes: number[]) => ({
  ...{ id, type: 'line', source: 'land', minzoom: 14, filter: of('street', 'LineString') },
  paint: {
    'line-color': '#ddd3c8',
    'line-dasharray': dashes,
    'line-width': ['interpolate', ['exponential', 2], ['zoom'], 14, 6, 19, 192],
    'line-offset': ['interpolate', ['exponential', 2], ['zoom'], 14, 12 * side, 19, 384 * side],
  },
});

function names(
  id: string,
  filter: unknown,
  look: { size: [number, number]; color: string },
  more: object = {},
) {
  // `more` may bring a `layout` of its own. The key written after it replaces that one, so its
  // entries are spread again inside; otherwise river and street names would lose their placement
  // along the line.
  return {
    ...{ id, type: 'symbol', source: 'land', filter },
    ...more,
    layout: {
      'text-field': ['get', 'name'],
      'text-size': growing(...look.size),
      'text-max-width': 8,
      ...('layout' in more ? (more.layout as object) : {}),
    },
    paint: { 'text-color': look.color, 'text-halo-color': '#ffffff', 'text-halo-width': 1.5 },
  };
}

/** A style with its map inside: it asks for no tiles, fonts or pictures, and so works offline. */
export const drawMapStyle = () => ({
  version: 8,
  name: 'Тестовая карта',
  sources: { land: { type: 'geojson', attribution: 'Тестовая карта', maxzoom: 15, data: drawLandscape() } },
  layers: [
    { id: 'ground', type: 'background', paint: { 'background-color': '#f8f4f0' } },
    fill('forest', '#dfe9cf'),
    fill('built', '#efe9e2'),
    houses('houses-left', -1, [2.2, 0.8, 1.2, 1]),
    houses('houses-right', 1, [1.4, 0.7, 2.8, 1.2]),
    ...road('street', { fill: '#ffffff', edge: '#ddd5cb' }, [0.4, 9], 12),
    fill('park', '#cfe3b8'),
    fill('water', '#a8cdea'),
    ...road('highway', { fill: '#ffdf94', edge: '#d8b05a' }, [1.4, 15]),
    ...road('avenue', { fill: '#fff3c4', edge: '#dcc98f' }, [1, 13]),
    names(
      'river-names',
      of('water', 'LineString'),
      { size: [10, 14], color: '#3f7fae' },
      {
        minzoom: 11,
        layout: { 'symbol-placement': 'line', 'symbol-spacing': 400 },
      },
    ),
    names(
      'street-names',
      of('street', 'LineString'),
      { size: [9, 12], color: '#7d746a' },
      {
        minzoom: 14,
        layout: { 'symbol-placement': 'line', 'symbol-spacing': 350 },
      },
    ),
    names('park-names', of('park', 'Polygon'), { size: [10, 13], color: '#4c7a2e' }, { minzoom: 13 }),
    names(
      'district-names',
      ['==', ['get', 'kind'], 'district'],
      { size: [10, 16], color: '#6f665c' },
      {
        minzoom: 10,
      },
    ),
    names('town-names', ['==', ['get', 'kind'], 'town'], { size: [13, 22], color: '#2b2723' }),
  ],
});
