import type { SupplyPickerOpenParams } from '@/supply/item/openParams';
import { supplyRefusal } from '@/supply/supplyRefusal';
import type { PickedDelivery } from '../pickup/returnToItem';
import { savePickupPoint } from '../pickup/savePickupPoint';
import type { OzonPickupPoint } from './ozonPickupPoint';

export const titleOf = ({ name }: OzonPickupPoint) => name || 'ПВЗ Ozon';

/** Saves the point first: an order to Ozon takes only one that the delivery profile knows. Guests save theirs later. */
export async function pickOzonPoint(
  point: OzonPickupPoint,
  chosenCity: string,
  params: SupplyPickerOpenParams,
): Promise<PickedDelivery> {
  const { map_point_id: id, address } = point;
  const title = titleOf(point);
  const city = point.city || chosenCity;
  const type = point.delivery_type_name || 'PICKUP_POINT';
  const saved = await savePickupPoint(
    params.userId,
    {
      ...{ carrier_code: 'ozon', provider_code: 'ozon', external_id: id },
      ...{ revision: point.directory_revision || null, status: 'active' },
      ...{
        title,
        country: 'RU',
        region: point.region || null,
        city: city || 'Не указан',
        address_line: address,
      },
      ...{ provider_point_id: id, provider_point_code: id, provider_point_type: type },
      ...{ description: point.description || null, human_label: title },
      ...{ fee_rub: null, eta_min_days: null, eta_max_days: null, lat: point.lat, lng: point.lng },
    },
    { refusal: supplyRefusal('Не удалось сохранить выбранный ПВЗ Ozon') },
  );
  return {
    selectedDeliveryMode: 'pickup_point',
    selectedPickupPointId: saved?.pickup_point_id ?? `ozon:${id}`,
    selectedPickupPointTitle: saved?.title || title,
    selectedPickupPointCity: saved?.city || city,
    selectedPickupPointAddressLine: saved?.address_line || address,
    selectedPickupPointCarrierCode: 'ozon',
    selectedPickupPointProviderId: id,
    selectedPickupPointProviderCode: id,
    selectedPickupPointProviderType: saved?.provider_point_type || type,
    retainedPickupPointsJson: params.retainedPickupPointsJson,
  };
}
