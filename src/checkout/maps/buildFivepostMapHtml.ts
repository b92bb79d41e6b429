/*
 * Builds the page of the 5Post map from its own styles and script, and leaves the rest to
 * `buildMapPage`, whose shared script runs first and supplies `post`, `markerButton` and
 * `startMap`. The app calls `window.dorvakMap`; the page answers with messages that carry the
 * number of the last accepted `setPoints`, so the app can tell which points a tap was meant for.
 */
import { buildMapPage } from './buildMapPage';
import { mapResourceConfig } from './mapResourceConfig';

/**
 * `--foot` has to match the marker's `bottom` anchor: the shared style shrinks a pin towards it
 * from afar, to about 24 px of its 36, and the tip stays on the spot.
 */
const CSS = `
.pin { --foot: bottom; line-height: 0; }
.pin path { fill: #fff; stroke: #0b6b34; stroke-width: 1.5; }
.pin text { fill: #14251b; font: 800 17px system-ui, sans-serif; text-anchor: middle; }
.pin .arc { fill: none; stroke: #1fa650; stroke-width: 3; stroke-linecap: round; }
.pin[aria-pressed=true] svg { filter: drop-shadow(0 0 5px #0b6b34); }
.pin[aria-pressed=true] .drop { fill: #c9f2d6; stroke: #064d24; stroke-width: 3; }
`;

/**
 * Points sent before the map has loaded are only kept, and `onLoad` draws them. A wish to frame
 * them is kept too: `fit` true with number 1, then false with number 2, still frames the second
 * list. A number that is no integer from 1 up leaves everything as it was. `readPoints` looks at
 * the first 200 entries and keeps the first of equal ids; its range checks are negated
 * comparisons, so that NaN fails them as well.
 */
const SCRIPT = `
const PIN = '<svg width="36" height="46" viewBox="0 0 36 46" aria-hidden="true">' +
  '<path class="drop" d="M18 44.5C15 38 2 28 2 17.5a16 16 0 0 1 32 0C34 28 21 38 18 44.5Z"/>' +
  '<text x="18" y="20">5</text><path class="arc" d="M10.5 23.5Q18 30 25.5 23.5"/></svg>';

let generation = 0;
let points = [];
let owesFraming = false;

const tell = (message) => post({ generation, ...message });

function viewport() {
  const bounds = map.bounds();
  return {
    north: bounds.getNorth(),
    east: bounds.getEast(),
    south: bounds.getSouth(),
    west: bounds.getWest(),
  };
}

const map = startMap({
  report: (reason) => tell({ type: 'map_error', reason }),
  onLoad() {
    drawPoints();
    tell({ type: 'ready', viewport: viewport() });
  },
  onMemberMove: () => tell({ type: 'viewport', source: 'gesture', viewport: viewport() }),
  drawMarker({ id, title }) {
    const element = markerButton(title || 'ПВЗ 5Post', 'pin', PIN);
    element.addEventListener('click', () => {
      map.select(id);
      tell({ type: 'select', pickupPointId: id });
    });
    return { id, element, anchor: 'bottom' };
  },
});

const cut = (value, length) => String(value ?? '').trim().slice(0, length);

function readPoints(list) {
  const found = new Map();
  for (const item of (Array.isArray(list) ? list : []).slice(0, 200)) {
    if (!item) continue;
    const id = cut(item.pickup_point_id, 256);
    // An unknown position is null, which is no 0.
    const latitude = Number(item.lat ?? NaN);
    const longitude = Number(item.lng ?? NaN);
    if (!id || found.has(id) || !(Math.abs(latitude) <= 90) || !(Math.abs(longitude) <= 180)) continue;
    found.set(id, { id, title: cut(item.title, 160), latitude, longitude });
  }
  return [...found.values()];
}

function drawPoints() {
  if (!map.isLoaded()) return;
  const signature = ({ id, latitude, longitude }) =>
    [id, latitude.toFixed(6), longitude.toFixed(6)].join(':');
  map.draw(points, points.map(signature).join('|'));
  if (owesFraming) map.frame(points);
  owesFraming = false;
}

window.dorvakMap = {
  setPoints(list, fit, newGeneration) {
    const number = Number(newGeneration);
    if (!Number.isInteger(number) || number < 1) return;
    generation = number;
    points = readPoints(list);
    if (fit === true) owesFraming = true;
    drawPoints();
  },
  setSelected: (id) => map.select(cut(id, 256)),
};
`;

/** The page of the 5Post map. Takes the API's base address and fails for one that serves no maps. */
export const buildFivepostMapHtml = (apiBase: string): string =>
  buildMapPage({
    carrier: 'fivepost',
    label: 'Карта пунктов выдачи 5Post',
    config: {
      ...mapResourceConfig(apiBase),
      initialCenter: { latitude: 55.751244, longitude: 37.618423, zoom: 10 },
    },
    css: CSS,
    script: SCRIPT,
  });
