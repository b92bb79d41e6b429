/** How the choice travels: with the member to a picker or the sign-in, and back in `SupplyItemReturnParams`. */
import { profileOwner } from '@/lib/profile/profileRecord';
import { normalizeSupplyFlavorMode } from './flavorMode';
import { choiceIn, type SupplyItemState } from './itemView';
import { selectionParamsOf } from './returnParams';

const choiceParamsIn = (state: SupplyItemState) => ({
  returnProgramId: state.params.id,
  returnItemId: state.params.itemId,
  flavorMode: normalizeSupplyFlavorMode(state.params.flavorMode) ?? '',
  selectedTierId: state.selectedTierId,
  selectedFlavorId: state.selectedFlavorId,
  selectedPaymentId: state.selectedPaymentId,
  rulesAccepted: state.programRulesAccepted ? '1' : '0',
});

export type SupplyPickerOpenParams = ReturnType<typeof pickerParamsIn>;

/** For both pickers. Only the one of 5Post reads the city and the mode. */
export function pickerParamsIn(state: SupplyItemState) {
  const { fivepost, ozon } = choiceIn(state).carriers;
  return {
    ...choiceParamsIn(state),
    userId: state.profile ? profileOwner(state.profile) : '',
    retainedPickupPointsJson: JSON.stringify([fivepost.point, ozon.point].filter(Boolean)),
    city: fivepost.point?.city ?? '',
    mode: 'pickup_point',
  };
}

export type SupplySignInParams = ReturnType<typeof signInParamsIn>;

/** Of the points only those go along that the address has brought: the saved ones are loaded after the sign-in. */
export const signInParamsIn = (state: SupplyItemState) => ({
  ...selectionParamsOf(state.params),
  ...choiceParamsIn(state),
  returnTo: 'supply_item',
});
