import { type Address, addressChoice, addressId, addressText } from '@/lib/addressValues';
import type { SupplyPickerOpenParams } from '@/supply/item/openParams';

/** The address of a picker. What its opener left out is empty. */
export const readPickerParams = (address: Address): SupplyPickerOpenParams => ({
  returnProgramId: addressId(address.returnProgramId),
  returnItemId: addressId(address.returnItemId),
  flavorMode: addressChoice(address.flavorMode, ['plain', 'flavored']) ?? '',
  userId: addressText(address.userId),
  selectedTierId: addressText(address.selectedTierId),
  selectedFlavorId: addressText(address.selectedFlavorId),
  selectedPaymentId: addressText(address.selectedPaymentId),
  rulesAccepted: addressText(address.rulesAccepted),
  retainedPickupPointsJson: addressText(address.retainedPickupPointsJson),
  city: addressText(address.city),
  mode: addressText(address.mode),
});
