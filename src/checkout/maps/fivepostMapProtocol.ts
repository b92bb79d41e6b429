/** What the app and the 5Post map's page tell each other. The page is not trusted: whatever it says is checked. */
import { isRecord, parseJson, type JsonRecord } from '@/lib/read';

/** A box in degrees. One across the 180th meridian doesn't exist. */
export interface FivepostMapViewport {
  north: number;
  east: number;
  south: number;
  west: number;
}

/** `generation` is that of the points that the page had drawn when it spoke. */
export type FivepostMapMessage = { generation: number } & (
  | { type: 'ready'; viewport: FivepostMapViewport }
  | { type: 'select'; pickupPointId: string }
  | { type: 'viewport'; source: 'gesture'; viewport: FivepostMapViewport }
  | { type: 'map_error'; reason: string }
);

export const FIVEPOST_MAP_DOCUMENT_ORIGIN = 'https://fivepost-map.invalid';
export const FIVEPOST_MAP_DOCUMENT_URL = `${FIVEPOST_MAP_DOCUMENT_ORIGIN}/`;

const MAX_MESSAGE_CHARS = 32_768;
const MAX_GENERATION = 1_000_000_000;
const MAX_ID_CHARS = 256;
const MAX_REASON_CHARS = 160;
const MAX_HEIGHT_DEGREES = 20;
const MAX_WIDTH_DEGREES = 40;
const MATERIAL_DEGREES = 0.0015;
const EDGES = ['north', 'east', 'south', 'west'] as const;

export function normalizeViewport(value: unknown): FivepostMapViewport | null {
  if (!isRecord(value)) return null;
  const [north, east, south, west] = EDGES.map((edge) => Number(value[edge])) as [
    number,
    number,
    number,
    number,
  ];
  const isOnEarth = south >= -90 && north <= 90 && west >= -180 && east <= 180;
  const isBox = south < north && west < east;
  const isSmall = north - south <= MAX_HEIGHT_DEGREES && east - west <= MAX_WIDTH_DEGREES;
  return isOnEarth && isBox && isSmall ? { north, east, south, west } : null;
}

export const viewportIdentity = (viewport?: FivepostMapViewport | null): string =>
  viewport ? EDGES.map((edge) => viewport[edge].toFixed(4)).join(':') : '';

export const materiallyDifferentViewport = (
  previous: FivepostMapViewport | null | undefined,
  next: FivepostMapViewport,
): boolean => !previous || EDGES.some((edge) => Math.abs(previous[edge] - next[edge]) > MATERIAL_DEGREES);

function readByType(message: JsonRecord, generation: number): FivepostMapMessage | null {
  const viewport = normalizeViewport(message.viewport);
  switch (message.type) {
    case 'ready':
      return viewport && { type: 'ready', generation, viewport };
    case 'viewport':
      if (generation === 0 || message.source !== 'gesture') return null;
      return viewport && { type: 'viewport', generation, source: 'gesture', viewport };
    case 'select': {
      const id = typeof message.pickupPointId === 'string' ? message.pickupPointId.trim() : '';
      if (generation === 0 || !id || id.length > MAX_ID_CHARS) return null;
      return { type: 'select', generation, pickupPointId: id };
    }
    case 'map_error': {
      const reason = typeof message.reason === 'string' ? message.reason.trim() : 'map_error';
      return reason.length > MAX_REASON_CHARS ? null : { type: 'map_error', generation, reason };
    }
    default:
      return null;
  }
}

export function parseFivepostMapMessage(text: unknown): FivepostMapMessage | null {
  if (typeof text !== 'string' || text.length > MAX_MESSAGE_CHARS) return null;
  const message = parseJson(text);
  if (!isRecord(message)) return null;
  const generation = Number(message.generation);
  const isGeneration = Number.isInteger(generation) && generation >= 0 && generation <= MAX_GENERATION;
  return isGeneration ? readByType(message, generation) : null;
}

/** Taps and moves on points that have been replaced meanwhile don't count. */
export const isCurrentFivepostMapMessage = (message: FivepostMapMessage, latest: number): boolean =>
  message.type === 'ready' || message.generation === latest;

/** Where the page may go, besides the address under which it is shown. */
export const isAllowedFivepostMapDocumentUrl = (url: unknown): boolean =>
  typeof url === 'string' &&
  ([FIVEPOST_MAP_DOCUMENT_ORIGIN, FIVEPOST_MAP_DOCUMENT_URL, 'about:blank'].includes(url) ||
    url.startsWith('data:text/html'));
