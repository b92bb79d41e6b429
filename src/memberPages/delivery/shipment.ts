/*
 * Turns a raw record into a parcel and answers questions about its carrier, number and tracking
 * page. One thing may come under several names, so readShipment keeps them side by side and
 * firstOf settles which one counts when it is asked. getTrackingUrl brings these answers together.
 */
import { type JsonRecord, firstText, readLenientNumber, readTextFields } from '@/lib/read';

/** A parcel as the service reports it. A text that it left out is empty. */
export type ShipmentRecord = ReturnType<typeof readShipment>;

const DATES = ['created_at', 'paid_at', 'dispatched_at', 'delivered_at'] as const;
/**
 * In the lists passed to firstOf the order is the precedence: tracking_number wins over track_no
 * when both are filled.
 */
const TRACKING_NUMBERS = ['tracking_number', 'tracking_no', 'track_number', 'track_no'] as const;
const TRACKING_LINKS = ['tracking_url', 'track_url', 'tracking_link', 'carrier_tracking_url'] as const;
const CARRIER_LOGOS = [
  'carrier_logo_url',
  'delivery_provider_logo_url',
  'logistics_company_logo_url',
] as const;
const CARRIER_NAMES = [
  'carrier_name',
  'delivery_provider_name',
  'logistics_company_name',
  'company_name',
  'carrier',
  'provider',
] as const;
const PICKUP = ['pickup_title', 'pickup_point_type', 'pickup_address'] as const;
const CHOICE = [
  'item_title',
  'program_title',
  'tier_title',
  'flavor_title',
  'participation_volume_text',
] as const;

/**
 * The record's shipment_id becomes id, replacing an id that the record may carry.
 */
export const readShipment = (record: JsonRecord) => ({
  ...readTextFields(
    { ...record, id: record.shipment_id },
    ...(['id', 'status', 'comment', 'preview_image', 'payment_title', 'delivery_eta_text'] as const),
    ...(['carrier_code', 'carrier_title', 'recipient_full_name', 'recipient_phone'] as const),
    ...[...DATES, ...TRACKING_NUMBERS, ...TRACKING_LINKS, ...CARRIER_LOGOS, ...CARRIER_NAMES],
    ...[...PICKUP, ...CHOICE],
  ),
  target_contribution_rub: readLenientNumber(record.target_contribution_rub),
});

const firstOf = (shipment: ShipmentRecord, names: readonly (keyof ShipmentRecord)[]) =>
  firstText(...names.map((name) => shipment[name]));

export const getTrackingNumber = (shipment: ShipmentRecord) => firstOf(shipment, TRACKING_NUMBERS);
export const getCarrierLogoUrl = (shipment: ShipmentRecord) => firstOf(shipment, CARRIER_LOGOS);

/**
 * One mention in either script and any letter case is enough, so the provider 'Озон' decides even
 * beside the carrier_code 'cdek'.
 */
export const isOzonCarrier = (shipment: ShipmentRecord) =>
  [
    ...[shipment.carrier_code, shipment.carrier, shipment.carrier_title],
    ...[shipment.carrier_name, shipment.delivery_provider_name, shipment.provider],
  ].some((name) => /ozon|озон/i.test(name));

export const getCarrierName = (shipment: ShipmentRecord) =>
  isOzonCarrier(shipment) ? 'Ozon' : firstOf(shipment, CARRIER_NAMES) || 'Перевозчик';

const OZON_ORDERS = 'https://www.ozon.ru/my/orderlist/';

/** Where each carrier shows a parcel's way. 5Post has "post" in its name too, but no page that we know. */
const TRACKING_PAGES: [carrier: RegExp, pageOf: (trackingNumber: string) => string][] = [
  [/cdek|сдэк/, (number) => `https://www.cdek.ru/ru/tracking?order_id=${number}`],
  [/pochta|почта|(?<!five|5)post/, (number) => `https://www.pochta.ru/tracking#${number}`],
  [/boxberry/, (number) => `https://boxberry.ru/tracking-page?id=${number}`],
];

/** Empty when there is no page to open. */
export function getTrackingUrl(shipment: ShipmentRecord): string {
  const given = firstOf(shipment, TRACKING_LINKS);
  const trackingNumber = getTrackingNumber(shipment);
  // A link from the service wins, even without a number. With neither, given is the empty string.
  if (given || !trackingNumber) return given;
  // Has to come before the table, or a parcel with the provider 'Озон' and the code 'cdek' would
  // be sent to the wrong carrier's page.
  if (isOzonCarrier(shipment)) return OZON_ORDERS;
  // Lowered because the patterns are in lower case. The code is preferred to the name: 'fivepost'
  // matches no pattern, so the result is empty.
  const carrier = firstText(shipment.carrier_code, shipment.carrier).toLowerCase();
  const [, pageOf] = TRACKING_PAGES.find(([name]) => name.test(carrier)) ?? [];
  // Encoding keeps a number such as 'А 1' whole in the address, as %D0%90%201.
  return pageOf?.(encodeURIComponent(trackingNumber)) ?? '';
}
