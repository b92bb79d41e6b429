/** What a member has chosen on a supply item, as its screen, the pickers and the sign-in hand it on by address. */
export const SUPPLY_SELECTION = [
  'flavorMode',
  'selectedTierId',
  'selectedFlavorId',
  'selectedPaymentId',
  /** "1" or "0". */
  'rulesAccepted',
  'selectedDeliveryMode',
  'selectedPickupPointId',
  'selectedPickupPointTitle',
  'selectedPickupPointCity',
  'selectedPickupPointAddressLine',
  'selectedPickupPointCarrierCode',
  /** The carrier's own id of the point, for Ozon that of the point on the map. */
  'selectedPickupPointProviderId',
  'selectedPickupPointProviderCode',
  'selectedPickupPointProviderType',
  /** The JSON of a list of pickup points: what was chosen of either carrier before. */
  'retainedPickupPointsJson',
] as const;
