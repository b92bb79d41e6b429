/*
 * Picks the sizes on offer for an item and flavour and tells from a size's stock whether it can be
 * ordered and how to label it.
 */
import type { SupplyFlavor } from '../records/supplyItem';
import type { SupplyItemDetail } from '../records/supplyItemDetail';
import type { SupplyParticipationTier } from '../records/supplyTier';

/** A flavour may come in sizes of its own. */
export const getAvailableTiersForSelection = (
  item: SupplyItemDetail['item'],
  flavor: SupplyFlavor | null,
): SupplyParticipationTier[] =>
  flavor?.participation_tiers.length ? flavor.participation_tiers : item.participation_tiers;

export function isTierOrderAllowedByStock({ stock }: SupplyParticipationTier): boolean {
  // A quantity counts only where is_available is null or undefined: false with 5 pieces still
  // gives false.
  return stock.allow_order_when_zero || (stock.is_available ?? (stock.qty_available ?? 0) > 0);
}

export function getTierStockLabel(tier: SupplyParticipationTier): string {
  // Comes first, so this label wins even where ordering is allowed.
  if (!tier.stock.is_configured) return 'Склад не настроен';
  return isTierOrderAllowedByStock(tier) ? 'Скоро закончится' : 'Нет в наличии';
}
