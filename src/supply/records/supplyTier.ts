import { isRecord, readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';

export type SupplyPaymentOption = ReturnType<typeof readPaymentOptions>[number];
export type SupplyDeliveryOption = ReturnType<typeof readDeliveryOptions>[number];
/** A size of the package, with what it costs and books. A number that the service left out is null. */
export type SupplyParticipationTier = ReturnType<typeof readParticipationTiers>[number];

export const readPaymentOptions = (value: unknown) =>
  readRecords(value).map(({ id, title, subtitle }) => ({
    id: readText(id),
    title: readText(title),
    subtitle: readText(subtitle),
  }));

/** A carrier is offered unless it is switched off in so many words. */
export const readDeliveryOptions = (value: unknown) =>
  readRecords(value).map(({ id, is_active }) => ({ id: readText(id), is_active: is_active !== false }));

export const readParticipationTiers = (value: unknown) =>
  readRecords(value).map((tier) => {
    const preview = readRecord(tier.reservation_preview);
    return {
      id: readText(tier.id),
      title: readText(tier.title),
      package_weight_g: readLenientNumber(tier.package_weight_g),
      /** Without delivery. */
      target_contribution_rub: readLenientNumber(tier.target_contribution_rub),
      stock: readStock(tier),
      /** Where they aren't empty, these two stand in place of the item's. */
      payment_options: readPaymentOptions(tier.payment_options),
      delivery_options: readDeliveryOptions(tier.delivery_options),
      parcel: {
        box_weight_g: readLenientNumber(tier.box_weight_g),
        box_total_weight_g: readLenientNumber(tier.box_total_weight_g),
        box_length_mm: readLenientNumber(tier.box_length_mm),
        box_width_mm: readLenientNumber(tier.box_width_mm),
        box_height_mm: readLenientNumber(tier.box_height_mm),
        declared_value_rub: readLenientNumber(tier.declared_value_rub),
      },
      reservation_preview: {
        protein_eq_g: readLenientNumber(preview.protein_eq_g),
        carb_eq_g: readLenientNumber(preview.carb_eq_g),
        kcal_eq: readLenientNumber(preview.kcal_eq),
        package_weight_g: readLenientNumber(preview.package_weight_g),
      },
      quota_open_text: readText(tier.quota_open_text),
    };
  });

/** The warehouse's figures come as a record under one of two names, or beside the tier's own fields. */
function readStock(tier: Record<string, unknown>) {
  const record = [tier.stock, tier.stock_snapshot].find(isRecord);
  const { qty_available, is_available, allow_order_when_zero } = record ?? {};
  const quantity = readQuantity(qty_available) ?? readQuantity(tier.stock_available_qty);
  return {
    /** If not, the warehouse doesn't know the position, which is not the same as sold out. */
    is_configured: record !== undefined || quantity !== null,
    qty_available: quantity,
    is_available: typeof is_available === 'boolean' ? is_available : null,
    allow_order_when_zero: Boolean(allow_order_when_zero) || Boolean(tier.stock_allow_order_when_zero),
  };
}

/** An empty quantity is a sold-out position; a missing one says nothing. */
const readQuantity = (value: unknown) => (value === null || value === '' ? 0 : readLenientNumber(value));
