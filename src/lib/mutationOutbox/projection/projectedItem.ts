import { readRecords } from '../../read';
import type { ShoppingItem } from '../../shopping/shoppingWeek';
import type { MutationMarker } from './projectionIndex';

/** A row with the outbox laid over it: purchases first, then replacements, then removals. */
export type ProjectedShoppingItem = ShoppingItem & {
  mutation_outbox?: MutationMarker;
  family_replacement_pending?: boolean;
  family_replacement_receipt_accepted?: boolean;
  family_replacement_trusted_delta?: boolean;
  /** The row is not the replaced one; it already holds the new food and will grow. */
  family_replacement_destination_pending?: boolean;
  family_removal_pending?: boolean;
  family_removal_receipt_accepted?: boolean;
};

export type ItemKeyOf = (item: ShoppingItem, position: number) => string;

/** The rows of the service's list, or those of an earlier projection. */
export function readItems(items: unknown): ProjectedShoppingItem[] {
  return readRecords(items);
}
