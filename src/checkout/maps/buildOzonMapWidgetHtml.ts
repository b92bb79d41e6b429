/*
 * Builds the page of the Ozon map from a checked config and a list of clusters. In the page a
 * cluster of several points becomes a button with their count, and a single point becomes a sign
 * with the logo. The app changes them through `window.__VELMO_OZON_MAP__`, and taps and the
 * member's own moves are posted back. A tap on a group zooms to its area, or posts its ids if it
 * has no area or is one building.
 */
import { buildMapPage, escapeHtml } from './buildMapPage';
import {
  normalizeOzonMapClusters,
  type OzonMapWidgetConfig,
  validateOzonMapWidgetConfig,
} from './ozonMapProtocol';
import { serializeForInjection } from './serializeForInjection';

/**
 * The empty `::before` widens the tap area by 9 px above and below and 6 px at the sides, so a
 * sign of 40 by 22 px takes taps on about 52 by 40.
 */
const CSS = `
.badge, .point span, .group { background: #005bff; }
.badge {
  position: absolute; top: 12px; left: 12px; padding: 8px 11px; border-radius: 9px;
  pointer-events: none;
}
.badge img { width: 52px; }
/* The name stands in for a picture that doesn't come. */
img { display: block; color: #fff; font: 700 10px system-ui, sans-serif; }
.point { --foot: bottom left; }
.point span {
  display: grid; place-items: center; box-sizing: border-box; width: 40px; height: 22px;
  border: 1px solid #fff; border-radius: 11px 11px 11px 0;
}
.point span::before { content: ''; position: absolute; inset: -9px -6px; }
.point img { width: 28px; }
.point[aria-pressed=true] span {
  transform: scale(1.5); border-width: 2px; box-shadow: 0 0 0 3px rgba(0, 91, 255, 0.35);
}
.group {
  pointer-events: auto; cursor: pointer;
  min-width: 44px; height: 44px; padding: 0 8px; border: 2px solid #fff; border-radius: 22px;
  color: #fff; font: 700 14px system-ui, sans-serif;
}
`;

/**
 * Needs `logo` and `startingClusters` declared ahead of it. Before the map has loaded,
 * `setClusters` only keeps the list: `onLoad` draws it but doesn't frame it. Afterwards it frames
 * unless `fit` is exactly false. `restoreCamera` aims at the middle of the area, so latitudes 55.6
 * and 55.8 give 55.7; a missing corner gives NaN and the map stays put.
 */
const SCRIPT = `
let clusters = startingClusters;

const corner = (latitude, longitude) => ({ lat: latitude, long: longitude });

function drawPoint({ map_point_ids: [id] }) {
  const element = markerButton('Выбрать ПВЗ Ozon', 'point', '<span>' + logo + '</span>');
  element.addEventListener('click', () => {
    map.select(id);
    post({ type: 'point_requested', map_point_id: id });
  });
  return { id, element, anchor: 'bottom-left' };
}

function drawGroup({ map_point_ids, points_count, is_same_building, viewport }) {
  const count = Math.min(Number(points_count) || map_point_ids.length, 9999);
  const element = markerButton('Показать группу ПВЗ Ozon', 'group', String(count));
  element.addEventListener('click', () => {
    if (!viewport || is_same_building) return post({ type: 'cluster_selected', map_point_ids });
    const { left_bottom, right_top } = viewport;
    const box = [[left_bottom.long, left_bottom.lat], [right_top.long, right_top.lat]];
    map.fit(box, { padding: 56, maxZoom: 18, duration: 260 });
  });
  return { element, anchor: 'center' };
}

const map = startMap({
  report: (code) => post({ type: 'error', code }),
  onLoad() {
    drawClusters();
    post({ type: 'ready' });
  },
  onMemberMove() {
    const bounds = map.bounds();
    const viewport = {
      left_bottom: corner(bounds.getSouth(), bounds.getWest()),
      right_top: corner(bounds.getNorth(), bounds.getEast()),
    };
    post({ type: 'viewport_changed', viewport, zoom: map.zoom() });
  },
  drawMarker: (cluster) => (cluster.points_count > 1 ? drawGroup(cluster) : drawPoint(cluster)),
});

function drawClusters() {
  const signature = ({ cluster_id, latitude, longitude, map_point_ids }) =>
    [cluster_id, latitude, longitude, ...map_point_ids].join(':');
  map.draw(clusters, clusters.map(signature).join('|'));
}

window.__VELMO_OZON_MAP__ = {
  setClusters(list, options) {
    clusters = Array.isArray(list) ? list : [];
    if (!map.isLoaded()) return;
    drawClusters();
    if (!options || options.fit !== false) map.frame(clusters);
  },
  setSelectedMapPointId: (id) => map.select(String(id ?? '')),
  restoreCamera(viewport, zoom) {
    if (!map.isLoaded() || !viewport) return;
    const { left_bottom, right_top } = viewport;
    const middle = (edge) => (Number(left_bottom?.[edge]) + Number(right_top?.[edge])) / 2;
    const camera = [middle('lat'), middle('long'), Number(zoom)];
    if (camera.every(Number.isFinite)) map.jumpTo(...camera);
  },
};
`;

/** The page of the Ozon map. Fails with a code for a configuration that it must not be built from. */
export function buildOzonMapWidgetHtml(config: OzonMapWidgetConfig, clusters: unknown): string {
  // Comes first, so that nothing from a refused config gets into markup. The widget catches the
  // error and reports its message as the fault.
  validateOzonMapWidgetConfig(config);
  // Used twice: as markup in the badge, and as a string in the script, where it is encoded once
  // more for that place.
  const logo = `<img src="${escapeHtml(config.officialLogoUrl)}" alt="Ozon">`;
  return buildMapPage({
    carrier: 'ozon',
    label: 'Карта пунктов выдачи Ozon',
    config,
    css: CSS,
    overlay: `<div class="badge" aria-hidden="true">${logo}</div>`,
    script: `
const logo = ${serializeForInjection(logo)};
const startingClusters = ${serializeForInjection(normalizeOzonMapClusters(clusters))};
${SCRIPT}`,
  });
}
