import { formatGrouped } from '@/lib/numbers';
import type { SupplyProductInfo } from '../records/productFacts';
import type { SupplyFlavor } from '../records/supplyItem';
import type { SupplyItemDetail } from '../records/supplyItemDetail';
import type { SupplyDeliveryOption } from '../records/supplyTier';

/** Per 100 g; null where nobody knows. */
export type SupplyProductDetails = ReturnType<typeof supplyProductDetails>;

export function findActiveSupplyDeliveryOption(
  options: readonly SupplyDeliveryOption[],
  wantedId: string,
): SupplyDeliveryOption | null {
  const wanted = wantedId.trim().toLowerCase();
  return options.find(({ id, is_active }) => wanted && is_active && id.toLowerCase() === wanted) ?? null;
}

/** What the flavour leaves open the item says, and for the two texts at last the programme. */
export function supplyProductDetails(
  item: SupplyItemDetail['item'],
  flavor: SupplyFlavor | undefined,
  programInfo: SupplyProductInfo,
) {
  const fact = (name: 'kcal_per100' | 'protein_per100' | 'fat_per100' | 'carb_per100') =>
    // An unusable figure is null, and doesn't fall back: the item's would be another product's.
    (flavor?.[name] === undefined ? item[name] : flavor[name]) ?? null;
  const text = (name: keyof SupplyProductInfo) =>
    flavor?.info[name] ?? item.info[name] ?? programInfo[name] ?? '';
  return {
    kcal: fact('kcal_per100'),
    protein: fact('protein_per100'),
    fat: fact('fat_per100'),
    carbs: fact('carb_per100'),
    composition: text('composition'),
    description: text('description'),
  };
}

export function supplyNutritionRows({ kcal, protein, fat, carbs }: SupplyProductDetails) {
  const row = (label: string, value: number | null, unit = '') => ({
    label,
    text: value === null ? '—' : formatGrouped(value, 3) + unit,
  });
  return [
    row('Ккал', kcal),
    row('Белки', protein, '\u00a0г'),
    row('Жиры', fat, '\u00a0г'),
    row('Углеводы', carbs, '\u00a0г'),
  ];
}
