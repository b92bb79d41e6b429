import type { Address } from '@/lib/addressValues';
import { readPickerParams } from '../pickup/pickerParams';
import { CourierAddresses } from './CourierAddresses';
import { PickupPoints } from './PickupPoints';

/** Where 5Post delivers to: a pickup point or, if the address says so, the member's door. */
export function SupplyPickupPointsScreen({ address }: { address: Address }) {
  const params = readPickerParams(address);
  return params.mode.toLowerCase() === 'door' ? (
    <CourierAddresses params={params} />
  ) : (
    <PickupPoints params={params} />
  );
}
