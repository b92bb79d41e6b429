import { readText } from '@/lib/read';
import type { SupplyFlavor } from '../records/supplyItem';

/** A product is chosen either without flavour or by it. */
export type SupplyFlavorMode = 'plain' | 'flavored';

export function normalizeSupplyFlavorMode(value: unknown): SupplyFlavorMode | null {
  const mode = readText(value).toLowerCase();
  return mode === 'plain' || mode === 'flavored' ? mode : null;
}

export function isPlainSupplyFlavor({ id, title }: Pick<SupplyFlavor, 'id' | 'title'>): boolean {
  return /^без вкуса$|без вкусов/i.test(title.trim()) || /plain|unflavored/i.test(id);
}

export function filterSupplyFlavorsByMode<Flavor extends Pick<SupplyFlavor, 'id' | 'title'>>(
  flavors: Flavor[],
  mode: SupplyFlavorMode | null,
): Flavor[] {
  return mode ? flavors.filter((flavor) => isPlainSupplyFlavor(flavor) === (mode === 'plain')) : flavors;
}
