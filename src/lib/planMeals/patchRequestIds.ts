import { boundedMutationRequestId } from '../mutationRequestId';
import { readText } from '../read';

// The same change always gives the same id, so a second tap or a repeat after a lost answer applies it once.

export const RECIPE_PATCH_PREFIX = 'recipe_patch_apply';
export const REBALANCE_PREFIX = 'remaining_meal_rebalance_apply';
export const INVENTORY_REBUILD_PREFIX = 'inventory_today_rebuild_apply';

const MAX_ITEM_EDIT_ID_LENGTH = 120;

type Part = string | number | null | undefined;
type IdParts<Own extends string> = Partial<Record<'plan_id' | 'week_key' | 'week_index' | Own, Part>>;
type PatchIdParts = IdParts<'patch_id' | 'expected_before_fingerprint'>;
type ItemIdParts = IdParts<'ymd' | 'day_index' | 'meal_index' | 'item_index' | 'food_id' | 'old_grams'>;

function cleanPart(part: Part): string {
  return readText(part)
    .toLowerCase()
    .replace(/[^a-z0-9.-]+/g, '_')
    .replace(/^_|_$/g, '');
}

function joinParts(prefix: string, week: IdParts<never>, ownParts: Part[]): string {
  const parts = [
    week.plan_id || 'plan',
    week.week_key || 'week',
    week.week_index ?? 'week_index',
    ...ownParts,
  ];
  return [prefix, ...parts.map(cleanPart).filter(Boolean)].join(':');
}

const patchRequestId = (prefix: string) => (patch: PatchIdParts) => {
  const ownParts = [patch.patch_id || 'patch', patch.expected_before_fingerprint || 'before'];
  return boundedMutationRequestId(prefix, joinParts(prefix, patch, ownParts));
};

export const makeRecipePatchApplyRequestId = patchRequestId(RECIPE_PATCH_PREFIX);
export const makeRemainingMealRebalanceApplyRequestId = patchRequestId(REBALANCE_PREFIX);
export const makeInventoryTodayRebuildApplyRequestId = patchRequestId(INVENTORY_REBUILD_PREFIX);

/**
 * Two wanted edits can share such an id: the same one made again later, or two that differ beyond the cut. The
 * service knows, and repeats an answer only while the plan still shows what that very request left.
 */
function itemEditRequestId(prefix: string, item: ItemIdParts, ...more: Part[]): string {
  const place = [
    item.ymd || 'ymd',
    item.day_index ?? 'day',
    item.meal_index ?? 'meal',
    item.item_index ?? 'item',
  ];
  const ownParts = [...place, item.food_id || 'food', item.old_grams ?? 'old', ...more];
  return joinParts(prefix, item, ownParts).slice(0, MAX_ITEM_EDIT_ID_LENGTH);
}

export function makeMealItemGramsEditApplyRequestId(edit: ItemIdParts & { new_grams?: Part }): string {
  return itemEditRequestId('meal_item_grams_edit', edit, edit.new_grams ?? 'new');
}

export function makeMealItemRemoveApplyRequestId(item: ItemIdParts): string {
  return itemEditRequestId('meal_item_remove', item);
}
