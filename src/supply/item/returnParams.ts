/** What the item's screen, the pickers of pickup points and the sign-in hand to one another by address. */
import { type Address, addressJson, addressText } from '@/lib/addressValues';
import { readLenientNumber, readRecords, readText } from '@/lib/read';
import { recordOf } from '@/lib/profile/profileRecord';
import { SUPPLY_SELECTION } from '@/lib/supply/supplySelection';

export type Carrier = 'fivepost' | 'ozon';

/**
 * Of the member's delivery profile. One that is chosen but not saved there has an id of ours: "fivepost:" or "ozon:"
 * and the carrier's own.
 */
export type SavedPickupPoint = ReturnType<typeof readPickupPoint>;

const FIGURES = [
  'selectedPickupPointFeeRub',
  'selectedPickupPointEtaMinDays',
  'selectedPickupPointEtaMaxDays',
] as const;

type SupplySelectionParams = Record<(typeof SUPPLY_SELECTION)[number], string>;

/** The address of the item's screen. What its opener left out is empty. */
export type SupplyItemReturnParams = ReturnType<typeof readReturnParams>;

export const readReturnParams = (params: Address) =>
  recordOf(['id', 'itemId', ...SUPPLY_SELECTION, ...FIGURES], (name) => addressText(params[name]));

/** As the sign-in takes it along, and gives it back. */
export const selectionParamsOf = (params: SupplyItemReturnParams): SupplySelectionParams =>
  recordOf(SUPPLY_SELECTION, (name) => params[name]);

export const normalizePickupCarrierCode = (code: string): Carrier =>
  code.trim().toLowerCase() === 'ozon' ? 'ozon' : 'fivepost';

export const readPickupPoints = (value: unknown): SavedPickupPoint[] =>
  readRecords(value)
    .map(readPickupPoint)
    .filter((point) => point.pickup_point_id);

function readPickupPoint(point: Record<string, unknown>) {
  return {
    pickup_point_id: readText(point.pickup_point_id),
    user_id: readText(point.user_id),
    /** As it came: read it with `normalizePickupCarrierCode`. */
    carrier_code: readText(point.carrier_code),
    title: readText(point.title),
    country: readText(point.country) || 'RU',
    region: readText(point.region) || null,
    city: readText(point.city),
    address_line: readText(point.address_line),
    provider_point_id: readText(point.provider_point_id),
    provider_point_code: readText(point.provider_point_code),
    /** "POSTAMAT", "ISSUE_POINT", "TOBACCO" or another. */
    provider_point_type: readText(point.provider_point_type) || null,
    fee_rub: readLenientNumber(point.fee_rub),
    eta_min_days: readLenientNumber(point.eta_min_days),
    eta_max_days: readLenientNumber(point.eta_max_days),
    lat: readLenientNumber(point.lat),
    lng: readLenientNumber(point.lng),
    is_default: point.is_default === true,
  };
}

export const retainedPointsOf = (params: SupplyItemReturnParams) =>
  readPickupPoints(addressJson(params.retainedPickupPointsJson));

/** The point that a picker has just handed back, if any. */
export function returnedPointOf(params: SupplyItemReturnParams): SavedPickupPoint | null {
  const positive = (text: string) => (Number(text) > 0 ? Number(text) : null);
  const [point = null] = readPickupPoints([
    {
      pickup_point_id: params.selectedPickupPointId,
      carrier_code: params.selectedPickupPointCarrierCode || 'fivepost',
      title: params.selectedPickupPointTitle,
      city: params.selectedPickupPointCity,
      address_line: params.selectedPickupPointAddressLine,
      provider_point_id: params.selectedPickupPointProviderId,
      provider_point_code: params.selectedPickupPointProviderCode,
      provider_point_type: params.selectedPickupPointProviderType,
      fee_rub: positive(params.selectedPickupPointFeeRub),
      eta_min_days: positive(params.selectedPickupPointEtaMinDays),
      eta_max_days: positive(params.selectedPickupPointEtaMaxDays),
    },
  ]);
  return point;
}
