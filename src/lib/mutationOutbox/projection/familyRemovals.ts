/*
 * Lays the family's removals of shopping items over the rows of a list. It gathers the removal
 * effects that operationsAheadOf lets through, matches them to each row, and lets flagRow mark the
 * row and name the latest effect to show. That effect's targets are then struck from the row's
 * sources, and what is left decides the new total or drops the row.
 */
import { firstPresent, readRecords, readText, type JsonRecord } from '../../read';
import type { ShoppingSource } from '../../shopping/shoppingWeek';
import { isAccepted } from '../operation';
import type { FamilyRemovalTarget } from '../optimisticEffect';
import { readNumber, readPositive } from '../readNumber';
import { flagRow, operationsAheadOf, type FamilyProjectionContext } from './familyList';
import { readItems, type ProjectedShoppingItem } from './projectedItem';
import { effectsNamed, type Operations } from './projectionIndex';

/**
 * Names one food at one place in the week. Numeric text and numbers give the same key and an
 * absent index counts as 0, so day_index '1', meal 0, item 1 of milk is '1:0:1:milk'.
 */
function placeKey({ day_index, meal_index, item_index }: JsonRecord, foodId: unknown): string {
  const indexes = [day_index, meal_index, item_index].map((index) => readNumber(index) ?? 0);
  return [...indexes, readText(foodId)].join(':');
}

/**
 * A source goes when one of its four ids matches a target at the same place, since a bought carton
 * and the planned food may differ in id.
 */
function sourcesLeft(sources: unknown, targets: FamilyRemovalTarget[]): ShoppingSource[] {
  const removed = new Set(targets.map((target) => placeKey(target, target.food_id)));
  return readRecords(sources).filter((source) => {
    const foodIds = [source.plan_food_id, source.source_food_id, source.food_id, source.id];
    return !foodIds.some((foodId) => removed.has(placeKey(source, foodId)));
  });
}

function gramsOf(source: ShoppingSource): number {
  return readPositive(firstPresent(source, ['grams', 'source_grams', 'plan_grams'])) ?? 0;
}

/** Takes the removed meals out of their row, and the row out of the list when nothing of it is left to buy. */
export function projectFamilyShoppingItemRemovalItems(
  items: unknown,
  operations: Operations,
  context: FamilyProjectionContext,
): ProjectedShoppingItem[] {
  const changes = operationsAheadOf(context, operations, 'plan.family.shopping_item.remove.v1').flatMap(
    (operation) =>
      effectsNamed(operation, 'family_shopping_item_removal').map((effect) => ({ operation, effect })),
  );
  if (changes.length === 0) return readItems(items);

  return readItems(items).flatMap<ProjectedShoppingItem>((item, position) => {
    const itemKey = readText(context.item_key(item, position));
    const matches = changes.filter(({ effect }) => {
      const targetKey = readText(effect.target_item_key);
      // Food ids decide only when one side has no key; otherwise two rows of one food would both
      // be hit.
      return itemKey && targetKey
        ? itemKey === targetKey
        : readText(effect.food_id) === readText(item.food_id);
    });
    const { row, latest } = flagRow(item, matches);
    if (!latest) return row;

    const sources = sourcesLeft(item.sources, latest.effect.targets);
    const keptGrams = sources.reduce((sum, source) => sum + gramsOf(source), 0);
    // The larger figure wins: with 0 reckoned and sources of 150 and 30 kept, the row shows 180.
    const totalGrams = Math.max(latest.effect.remaining_total_grams, keptGrams);
    if (latest.effect.removal_all_visible && totalGrams <= 0) return [];
    return {
      ...row,
      total_grams: totalGrams,
      display: '',
      ...(Array.isArray(item.sources) && { sources }),
      family_removal_pending: true,
      family_removal_receipt_accepted: isAccepted(latest.operation),
    };
  });
}
