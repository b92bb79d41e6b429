/** What the app and the Ozon map's page tell each other. The page is not trusted: whatever it says is checked. */
import { isRecord, parseJson, readList } from '@/lib/read';
import { isLocalMapTestUrl, mapResourceConfig } from './mapResourceConfig';

interface Coordinate {
  lat: number;
  long: number;
}

/** Corners may coincide. A box across the 180th meridian doesn't exist. */
export interface OzonMapViewport {
  left_bottom: Coordinate;
  right_top: Coordinate;
}

/** One marker. */
export interface OzonMapCluster {
  cluster_id: string;
  latitude: number;
  longitude: number;
  map_point_ids: string[];
  points_count: number;
  is_same_building: boolean;
  /** What to show when the marker is tapped. */
  viewport: OzonMapViewport | null;
}

interface OzonMapCenter {
  latitude: number;
  longitude: number;
  zoom: number;
}

export interface OzonMapWidgetConfig {
  maplibreScriptUrl: string;
  maplibreCssUrl: string;
  mapStyleUrl: string;
  officialLogoUrl: string;
  /** The page loads from nowhere else. */
  trustedResourceOrigins: string[];
  initialCenter: OzonMapCenter;
  resourceProxyUrl?: string;
}

export type OzonMapWidgetMessage =
  | { type: 'ready' }
  | { type: 'viewport_changed'; viewport: OzonMapViewport; zoom: number }
  | { type: 'point_requested'; map_point_id: string }
  | { type: 'cluster_selected'; map_point_ids: string[] }
  | { type: 'error'; code: string };

/** The middle of Moscow. */
export const OZON_MAPLIBRE_PROTOTYPE_CONFIG = {
  initialCenter: { latitude: 55.754, longitude: 37.62, zoom: 10 },
} satisfies Partial<OzonMapWidgetConfig>;

export const OZON_INITIAL_PICKUP_RADIUS_KM = 25;

export const MAX_ZOOM = 19;
const MAX_MESSAGE_CHARS = 32_768;
const MAX_CLUSTERS = 2000;
const MAX_POINTS_IN_CLUSTER = 100;
const MAX_POINTS_COUNT = 10_000;
const MAX_TRUSTED_ORIGINS = 12;
const MAX_ID_CHARS = 256;
const KM_PER_DEGREE = 111.32;

const cleanText = (value: unknown, limit = 512): string =>
  typeof value === 'string' ? value.replace(/\s+/g, ' ').trim().slice(0, limit) : '';

function cleanNumber(value: unknown, min = -Infinity, max = Infinity): number | null {
  const number = Number(value);
  return Number.isFinite(number) && number >= min && number <= max ? number : null;
}

function normalizeCoordinate(value: unknown): Coordinate | null {
  if (!isRecord(value)) return null;
  const lat = cleanNumber(value.lat ?? value.latitude, -90, 90);
  const long = cleanNumber(value.long ?? value.lng ?? value.longitude, -180, 180);
  return lat === null || long === null ? null : { lat, long };
}

function normalizePointIds(value: unknown): string[] {
  const ids = readList(value).map((id) => cleanText(id, MAX_ID_CHARS));
  return [...new Set(ids.filter(Boolean))].slice(0, MAX_POINTS_IN_CLUSTER);
}

export function normalizeOzonMapViewport(value: unknown): OzonMapViewport | null {
  if (!isRecord(value)) return null;
  const left_bottom = normalizeCoordinate(value.left_bottom);
  const right_top = normalizeCoordinate(value.right_top);
  if (!left_bottom || !right_top) return null;
  const isUpright = left_bottom.lat <= right_top.lat && left_bottom.long <= right_top.long;
  return isUpright ? { left_bottom, right_top } : null;
}

export function normalizeOzonMapCluster(value: unknown): OzonMapCluster | null {
  if (!isRecord(value)) return null;
  const { latitude, longitude } = value;
  const position = normalizeCoordinate(value.coordinate ?? { latitude, longitude });
  const ids = normalizePointIds(value.map_point_ids);
  if (!position || ids.length === 0) return null;
  const count = Math.trunc(cleanNumber(value.points_count) ?? 0);
  return {
    cluster_id: [position.lat.toFixed(6), position.long.toFixed(6), ids.join('|')].join(':'),
    latitude: position.lat,
    longitude: position.long,
    map_point_ids: ids,
    points_count: Math.max(ids.length, Math.min(count, MAX_POINTS_COUNT)),
    is_same_building: value.is_same_building === true,
    viewport: normalizeOzonMapViewport(value.viewport),
  };
}

export function normalizeOzonMapClusters(value: unknown): OzonMapCluster[] {
  const clusters = new Map<string, OzonMapCluster>();
  for (const each of readList(value)) {
    const cluster = normalizeOzonMapCluster(each);
    if (cluster && !clusters.has(cluster.cluster_id)) clusters.set(cluster.cluster_id, cluster);
    if (clusters.size === MAX_CLUSTERS) break;
  }
  return [...clusters.values()];
}

export function ozonMapViewportAround(
  { latitude, longitude }: Pick<OzonMapCenter, 'latitude' | 'longitude'>,
  radiusKm: number,
): OzonMapViewport {
  const radius = Math.min(100, Math.max(1, Number(radiusKm) || 1));
  const high = radius / KM_PER_DEGREE;
  // Meridians meet at the poles, where the box would otherwise grow without bound.
  const wide = high / Math.max(0.2, Math.cos((latitude * Math.PI) / 180));
  return {
    left_bottom: { lat: Math.max(-90, latitude - high), long: Math.max(-180, longitude - wide) },
    right_top: { lat: Math.min(90, latitude + high), long: Math.min(180, longitude + wide) },
  };
}

function parseUrl(text: string, code: string): URL {
  try {
    return new URL(text);
  } catch {
    throw new Error(code);
  }
}

/** The parsed address; fails with `code` unless it is a plain https one. A query is allowed. */
export function parseHttpsUrl(text: string, code: string): URL {
  const url = parseUrl(text, code);
  const isPlain = !url.username && !url.password && !url.hash;
  const isSecure = url.protocol === 'https:' && !url.port;
  if (!isPlain || !(isSecure || isLocalMapTestUrl(url))) throw new Error(code);
  return url;
}

/** Fails with the code of the first fault. */
export function validateOzonMapWidgetConfig(config: OzonMapWidgetConfig) {
  const { resourceProxyUrl, trustedResourceOrigins, initialCenter } = config;
  if (resourceProxyUrl) {
    const { origin } = parseUrl(resourceProxyUrl, 'ozon_map_proxy_invalid');
    const isOurs = mapResourceConfig(origin).resourceProxyUrl === resourceProxyUrl;
    if (!isOurs || trustedResourceOrigins.length !== 1 || trustedResourceOrigins[0] !== origin) {
      throw new Error('ozon_map_proxy_invalid');
    }
  }

  const trusted = new Set(
    trustedResourceOrigins.map((each) => parseHttpsUrl(each, 'ozon_map_resource_origin_invalid').origin),
  );
  if (trusted.size < 1 || trusted.size > MAX_TRUSTED_ORIGINS) {
    throw new Error('ozon_map_resource_origins_invalid');
  }
  for (const [address, code] of [
    [config.maplibreScriptUrl, 'ozon_map_script_url_invalid'],
    [config.maplibreCssUrl, 'ozon_map_css_url_invalid'],
    [config.mapStyleUrl, 'ozon_map_style_url_invalid'],
    [config.officialLogoUrl, 'ozon_map_logo_url_invalid'],
  ] as const) {
    if (!trusted.has(parseHttpsUrl(address, code).origin)) {
      throw new Error('ozon_map_resource_origin_not_allowed');
    }
  }

  const { latitude, longitude, zoom } = initialCenter;
  const isOnMap = normalizeCoordinate({ latitude, longitude }) !== null;
  if (!isOnMap || typeof zoom !== 'number' || cleanNumber(zoom, 0, MAX_ZOOM) === null) {
    throw new Error('ozon_map_initial_center_invalid');
  }
}

/** Where the page may go, besides the address under which it is shown. */
export const isAllowedOzonMapTopLevelUrl = (url: string): boolean =>
  url === 'about:blank' || url.startsWith('data:text/html');

export function parseOzonMapWidgetMessage(text: unknown): OzonMapWidgetMessage | null {
  if (typeof text !== 'string' || text.length > MAX_MESSAGE_CHARS) return null;
  const message = parseJson(text);
  if (!isRecord(message)) return null;
  switch (message.type) {
    case 'ready':
      return { type: 'ready' };
    case 'viewport_changed': {
      const viewport = normalizeOzonMapViewport(message.viewport);
      const zoom = cleanNumber(message.zoom, 0, MAX_ZOOM);
      return viewport && zoom !== null ? { type: 'viewport_changed', viewport, zoom } : null;
    }
    case 'point_requested': {
      const map_point_id = cleanText(message.map_point_id, MAX_ID_CHARS);
      return map_point_id ? { type: 'point_requested', map_point_id } : null;
    }
    case 'cluster_selected': {
      const map_point_ids = normalizePointIds(message.map_point_ids);
      return map_point_ids.length > 0 ? { type: 'cluster_selected', map_point_ids } : null;
    }
    case 'error': {
      const code = cleanText(message.code, 128);
      return code ? { type: 'error', code } : null;
    }
    default:
      return null;
  }
}
