/*
 * Picks the loaded parcels that fit the group, period and search text, and sorts them by date. It
 * builds a new array and is given the time, so it reads no clock and leaves the caller's list as
 * it was.
 */
import { DAY_MS } from '@/lib/clock';
import { searchText } from '@/lib/searchText';
import type { ShipmentRecord } from './shipment';
import { getShipmentStatusGroup, type ShipmentStatusGroup } from './shipmentStatus';

export interface ShipmentFilters {
  status: 'all' | ShipmentStatusGroup;
  period: 'all' | '30d' | '90d';
  order: 'newest' | 'oldest';
  search: string;
}

const PERIOD_DAYS = { all: Infinity, '30d': 30, '90d': 90 };

/** 0 for a parcel without a date that can be read. */
const getItemDateMs = ({ delivered_at, dispatched_at, created_at }: ShipmentRecord) =>
  Date.parse(delivered_at || dispatched_at || created_at) || 0;

export function visibleShipments(
  shipments: readonly ShipmentRecord[],
  { status, period, order, search }: ShipmentFilters,
  nowMs: number,
): ShipmentRecord[] {
  const wanted = searchText(search);
  // Under 'all' an undated parcel passes; in a limited period its 0 shuts it out. A parcel exactly
  // 30 days old is still within '30d'.
  const isInPeriod = (dateMs: number) =>
    period === 'all' || (dateMs !== 0 && nowMs - dateMs <= PERIOD_DAYS[period] * DAY_MS);
  const textOf = ({ program_title, item_title, carrier, tracking_number, comment }: ShipmentRecord) =>
    searchText([program_title, item_title, carrier, tracking_number, comment].filter(Boolean).join(' '));

  // The date is worked out once per parcel, before the sort compares it repeatedly. Undated
  // parcels count as 0, so they come last under 'newest' and first under 'oldest'.
  return shipments
    .map((shipment) => ({ shipment, dateMs: getItemDateMs(shipment) }))
    .filter(
      ({ shipment, dateMs }) =>
        (status === 'all' || getShipmentStatusGroup(shipment) === status) &&
        isInPeriod(dateMs) &&
        textOf(shipment).includes(wanted),
    )
    .sort((a, b) => (order === 'newest' ? b.dateMs - a.dateMs : a.dateMs - b.dateMs))
    .map(({ shipment }) => shipment);
}
