/*
 * Turns a chosen directory point into the parameters that the item screen gets back. The point is
 * first offered to the member's profile; the saved record goes on if there is one, otherwise a
 * record built here. A failed save is logged and never stops the choice.
 */
import { SECOND_MS } from '@/lib/clock';
import { errorFields, log } from '@/lib/log';
import { firstText } from '@/lib/read';
import type { SupplyPickerOpenParams } from '@/supply/item/openParams';
import { fivepostPickupReturnParams } from '../maps/fivepostPickerRules';
import type { PickedDelivery } from '../pickup/returnToItem';
import { type PickupPlace, savePickupPoint } from '../pickup/savePickupPoint';
import type { FivepostDirectoryPoint } from './fivepostPickupPage';

/** The item saves the point itself if need be, so nobody has to wait for a dead connection here. */
const SAVE_TIMEOUT_MS = 8 * SECOND_MS;

/**
 * Missing texts are empty strings here, so the fallbacks use ||; with ?? an empty status would be
 * sent instead of "active".
 */
const placeOf = (point: FivepostDirectoryPoint): PickupPlace => ({
  carrier_code: 'fivepost',
  provider_code: point.provider_code || 'fivepost',
  external_id: point.external_id || point.provider_point_id,
  revision: point.revision || null,
  status: point.status || 'active',
  title: point.title,
  country: point.country || 'RU',
  region: point.region || null,
  city: point.city,
  address_line: point.address_line,
  provider_point_id: point.provider_point_id,
  provider_point_code: point.provider_point_code,
  provider_point_type: point.provider_point_type || null,
  description: point.description || null,
  human_label: point.description || point.title || null,
});

/** Of a point that the delivery profile doesn't take, the item gets our own record. */
export async function pickFivepostPoint(
  point: FivepostDirectoryPoint,
  params: SupplyPickerOpenParams,
): Promise<PickedDelivery> {
  // With "fp-9" as the provider's id the record becomes "fivepost:fp-9"; the prefix keeps it apart
  // from other carriers' ids.
  const key = firstText(point.provider_point_id, point.provider_point_code, point.pickup_point_id);
  if (!key) throw new Error('5Post не передал идентификатор ПВЗ');
  const own = { ...point, pickup_point_id: `fivepost:${key}`, carrier_code: 'fivepost' };
  const saved = await savePickupPoint(params.userId, placeOf(point), { timeoutMs: SAVE_TIMEOUT_MS }).catch(
    (error: unknown) => {
      log.warn('A 5Post point was not saved', errorFields(error));
      return null;
    },
  );
  // Retained points go along, so that the new one can replace this carrier's former one.
  return {
    selectedDeliveryMode: 'pickup_point',
    ...fivepostPickupReturnParams(saved ?? own, params.retainedPickupPointsJson),
  };
}
