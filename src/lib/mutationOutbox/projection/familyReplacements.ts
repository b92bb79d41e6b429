/*
 * Lays the family's base food replacements over the list. Each change is paired with whether its
 * accepted delta is trusted, then matched to rows in two ways: as the row being replaced, or as a
 * row that already holds the new food. The latest match that flagRow returns decides which of the
 * two the row is shown as.
 */
import { readRecord, readRecords, readText } from '../../read';
import type { ShoppingItem } from '../../shopping/shoppingWeek';
import { isAccepted } from '../operation';
import { flagRow, operationsAheadOf, type FamilyProjectionContext } from './familyList';
import { readItems, type ProjectedShoppingItem } from './projectedItem';
import { effectsNamed, type Operations } from './projectionIndex';
import { hasTrustedFamilyReplacementAcceptedDelta } from './trustedDelta';

/**
 * Looks through the sources too, because a row may hold the food only as the origin of a
 * conversion, under another id of its own.
 */
function shoppingItemReferencesFoodId(item: ShoppingItem, foodId: string): boolean {
  const sourceIds = readRecords(item.sources).flatMap((source) => [
    source.plan_food_id,
    source.source_food_id,
    source.food_id,
    readRecord(source.shopping_conversion).from_food_id,
  ]);
  return [item.food_id, ...sourceIds].map(readText).includes(readText(foodId));
}

/** Shows the new food in place of the old. Its amount is the service's to work out, so a word stands in for it. */
export function projectFamilyBaseFoodReplacementItems(
  items: unknown,
  operations: Operations,
  context: FamilyProjectionContext,
): ProjectedShoppingItem[] {
  const changes = operationsAheadOf(context, operations, 'plan.family.base_food.replace.v1').flatMap(
    (operation) => {
      // Worked out once for each operation, as the delta check would otherwise be repeated for
      // every row.
      const isTrusted = hasTrustedFamilyReplacementAcceptedDelta(operation);
      const effects = effectsNamed(operation, 'family_base_food_replacement');
      return effects.map((effect) => ({ operation, effect, isTrusted }));
    },
  );
  if (changes.length === 0) return readItems(items);

  return readItems(items).map((item, position) => {
    const itemKey = readText(context.item_key(item, position));
    const matches = changes.flatMap((change) => {
      const { effect, isTrusted } = change;
      // Key or food id is enough here, so two rows of oats with different keys both change.
      const isSource =
        readText(effect.target_item_key) === itemKey ||
        readText(effect.old_visible_food_id) === readText(item.food_id);
      const isMatch = isSource || (isTrusted && shoppingItemReferencesFoodId(item, effect.new_food_id));
      return isMatch ? { ...change, isSource } : [];
    });
    const { row, latest } = flagRow(item, matches);
    if (!latest) return row;

    const { new_food_id: foodId, new_food_name: name } = latest.effect;
    // A destination row keeps its own food and name; it gets only the waiting word and the flags.
    return {
      ...row,
      ...(latest.isSource && { food_id: foodId, id: foodId, item_id: foodId, name }),
      display: isAccepted(latest.operation) ? 'Обновляется…' : 'Рассчитываю…',
      family_replacement_pending: true,
      family_replacement_receipt_accepted: isAccepted(latest.operation),
      family_replacement_trusted_delta: latest.isTrusted,
      family_replacement_destination_pending: !latest.isSource,
    };
  });
}
