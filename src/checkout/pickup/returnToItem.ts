import { router } from 'expo-router';
import { clock } from '@/lib/clock';
import type { SupplyPickerOpenParams } from '@/supply/item/openParams';
import type { SupplyItemReturnParams } from '@/supply/item/returnParams';

/** What was picked: a pickup point, or an address for the courier. */
export type PickedDelivery = Partial<SupplyItemReturnParams> &
  ({ selectedDeliveryMode: 'pickup_point' } | { selectedDeliveryMode: 'door'; selectedAddressId: string });

/**
 * Takes the member back to the item, with what they had chosen there and what they have picked now. After a wait, call
 * it only if the picker is still in front.
 */
export function returnToItem(params: SupplyPickerOpenParams, picked: PickedDelivery) {
  const { returnProgramId: id, returnItemId: itemId } = params;
  const { flavorMode, selectedTierId, selectedFlavorId, selectedPaymentId, rulesAccepted } = params;
  const kept = { flavorMode, selectedTierId, selectedFlavorId, selectedPaymentId, rulesAccepted };
  // A `replace` would lay a second set of tabs on the first.
  if (id && itemId) {
    router.dismissTo({
      pathname: '/(tabs)/supply/[id]/item/[itemId]',
      // The item takes over each address once. The same point picked again is another choice.
      params: { id, itemId, ...kept, ...picked, pickedAt: clock.now() },
    });
  }
  // Opened by a link, the picker has no item to go back to. What was picked is in the delivery profile.
  else router.dismissTo('/(tabs)/supply');
}
