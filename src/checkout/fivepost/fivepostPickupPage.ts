import { isFigure, type JsonRecord, readRecords, readText, readWholeNumber } from '@/lib/read';

export type FivepostDirectoryPoint = ReturnType<typeof readPoint>;

export interface FivepostPickupPage {
  ok: true;
  items: FivepostDirectoryPoint[];
  offset: number;
  has_more: boolean;
  /** Nothing matched the question. The points of the city or of the area stand in for what was asked. */
  filter_zero_results: boolean;
  fallback_mode: string | null;
}

export const isFivepostPickupPage = ({ ok, items }: JsonRecord) => ok === true && Array.isArray(items);

export const readFivepostPickupPage = (page: JsonRecord): FivepostPickupPage => ({
  ok: true,
  items: readRecords(page.items)
    .map(readPoint)
    .filter((point) => point.pickup_point_id),
  offset: readWholeNumber(page.offset) ?? 0,
  has_more: page.has_more === true,
  filter_zero_results: page.filter_zero_results === true,
  fallback_mode: readText(page.fallback_mode) || null,
});

function readPoint(point: JsonRecord) {
  return {
    /** The directory's own. */
    pickup_point_id: readText(point.pickup_point_id),
    title: readText(point.title),
    city: readText(point.city),
    address_line: readText(point.address_line),
    /** How to find the point. */
    description: readText(point.description),
    /** "POSTAMAT", "ISSUE_POINT", "TOBACCO" or another. */
    provider_point_type: readText(point.provider_point_type),
    provider_point_id: readText(point.provider_point_id),
    /** By which the carrier's staff and the member know the point. */
    provider_point_code: readText(point.provider_point_code),
    lat: isFigure(point.lat) ? point.lat : null,
    lng: isFigure(point.lng) ? point.lng : null,
    carrier_code: readText(point.carrier_code),
    provider_code: readText(point.provider_code),
    external_id: readText(point.external_id),
    revision: readText(point.revision),
    status: readText(point.status),
    country: readText(point.country),
    region: readText(point.region),
  };
}
