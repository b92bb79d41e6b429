import { readRecords, readText } from '@/lib/read';
import { type ShoppingItem, shoppingItemKey } from '@/lib/shopping/shoppingWeek';
import type { ListState } from '../list/listState';
import { isViewerRestrictionSource } from '../list/restrictionSource';
import { fmtAmount, hasSupplyHint, itemInventoryText, itemMembersText, itemPendingText } from '../rowTexts';

export type RowRules = Pick<ListState, 'mode' | 'context' | 'savingItemKey' | 'isAwaitingAmounts'> & {
  /** Candidates are loading, or a replacement or removal is being applied. */
  isEditing: boolean;
};

export type RowLook = ReturnType<typeof rowLook>;

function itemHasViewerRestrictionSources(item: ShoppingItem, viewerId: string): boolean {
  return readRecords(item.sources).some((source) => isViewerRestrictionSource(source, viewerId));
}

/** Texts and flags only: laying the outbox over the list copies its items, and equal copies need no new drawing. */
export function rowLook(item: ShoppingItem, rules: RowRules) {
  const { isStockEditable, viewerId } = rules.context;
  const isSaving = rules.savingItemKey === shoppingItemKey(item);
  const pendingText = itemPendingText(item);
  const isHeld = isSaving || pendingText !== '';
  const hasActions =
    isStockEditable || (rules.mode === 'mine' && itemHasViewerRestrictionSources(item, viewerId));

  return {
    name: readText(item.name),
    membersText: itemMembersText(item),
    // Nothing is planned of a product added by hand, so its amount is what is at home.
    amountText: item.manual_stock
      ? fmtAmount(item.inventory_available_grams, item.inventory_available_display)
      : fmtAmount(item.total_grams, item.display),
    inventoryText: itemInventoryText(item),
    pendingText,
    isSupply: hasSupplyHint(item),
    isPurchased: Boolean(item.is_purchased),
    isSaving,
    hasActions,
    canMark: !isHeld && !rules.isAwaitingAmounts,
    canOpenActions: hasActions && !isHeld && !rules.isEditing,
  };
}
