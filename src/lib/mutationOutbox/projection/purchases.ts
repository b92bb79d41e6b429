import { readText } from '../../read';
import { readItems, type ItemKeyOf, type ProjectedShoppingItem } from './projectedItem';
import {
  activeMutationOperations,
  buildMutationProjectionIndex,
  effectsNamed,
  lastEffectOn,
  markerOf,
  type Operations,
} from './projectionIndex';

/** Shows each row's newest mark that is still on its way. A row that nothing touches stays the same record. */
export function projectShoppingPurchaseItems(
  items: unknown,
  operations: Operations,
  entityKeyOf: ItemKeyOf,
): ProjectedShoppingItem[] {
  const index = buildMutationProjectionIndex(operations);
  return readItems(items).map((item, position) => {
    const key = readText(entityKeyOf(item, position));
    const touching = index.get(key);
    if (!touching) return item;

    const marks = activeMutationOperations(touching).flatMap((operation) =>
      effectsNamed(operation, 'shopping_purchase_state'),
    );
    const mark = lastEffectOn(key, marks);
    return { ...item, mutation_outbox: markerOf(touching), ...(mark && { is_purchased: mark.is_purchased }) };
  });
}
